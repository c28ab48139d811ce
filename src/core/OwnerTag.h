#pragma once
#include <string_view>

/// Listeners and timers are signed by who placed them, so that whole groups go at once: parts joined by "_", of which
/// the second names the owner and the last is "lua" for the scripts, as in "bag_view_lua".
namespace dorvo::ownertag {

inline bool isOwnedBy(std::string_view sign, std::string_view owner) {
    if (sign == owner) return !sign.empty();
    std::size_t first = sign.find('_');
    if (first == sign.npos) return false;
    std::string_view rest = sign.substr(first + 1);
    return rest.substr(0, rest.find('_')) == owner;
}

inline bool isFromLua(std::string_view sign) { return sign.ends_with("_lua"); }

}  // namespace dorvo::ownertag
