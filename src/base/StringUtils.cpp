#include "base/StringUtils.h"

#include <iconv.h>

#include <algorithm>
#include <array>

#include "base/StringSplitter.h"
#include "base/ToolUtils.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "ui/GuiTools.h"

namespace dorvo {
namespace {

constexpr std::array types{
    "jpg", "png", "swf",  StringUtils::bundleExtension,     "mp3", "mp4", "ogg", "txt", "xml", "json", "zip", "lua",
    "pkg", "amr", "jpeg", StringUtils::otherBundleExtension};

bool contains(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

std::string_view withoutQuery(std::string_view url) { return url.substr(0, url.find('?')); }

/// The first characters stay as they are; behind them each "//" becomes "/".
std::string collapseAfter(std::string_view path, std::size_t units) {
    std::size_t at = 0;
    while (units > 0 && at < path.size()) units -= std::min<std::size_t>(units, text::next(path, at) < 0x10000 ? 1 : 2);
    return std::string(path.substr(0, at)) + text::replace(path.substr(at), "//", "/");
}

std::string encoded(const std::string& text, const std::string& encoding) {
    iconv_t converter = iconv_open((encoding + "//TRANSLIT").c_str(), "UTF-8");
    if (converter == iconv_t(-1)) throw ArgumentError("unknown text encoding " + encoding);
    std::string result(text.size() * 4 + 8, '\0');
    char *from = const_cast<char*>(text.data()), *to = result.data();
    std::size_t left = text.size(), room = result.size();
    bool failed = iconv(converter, &from, &left, &to, &room) == std::size_t(-1);
    iconv_close(converter);
    if (failed) throw ArgumentError("the text can't be written as " + encoding);
    result.resize(result.size() - room);
    return result;
}

/// Scripts write a character as a text or as its number.
Ref<List> splitFromScript(const std::string& text, const Value& separator) {
    std::size_t at = 0;
    if (separator.isNumber()) return StringUtils::split(text, separator.int32());
    char32_t character = separator.text().empty() ? 0 : text::next(separator.text(), at);
    if (at == 0 || at != separator.text().size())
        throw ArgumentError("StringUtils.split: argument 2 must be one character");
    return StringUtils::split(text, character);
}

/// An absent text stays absent.
template <std::string (*change)(const std::string&)>
std::optional<std::string> unlessAbsent(const std::optional<std::string>& text) {
    return text ? std::optional(change(*text)) : std::nullopt;
}

}  // namespace

Ref<List> StringUtils::split(const std::string& text, char32_t separator) {
    if (flag2) {
        StringSplitter::SafeSplit(text, separator);
        return StringSplitter::Results();
    }
    std::string between;
    text::append(between, separator);
    std::vector<std::string> pieces = text::split(text, between);
    return create<List>(std::vector<Value>(pieces.begin(), pieces.end()));
}

Value StringUtils::appendString(const std::vector<Value>& parts) {
    std::string joined;
    for (const Value& part : parts) text::append(joined, part.toText());
    return joined;
}

std::vector<std::string> StringUtils::toStringArray(const List& list) {
    std::vector<std::string> texts;
    for (const Value& item : list.items) {
        if (!item.isText()) throw ArgumentError("item " + std::to_string(texts.size()) + " of the list isn't a text");
        texts.push_back(item.text());
    }
    return texts;
}

bool StringUtils::isChinaChar(const std::string& text) {
    for (std::size_t at = 0; at < text.size();)
        if (char32_t character = text::next(text, at); character >= 0x4E00 && character <= 0x9FA5) return true;
    return false;
}

std::vector<std::string> StringUtils::splitStr(const std::string& text) {
    std::vector<std::string> characters;
    for (char16_t unit : text::toUnits(text)) characters.push_back(text::fromUnits({&unit, 1}));
    return characters;
}

std::vector<std::string> StringUtils::splitNewline(const std::string& text) { return text::split(text, "\r\n"); }

std::string StringUtils::getNameByURL(const std::string& url) {
    std::string_view path = withoutQuery(url);
    std::size_t slash = path.rfind('/');
    if (slash == path.npos) return std::string(path);
    path.remove_prefix(slash + 1);
    return std::string(path.substr(0, path.find('.')));
}

std::string StringUtils::getTypeByURL(const std::string& url) {
    std::string_view path = withoutQuery(url);
    std::size_t slash = path.rfind('/'), dot = path.rfind('.');
    if (slash == path.npos || dot == path.npos || dot < slash) return {};
    std::string_view type = path.substr(dot + 1);
    return std::find(types.begin(), types.end(), type) == types.end() ? std::string() : std::string(type);
}

bool StringUtils::isHTTP(const std::string& text) {
    return contains(text, "http://") || contains(text, "https://") || contains(text, "www.");
}

bool StringUtils::isBundle(const std::string& url) {
    const std::string type = getTypeByURL(url);
    return type == bundleExtension || type == otherBundleExtension;
}

std::string StringUtils::remove(const std::string& text, std::int32_t start, std::int32_t count) {
    std::u16string units = text::toUnits(text);
    if (start < 0 || count < 0 || static_cast<std::size_t>(start) + count > units.size())
        throw ArgumentError("characters " + std::to_string(start) + " to " +
                            std::to_string(std::int64_t(start) + count) + " of a text with " +
                            std::to_string(units.size()));
    return text::fromUnits(units.erase(start, count));
}

std::string StringUtils::GetFirstUpperStr(const std::string& text) {
    if (text.empty()) return text;
    std::size_t after = 0;
    if (text::next(text, after) >= 0x10000) return text;  // half of a character has no upper case
    return text::toUpper(std::string_view(text).substr(0, after)) + text.substr(after);
}

std::string StringUtils::remove2Line(const std::string& text) {
    if (text.empty()) return text;
    std::string path = text::replace(removeNewline(text), "http://https://", "https://");
    if (contains(path, "http://") || contains(path, "https://")) return collapseAfter(path, 7);
    if (contains(path, "jar:file:///")) return collapseAfter(path, 12);
    path = text::replace(path, "file:////", "file:///");
    if ((ToolUtils::isMacEditor() || ToolUtils::isIphone()) && !contains(path, "file:///"))
        path = text::replace(path, "file://", "file:///");
    return collapseAfter(path, contains(path, "file:///") ? 8 : 0);
}

std::string StringUtils::removeNewline(const std::string& text) {
    std::string line = text;
    std::erase_if(line, [](char character) { return character == '\n' || character == '\t' || character == '\r'; });
    return line;
}

std::string StringUtils::getSysSep() { return ToolUtils::isMacEditor() || ToolUtils::isIphone() ? "/" : "\\"; }

std::string StringUtils::UrlEncode(const std::string& text, const std::optional<std::string>& encoding) {
    static constexpr char digits[] = "0123456789abcdef";
    std::string result;
    const bool isOther = encoding && *encoding != "UTF-8";
    for (unsigned char byte : isOther ? encoded(text, *encoding) : text)
        result += {'%', digits[byte >> 4], digits[byte & 15]};
    return result;
}

std::string StringUtils::replaceStr(const std::string& text, const std::string& old, const std::string& replacement) {
    if (old.empty()) throw ArgumentError("StringUtils.replaceStr: argument 2 must not be empty");
    return text::replace(text, old, replacement);
}

bool StringUtils::containsEmoji(const std::string& text) { return GuiTools::containsEmoji(text); }

void StringUtils::describe(ClassOf<StringUtils>& it) {
    it.extends<Object>();
    it.constructor();
    it.function("appendString", &StringUtils::appendString);
    it.function("appendString", +[](Arguments parts) { return appendString(parts); });
    it.function("toStringArray", &StringUtils::toStringArray);
    it.function("isChinaChar", &StringUtils::isChinaChar);
    it.function("splitStr", &StringUtils::splitStr);
    it.function("splitNewline", &StringUtils::splitNewline);
    it.function("split", &splitFromScript);
    it.function("getNameByURL", &StringUtils::getNameByURL);
    it.function("getTypeByURL", &StringUtils::getTypeByURL);
    it.function("isHTTP", &StringUtils::isHTTP);
    it.function("isBundle", &StringUtils::isBundle);
    it.function("remove", &StringUtils::remove);
    it.function("GetFirstUpperStr", &unlessAbsent<&StringUtils::GetFirstUpperStr>);
    it.function("remove2Line", &unlessAbsent<&StringUtils::remove2Line>);
    it.function("removeNewline", &StringUtils::removeNewline);
    it.function("getSysSep", &StringUtils::getSysSep);
    it.function("UrlEncode", &StringUtils::UrlEncode);
    it.function("replaceStr", &StringUtils::replaceStr);
    it.function("containsEmoji", &StringUtils::containsEmoji);
    it.variable("cache_str_len", &StringUtils::cache_str_len);
    it.variable("flag2", &StringUtils::flag2);
    it.variable("flag3", &StringUtils::flag3);
}
DORVO_CLASS(StringUtils);

}  // namespace dorvo
