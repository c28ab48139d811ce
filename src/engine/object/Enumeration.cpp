#include "engine/object/Enumeration.h"

#include <algorithm>

namespace dorvo {

Enumeration::Enumeration(std::string_view written) {
    // "… [with auto ...values = {(Type)-1, Type::simple, Type::sliced, (Type)2, …}]"
    written.remove_prefix(written.find("= {") + 3);
    written.remove_suffix(written.size() - written.rfind('}'));
    for (std::int32_t number = lowest; !written.empty(); ++number) {
        std::string_view one = written.substr(0, written.find(", "));
        if (one.front() != '(') names_.emplace_back(number, one.substr(one.rfind(':') + 1));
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
