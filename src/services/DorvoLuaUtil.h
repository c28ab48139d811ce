#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "engine/object/Value.h"

namespace dorvo {

/// What scripts need every day: conversions, hashes, compression, paths, the network and the log channels.
class DorvoLuaUtil : public Object {
public:
    static void describe(ClassOf<DorvoLuaUtil>& it);

    static bool NetAvailable();
    static bool IsWifi();

    /// Rounds numbers to the nearest whole one, halves to the even one; reads texts; none is 0. Fails for all else.
    static std::int32_t Int(const Value& value);
    static std::int64_t Long(const Value& value);
    /// With two decimals.
    static float Float(const Value& value);
    /// What stands behind the last "_".
    static std::string Uid(const std::string& text);
    /// Only digits, of any script; not for an empty text.
    static bool IsNumeric(const std::optional<std::string>& text);
    /// Nothing but "0" to "9"; true for an empty text.
    static bool IsNumber(const std::string& text);
    /// Milliseconds since 1970.
    static std::int64_t GetTime();

    /// Base64.
    static std::string Encode(const std::string& text);
    static std::string Decode(const std::string& base64);
    static std::string md5(const std::string& text);
    static std::string HashToMD5Hex(const std::string& text) { return md5(text); }
    static std::string md5file(const std::string& path);
    /// The name under which scripts store a preference.
    static std::string GetKey(const std::string& name) { return "game_" + name; }

    /// gzip in Base64, and back.
    static std::string Compress(const std::string& text);
    static std::string Decompress(const std::string& base64);
    static void CompressFile(const std::string& from, const std::string& to);
    static std::string DecompressFile(const std::string& path);
    // The first and the last byte change places in what the loaders put into the cache, and again when they read it.
    static Bytes& compressBytes(Bytes& bytes);
    static Bytes& deCompressBytes(Bytes& bytes);

    static std::string GetFileText(const std::string& path);
    /// Where a development run finds a script.
    static std::string LuaPath(const std::string& name);
    static std::string getAndroidPath();
    static std::string getIOSPath();
    /// The device's address of version 4, empty when it has none.
    static std::string getIP();
    static void ClearMemory(std::int32_t mode);
};

}  // namespace dorvo
