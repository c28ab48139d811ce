#include "engine/net/HttpRequest.h"

#include <strings.h>

#include <algorithm>

namespace dorvo {
namespace {

auto find(auto& lines, std::string_view name) {
    return std::ranges::find_if(lines, [&](const auto& line) {
        return line.first.size() == name.size() && strncasecmp(line.first.data(), name.data(), name.size()) == 0;
    });
}

}  // namespace

const std::string& HttpHeaders::get(std::string_view name) const {
    static const std::string none;
    auto line = find(lines, name);
    return line == lines.end() ? none : line->second;
}

bool HttpHeaders::has(std::string_view name) const { return find(lines, name) != lines.end(); }

void HttpHeaders::set(const std::string& name, const std::string& value) {
    using namespace std::string_view_literals;
    if (name.empty() || name.find_first_of("\r\n\0:"sv) != name.npos || value.find_first_of("\r\n\0"sv) != value.npos)
        throw ArgumentError("'" + name + "' can't be a header with the value '" + value + "'");
    auto line = find(lines, name);
    if (line == lines.end()) lines.emplace_back(name, value);
    else line->second = value;
}

}  // namespace dorvo
