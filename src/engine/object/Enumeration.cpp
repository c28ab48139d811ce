/*
 * Finds out which numbers an enumeration has names for by splitting the text that the compiler
 * writes for a list of its values, then answers lookups from the names found.
 */
#include "engine/object/Enumeration.h"

#include <algorithm>

namespace dorvo {

Enumeration::Enumeration(std::string_view written) {
    // "… [with auto ...values = {(Type)-1, Type::simple, Type::sliced, (Type)2, …}]"
    written.remove_prefix(written.rfind("values = ") + 10);
    written.remove_suffix(2);
    for (std::int32_t number = lowest; !written.empty(); ++number) {
        std::string_view one = written.substr(0, written.find(", "));
        std::string_view name = one.substr(one.rfind(':') + 1);
        // A cast keeps its bracket and is skipped: "(Type)-1" stays whole, while "Type::simple"
        // becomes "simple" and is stored with its number.
        if (name.find(')') == name.npos) names_.emplace_back(number, name);
        written.remove_prefix(std::min(one.size() + 2, written.size()));
    }
}

bool Enumeration::has(std::int32_t number) const {
    return std::ranges::any_of(names_, [&](auto& named) { return named.first == number; });
}

std::string Enumeration::toText() const {
    std::string text;
    for (auto& [number, name] : names_)
        text += (text.empty() ? "" : ", ") + std::to_string(number) + " (" + std::string(name) + ")";
    return text;
}

}  // namespace dorvo
