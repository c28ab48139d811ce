"""The shop's server. Numbers are big-endian; a text is its length in 16 bits, then UTF-8.

From the game:  length of it all (32 bits), id (16), back code (16), deflated (8), fields
To the game:    length of it all (32 bits), id (16), back code (16), error code (16), deflated (8), fields
"""
import os
import socketserver
import struct

LOGIN, BUY = 1000, 2000


class Player(socketserver.StreamRequestHandler):
    def answer(self, message, back, error, fields):
        self.wfile.write(struct.pack(">IhhhB", 11 + len(fields), message, back, error, 0) + fields)

    def handle(self):
        stars = 500
        while len(head := self.rfile.read(9)) == 9:
            length, message, back, _ = struct.unpack(">IhhB", head)
            fields = self.rfile.read(length - 9)
            if message == LOGIN:
                (size,) = struct.unpack(">h", fields[:2])  # the account's id, then its token
                print("player", fields[2 : 2 + size].decode(), "has come", flush=True)
                self.answer(LOGIN, back, 0, struct.pack(">i", stars))
            elif message == BUY:
                (good,) = struct.unpack(">i", fields)
                price = 10 + good
                is_refused = price > stars
                stars -= 0 if is_refused else price
                self.answer(BUY, back, int(is_refused), struct.pack(">ii", good, stars))


socketserver.ThreadingTCPServer.allow_reuse_address = True
socketserver.ThreadingTCPServer(("127.0.0.1", int(os.environ.get("SHOP_PORT", 9300))), Player).serve_forever()
