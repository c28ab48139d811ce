/*
 * Serves one folder from the command line on the loopback address until a signal ends it. The main
 * thread reads the options, starts an HttpServer and then only waits, while requests are answered
 * on the server's threads. With an upload folder, a callback on those threads stores posted
 * pictures. The address is printed once the server listens and the certificate is written, so
 * whoever reads that line can use both.
 */
#include <signal.h>

#include <cstdio>
#include <string>

#include "engine/data/Checksum.h"
#include "engine/files/Files.h"
#include "engine/object/Text.h"
#include "serving/HttpServer.h"

using namespace dorvo;
using testing::HttpServer;

namespace {

constexpr const char* help =
    "serve_content FOLDER [--port N] [--certificate FILE] [--uploads DIR]\n"
    "  Serves FOLDER on 127.0.0.1, over http and https at one port, until it is interrupted or terminated.\n"
    "  It prints its address once it listens. Without --port it takes a free one.\n"
    "  FILE gets the certificate of this run; name it in DORVO_CERTIFICATE for a phone's identity.\n"
    "  With DIR it takes JPEG files that are posted to /upload in a form, and answers their names there.\n";

/// The name comes from the content: nothing that a client says leads to a path.
testing::HttpAnswer keepUpload(const testing::HttpQuestion& question, const std::string& folder) {
    constexpr std::size_t largest = 8 << 20;
    if (question.body.size() > largest) return {"too large", 413};
    for (const testing::HttpQuestion::Field& part : question.fields()) {
        // The first part that passes ends the loop, so a form with two pictures keeps one. The
        // bytes are compared because a client can name its file as it likes.
        if (part.fileName.empty() || !part.value.starts_with("\xff\xd8\xff")) continue;
        const std::string name = checksum::md5(part.value).substr(0, 12) + ".jpg";
        try {
            Files::write(folder + "/" + name, part.value);
        } catch (const std::exception&) {
            return {"can't be kept", 500};
        }
        return {name};
    }
    return {"no JPEG file", 400};
}

}  // namespace

int main(int count, char** arguments) {
    // Options come in pairs behind the program's name and the folder, so a valid count is even:
    // `serve_content site --port 8080` has 4.
    if (count < 2 || count % 2 != 0 || arguments[1][0] == '-') return std::fputs(help, stderr), 2;
    std::int32_t port = 0;
    std::string certificate, uploads;
    for (int i = 2; i < count; i += 2) {
        const std::string option = arguments[i];
        // Text that is no number becomes -1, which the check of the range refuses below; 0 stays
        // valid and asks for a free port.
        if (option == "--port")
            port = text::to<std::int32_t>(arguments[i + 1]).value_or(-1);
        else if (option == "--certificate")
            certificate = arguments[i + 1];
        else if (option == "--uploads")
            uploads = arguments[i + 1];
        else
            return std::fputs(help, stderr), 2;
    }
    if (port < 0 || port > 65535) return std::fputs(help, stderr), 2;

    sigset_t endings;  // blocked before there are threads, so that they come here
    sigemptyset(&endings);
    for (int ending : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&endings, ending);
    pthread_sigmask(SIG_BLOCK, &endings, nullptr);
    try {
        HttpServer server(HttpServer::Kind::both, port);
        server.forgetQuestions();
        server.serveFolder(arguments[1]);
        if (!uploads.empty())
            server.answer("/upload", [=](const testing::HttpQuestion& asked) { return keepUpload(asked, uploads); });
        if (!certificate.empty()) Files::write(certificate, server.certificate());
        std::printf("127.0.0.1:%d\n", server.port());
        // Into a pipe, stdout is buffered as a whole, and a reader would wait for the address as
        // long as the server runs.
        std::fflush(stdout);
        int ending = 0;
        // A signal that came during the start is still pending, and is taken here at once.
        // Returning destroys the server, which joins its threads.
        sigwait(&endings, &ending);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "serve_content: %s\n", error.what());
        return 1;
    }
}
