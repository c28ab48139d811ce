/*
 * Converts script values, packs and unpacks text and files, builds paths and passes on log
 * messages. Most functions keep no state and hand the work to engine helpers, so their failures
 * reach the caller as exceptions. Whatever turns raw bytes into text goes through textOf, and both
 * whole-number conversions share wholeNumber. At the end, describe registers the functions under
 * the names that scripts call, with small wrappers where a script needs another type, a copy or a
 * gentler answer to empty input.
 */
#include "services/DorvoLuaUtil.h"

#include <algorithm>
#include <cmath>

#include "base/ToolUtils.h"
#include "config/CacheFolder.h"
#include "config/DorvoCore.h"
#include "core/DorvoDebug.h"
#include "core/GC.h"
#include "engine/data/Base64.h"
#include "engine/data/Checksum.h"
#include "engine/data/Compression.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/log/Secrets.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/platform/DeviceFacts.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

// Every branch either returns a number that fits T or falls through to the throw at the end, so
// nothing is cut off silently. A text that doesn't parse, a number out of range and a value of any
// other kind end in the same error.
template <class T>
T wholeNumber(const Value& value) {
    if (value.isNone()) return 0;
    if (value.kind() == Value::Kind::flag) return value.flag();
    if (value.isText()) {
        if (std::optional<T> number = text::to<T>(value.text())) return *number;
    } else if (value.kind() == Value::Kind::int32 || value.kind() == Value::Kind::int64) {
        // The cast there and back shows whether the number fits: 3000000000 as 32 bits comes back
        // as -1294967296, differs and is refused.
        if (static_cast<T>(value.int64()) == value.int64()) return static_cast<T>(value.int64());
    } else if (value.isNumber()) {
        // In the default rounding mode a half goes to the even neighbour: 2.5 gives 2 and 3.5
        // gives 4.
        double nearest = std::nearbyint(value.real());
        // For 32 bits the limit is 2147483648. It is itself excluded above but allowed below as a
        // negative, just like the type's own range. NaN fails both comparisons and so reaches the
        // throw.
        double limit = std::ldexp(1.0, sizeof(T) * 8 - 1);
        if (nearest >= -limit && nearest < limit) return static_cast<T>(nearest);
    }
    throw ArgumentError("'" + value.toText() + "' isn't a whole number with " + std::to_string(sizeof(T) * 8) +
                        " bits");
}

/// Bytes that are no text become U+FFFD, which takes three: what was unpacked within a limit may outgrow it here.
std::string textOf(const Bytes& bytes, std::size_t longest = std::string::npos) {
    const std::string_view all = view(bytes);
    std::string text;
    text.reserve(all.size());
    for (std::size_t at = 0; at < all.size();) {
        // A run of ASCII is copied in one piece. Only when there is none does text::next decode a
        // single character and move the position on, so each round makes progress.
        const std::size_t plain = at;
        while (at < all.size() && bytes[at] < 0x80) ++at;
        if (at > plain)
            text += all.substr(plain, at - plain);
        else
            text::append(text, text::next(all, at));
        // Checked after each piece, so that growth through replacement characters is stopped
        // early. With the default limit, npos, this never throws.
        if (text.size() > longest) throw FormatError("the text is longer than " + std::to_string(longest) + " bytes");
    }
    return text;
}

std::string unpackedText(const Bytes& packed) {
    return textOf(compression::gunzip(view(packed)), compression::largestContent);
}

/// From a script: none and an empty text are none.
std::optional<Bytes> deCompressed(std::optional<Bytes> bytes) {
    // The argument is this function's own copy, so the swap doesn't touch the caller's bytes. The
    // reference that comes back is copied into the result before that copy goes away.
    if (!bytes || bytes->empty()) return std::nullopt;
    return DorvoLuaUtil::deCompressBytes(*bytes);
}

}  // namespace

bool DorvoLuaUtil::NetAvailable() { return DeviceFacts::network() != DeviceFacts::Network::none; }
bool DorvoLuaUtil::IsWifi() { return DeviceFacts::network() == DeviceFacts::Network::local; }

std::int32_t DorvoLuaUtil::Int(const Value& value) { return wholeNumber<std::int32_t>(value); }
std::int64_t DorvoLuaUtil::Long(const Value& value) { return wholeNumber<std::int64_t>(value); }

float DorvoLuaUtil::Float(const Value& value) {
    std::optional<float> number = value.isText() ? text::to<float>(value.text()) : value.single(value.flag() ? 1 : 0);
    if (!number) throw ArgumentError("'" + value.text() + "' isn't a number");
    // Scaled as a double, so that the product isn't rounded to a float first. 19.987 becomes
    // 1998.7, then 1999, then 19.99; an exact half goes to the even side, so 0.125 gives 0.12.
    return static_cast<float>(std::nearbyint(static_cast<double>(*number) * 100) / 100);
}

// Without a "_" rfind gives npos, and adding 1 wraps it to 0, so the whole text comes back.
// "a_b_42" gives "42", and a text that ends in "_" gives an empty one.
std::string DorvoLuaUtil::Uid(const std::string& text) { return text.substr(text.rfind('_') + 1); }

bool DorvoLuaUtil::IsNumeric(const std::optional<std::string>& text) {
    if (!text || text->empty()) return false;
    // The loop has no step of its own because text::next moves the position. Characters from
    // U+10000 up are refused even if they are digits.
    for (std::size_t at = 0; at < text->size();)
        if (char32_t character = text::next(*text, at); character >= 0x10000 || !text::isNumeric(character))
            return false;
    return true;
}

bool DorvoLuaUtil::IsNumber(const std::string& text) { return text.find_first_not_of("0123456789") == text.npos; }

std::int64_t DorvoLuaUtil::GetTime() {
    return (Clock::utcTicks() - Clock::ticksIn1970) / (Clock::ticksPerSecond / 1000);
}

std::string DorvoLuaUtil::Encode(const std::string& text) { return base64::encode(text); }
// Not for binary data: bytes that are no text are replaced and can't be recovered from the result.
std::string DorvoLuaUtil::Decode(const std::string& base64) { return textOf(base64::decode(base64)); }
std::string DorvoLuaUtil::md5(const std::string& text) { return checksum::md5(text); }

std::string DorvoLuaUtil::md5file(const std::string& path) {
    try {
        return checksum::md5(view(Files::read(path)));
    } catch (const Error& error) {
        throw Error("md5file() fail, error:" + std::string(error.what()));
    }
}

std::string DorvoLuaUtil::Compress(const std::string& text) { return base64::encode(compression::gzip(text)); }

std::string DorvoLuaUtil::Decompress(const std::string& base64) {
    Bytes packed;
    try {
        packed = base64::decode(base64);
    } catch (const Error&) {
        // Only a failure of the Base64 step is logged here, with what lengthOf gives instead of
        // the text. Errors from unpacking pass through without this log line.
        DorvoDebug::LogError("Decompress---->>>>" + secrets::lengthOf(base64));
        throw;
    }
    return unpackedText(packed);
}

void DorvoLuaUtil::CompressFile(const std::string& from, const std::string& to) {
    // The source is read and packed completely before the target is written, so a failed read
    // leaves the target as it was.
    Files::write(to, compression::gzip(view(Files::read(from))));
}

std::string DorvoLuaUtil::DecompressFile(const std::string& path) { return unpackedText(Files::read(path)); }

Bytes& DorvoLuaUtil::compressBytes(Bytes& bytes) {
    if (bytes.empty()) throw ArgumentError("compressBytes: there are no bytes");
    // The swap undoes itself, which is why deCompressBytes can call this function: 1 2 3 becomes 3
    // 2 1 and then 1 2 3 again. It works in place, and the size stays the same.
    std::swap(bytes.front(), bytes.back());
    return bytes;
}

Bytes& DorvoLuaUtil::deCompressBytes(Bytes& bytes) { return bytes.empty() ? bytes : compressBytes(bytes); }

std::string DorvoLuaUtil::GetFileText(const std::string& path) { return Files::readText(path); }

std::string DorvoLuaUtil::LuaPath(const std::string& name) {
    // The ending has to go before the dots become slashes, or "ui.main.lua" would turn into
    // "ui/main/lua" instead of "ui/main".
    std::string path = name.ends_with(".lua") ? name.substr(0, name.size() - 4) : name;
    std::replace(path.begin(), path.end(), '.', '/');
    // Tested before the release check, so these runs get the bare path, without folder or ending,
    // in a release too.
    if (DorvoCore::forcePC() || ToolUtils::isWinPlayer()) return path;
    return ToolUtils::isRelease() ? "" : Folders::data() + "/luaBuild/" + path + ".lua";
}

std::string DorvoLuaUtil::getAndroidPath() {
    return ToolUtils::isPC() ? Folders::packagedAssets() : "jar:file://" + Folders::data() + "!/assets/";
}

std::string DorvoLuaUtil::getIOSPath() { return "file:///" + Folders::packagedAssets() + "/"; }

std::string DorvoLuaUtil::getIP() {
    std::string ip;
    // The loop doesn't stop at a match, so with several such addresses the last one wins.
    for (const std::string& address : DeviceFacts::addresses())
        if (address.find('.') != address.npos) ip = address;
    return ip;
}

void DorvoLuaUtil::ClearMemory(std::int32_t mode) { GC::runNow(mode); }

void DorvoLuaUtil::describe(ClassOf<DorvoLuaUtil>& it) {
    it.extends<Object>();
    it.constructor();
    it.function("Int", &DorvoLuaUtil::Int);
    // Scripts get the number that its digits say: widened bit by bit, 19.99 is 19.989999771118.
    it.function(
        "Float", +[](Value value) {
            float rounded = Float(value);
            return text::to<double>(text::of(rounded)).value_or(rounded);
        });
    it.function("Long", &DorvoLuaUtil::Long);
    it.function("Uid", &DorvoLuaUtil::Uid);
    it.function("GetTime", &DorvoLuaUtil::GetTime);
    it.function("Vibrate", +[] {});  // scripts still call it; nothing shakes
    it.function("Encode", &DorvoLuaUtil::Encode);
    it.function("Decode", &DorvoLuaUtil::Decode);
    it.function("IsNumeric", &DorvoLuaUtil::IsNumeric);
    it.function("HashToMD5Hex", &DorvoLuaUtil::HashToMD5Hex);
    it.function("md5", &DorvoLuaUtil::md5);
    it.function("md5file", &DorvoLuaUtil::md5file);
    it.function("CompressFile", &DorvoLuaUtil::CompressFile);
    it.function("DecompressFile", &DorvoLuaUtil::DecompressFile);
    // The wrapper owns its bytes and returns a copy, since the reference would point into its own
    // parameter. Empty input still throws here, whereas deCompressBytes below answers none.
    it.function("compressBytes", +[](Bytes bytes) { return Bytes(DorvoLuaUtil::compressBytes(bytes)); });
    it.function("deCompressBytes", &deCompressed);
    it.function("Compress", &DorvoLuaUtil::Compress);
    it.function("Decompress", &DorvoLuaUtil::Decompress);
    it.function("GetKey", &DorvoLuaUtil::GetKey);
    it.function("ClearMemory", &DorvoLuaUtil::ClearMemory);
    it.function("IsNumber", &DorvoLuaUtil::IsNumber);
    it.function("GetFileText", &DorvoLuaUtil::GetFileText);
    it.function("getIP", &DorvoLuaUtil::getIP);
    it.function("LuaPath", &DorvoLuaUtil::LuaPath);
    it.function("getCachePath", +[] { return CacheFolder::path; });
    it.function("getAndroidPath", &DorvoLuaUtil::getAndroidPath);
    it.function("getIOSPath", &DorvoLuaUtil::getIOSPath);

    // Unlike the channels below, which pass the value on as it is, this one makes a text of it
    // first to put the prefix in front.
    it.function("Log", +[](Value value) { DorvoDebug::Log("from lua , " + value.toText()); });
    it.function("LogWarning", +[](Value value) { DorvoDebug::LogWarning(value); });
    it.function("LogError", +[](Value value) { DorvoDebug::LogError(value); });
    it.function("writeLog", +[](Value value) { DorvoDebug::writeLog(value); });
    it.function("forceLog", +[](Value value) { DorvoDebug::forceLog(value); });
    it.function("battleLog", +[](Value value) { DorvoDebug::battleLog(value); });
    it.function("loadLog", +[](Value value) { DorvoDebug::loadLog(value); });
    it.function("socketLog", +[](Value value) { DorvoDebug::socketLog(value); });
    it.function("poolLog", +[](Value value) { DorvoDebug::poolLog(value); });
    it.function("cacheLog", +[](Value value) { DorvoDebug::cacheLog(value); });
    it.function("profileLog", +[](Value value) { DorvoDebug::profileLog(value); });

    it.variable("_cachePath", &CacheFolder::path);
    it.variable("imgCachePath", &CacheFolder::pictures);
    it.staticProperty("NetAvailable", &DorvoLuaUtil::NetAvailable);
    it.staticProperty("IsWifi", &DorvoLuaUtil::IsWifi);
}
DORVO_CLASS(DorvoLuaUtil);

}  // namespace dorvo
