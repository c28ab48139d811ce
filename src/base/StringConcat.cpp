#include "base/StringConcat.h"

#include <algorithm>

#include "base/StringUtils.h"
#include "engine/object/Text.h"

namespace dorvo {
namespace {

void join(std::string& builder, const StringConcat::Parts& parts) {
    builder.clear();
    if (builder.capacity() < 1024) builder.reserve(1024);
    for (const Value& part : parts) builder += part.text();
}

}  // namespace

std::string StringConcat::concat1(const Parts& parts) {
    std::string joined;
    for (const Value& part : parts) joined += part.text();
    return joined;
}

std::string StringConcat::concat2(const Parts& parts) {
    join(builder, parts);
    return builder;
}

std::string StringConcat::concat3(const Parts& parts) {
    join(my_stringbuilder, parts);
    return text::trim(GarbageFreeString(my_stringbuilder));
}

std::string StringConcat::concat5(const Parts& parts) { return concat1(parts); }

std::string StringConcat::ToLower(const std::string& text) {
    if (!flag3) return text::toLower(text);
    if (text.empty()) return text;
    auto& cache = tolower_cache();
    if (cache.size() >= static_cast<std::size_t>(std::max(0, StringUtils::cache_str_len))) cache.clear();
    auto found = cache.find(text);
    if (found == cache.end()) found = cache.emplace(text, text::toLower(text)).first;
    return found->second;
}

std::unordered_map<std::string, std::string>& StringConcat::tolower_cache() {
    static std::unordered_map<std::string, std::string> cache;
    return cache;
}

}  // namespace dorvo
