#include "engine/net/HttpRequest.h"

#include <strings.h>

#include <algorithm>
#include <utility>

#include "engine/object/Text.h"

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
    // A value may be a token, and so may what follows a colon in the name: the errors repeat neither.
    if (std::size_t wrong = name.find_first_of("\r\n\0:"sv); name.empty() || wrong != name.npos)
        throw ArgumentError("the name of the header '" + name.substr(0, wrong) + "' is empty or breaks its line");
    if (value.find_first_of("\r\n\0"sv) != value.npos)
        throw ArgumentError("the value of the header '" + name + "' breaks its line");
    auto line = find(lines, name);
    if (line == lines.end())
        lines.emplace_back(name, value);
    else
        line->second = value;
}

bool HttpHeaders::isPacked() const {
    const std::string& encoding = get("Content-Encoding");
    return !encoding.empty() && strcasecmp(encoding.c_str(), "identity") != 0;
}

std::int64_t HttpHeaders::bodyLength() const {
    return isPacked() ? -1 : std::max<std::int64_t>(text::to<std::int64_t>(get("Content-Length")).value_or(-1), -1);
}

void HttpRequest::requireBelievable(std::size_t unpacked, std::int64_t received) const {
    constexpr std::size_t harmless = 8 << 20, bestPacking = 100;
    if (memoryLimit == usualMemoryLimit && unpacked > harmless && std::cmp_greater(unpacked / bestPacking, received))
        throw Error("the answer unpacks to more than " + std::to_string(bestPacking) + " times its size");
}

void keepInMemory(Bytes& answer, std::string_view block, std::size_t limit) {
    const std::size_t size = answer.size() + block.size();
    if (size > limit) throw Error("the answer is longer than " + std::to_string(limit) + " bytes");
    if (size > answer.capacity()) {
        // Growing holds the bytes twice. In halves of the limit, the last time that is the limit itself.
        std::size_t room = limit;
        while (room / 2 >= size) room /= 2;
        answer.reserve(room);
    }
    auto first = reinterpret_cast<const std::uint8_t*>(block.data());
    answer.insert(answer.end(), first, first + block.size());
}

}  // namespace dorvo
