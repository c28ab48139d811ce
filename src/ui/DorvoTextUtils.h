/*
 * Wraps text in bracket tags by plain joining, so brackets that are already in it pass through
 * unchanged and the calls can be nested.
 */
#pragma once
#include <string>

namespace dorvo {

/// Writes bracket markup.
class DorvoTextUtils {
public:
    static std::string addBold(const std::string& text) { return "[b]" + text + "[/b]"; }
    static std::string addIt(const std::string& text) { return "[i]" + text + "[/i]"; }
    static std::string addUnderline(const std::string& text) { return "[u]" + text + "[/u]"; }
    static std::string addColor(const std::string& text, const std::string& code) {
        return "[" + code + "]" + text + "[-]";
    }
    // The underline lies inside the link: "a" with the address "b" becomes [url=b][u]a[/u][/url].
    static std::string addURL(const std::string& text, const std::string& url) {
        return "[url=" + url + "]" + addUnderline(text) + "[/url]";
    }
    static bool haveChinaChar(const std::string& text);
};

}  // namespace dorvo
