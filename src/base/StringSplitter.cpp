#include "base/StringSplitter.h"

#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"

namespace dorvo {
namespace {

std::int32_t split(std::string_view value, const StringSplitter::Separator& separator, StringSplitOptions options,
                   bool grows) {
    std::vector<Value>& slots = StringSplitter::Results()->items;
    std::size_t count = 0;
    auto store = [&](std::string_view piece) {
        if (piece.empty() && options == StringSplitOptions::removeEmptyEntries) return;
        if (count == slots.size()) {
            if (!grows) throw ArgumentError("the pieces don't fit into " + std::to_string(count) + " slots");
            slots.resize(std::max<std::size_t>(1, 2 * count));
        }
        slots[count++] = Value(piece);
    };
    std::size_t start = 0;
    for (auto [at, length] = separator.find(value, 0); at != value.npos;
         std::tie(at, length) = separator.find(value, start)) {
        store(value.substr(start, at - start));
        start = at + length;
    }
    store(value.substr(start));
    return static_cast<std::int32_t>(count);
}

}  // namespace

constinit Ref<List> StringSplitter::buffer;

StringSplitter::Separator::Separator(char32_t character) { text::append(text_, character); }

StringSplitter::Separator::Separator(std::string_view text) : text_(text) {
    if (text.empty()) throw ArgumentError("a text can't be split at an empty separator");
}

std::pair<std::size_t, std::size_t> StringSplitter::Separator::find(std::string_view value, std::size_t from) const {
    if (!text_.empty()) return {value.find(text_, from), text_.size()};
    for (std::size_t at = from, after = from; at < value.size(); at = after)
        if (anyOf_.find(text::next(value, after)) != anyOf_.npos) return {at, after - at};
    return {value.npos, 0};
}

void StringSplitter::init() { buffer = create<List>(std::vector<Value>(128)); }

const Ref<List>& StringSplitter::Results() {
    if (!buffer) init();
    return buffer;
}

std::int32_t StringSplitter::Split(std::string_view value, const Separator& separator, StringSplitOptions options) {
    return split(value, separator, options, false);
}
std::int32_t StringSplitter::SafeSplit(std::string_view value, const Separator& separator, StringSplitOptions options) {
    return split(value, separator, options, true);
}
std::int32_t StringSplitter::SafeSplit(std::string_view value, std::string_view separator) {
    return split(value, separator, StringSplitOptions::none, true);
}
std::int32_t StringSplitter::SafeSplit(std::string_view value, std::u32string_view separators) {
    return split(value, separators, StringSplitOptions::none, true);
}
std::int32_t StringSplitter::SafeSplit(std::string_view value, char32_t separator) {
    std::int32_t count = split(value, separator, StringSplitOptions::none, true);
    buffer->items.resize(count);
    return count;
}

void StringSplitter::describe(ClassOf<StringSplitter>& it) {
    it.extends<Object>();
    it.variable("buffer", &StringSplitter::buffer);
}
DORVO_CLASS(StringSplitter);

}  // namespace dorvo
