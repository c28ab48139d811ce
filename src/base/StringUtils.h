#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/object/Collections.h"

namespace dorvo {

/// Small helpers for texts, paths and addresses. A character is one 16-bit unit, and so are lengths and positions.
class StringUtils : public Object {
public:
    static void describe(ClassOf<StringUtils>& it);

    /// The pieces in one shared list, which the next call overwrites. Framework code takes `text::split`.
    static Ref<List> split(const std::string& text, char32_t separator);
    static Value appendString(const std::vector<Value>& parts);
    /// Fails when an item isn't a text.
    static std::vector<std::string> toStringArray(const List& list);
    /// Holds a Chinese character.
    static bool isChinaChar(const std::string& text);
    static std::vector<std::string> splitStr(const std::string& text);
    /// Only the pair "\r\n" ends a line.
    static std::vector<std::string> splitNewline(const std::string& text);

    /// The file's name up to its first dot; without a "/" the whole address up to its "?".
    static std::string getNameByURL(const std::string& url);
    /// The file's extension if it is a known one, else nothing.
    static std::string getTypeByURL(const std::string& url);
    static bool isHTTP(const std::string& text);
    static bool isBundle(const std::string& url);

    static std::string remove(const std::string& text, std::int32_t start, std::int32_t count);
    static std::string GetFirstUpperStr(const std::string& text);
    /// A path or address without line breaks, tabs and doubled slashes. Used on all of them.
    static std::string remove2Line(const std::string& text);
    static std::string removeNewline(const std::string& text);
    static std::string getSysSep();
    /// Every byte as "%" and two digits, letters too. Fails for an encoding that nobody knows.
    static std::string UrlEncode(const std::string& text, const std::optional<std::string>& encoding = std::nullopt);
    static std::string replaceStr(const std::string& text, const std::string& old, const std::string& replacement);
    static bool containsEmoji(const std::string& text);

    /// The extension of asset packages, without its dot.
    static constexpr const char* bundleExtension = "resbundle";
    /// The same kind of file goes by this one too.
    static constexpr const char* otherBundleExtension = "assetbundle";

    static inline std::int32_t cache_str_len = 1000;  // how many lower-cased texts are remembered
    static inline bool flag2 = true;                  // split answers the shared list, not a fresh one
    static inline bool flag3 = true;                  // without effect; scripts and the configuration still set it
};

}  // namespace dorvo
