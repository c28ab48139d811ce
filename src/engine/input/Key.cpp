/*
 * Holds one table from names to keys and serves it in two ways: keyNamed() looks a name up, and
 * describe() gives scripts every entry as a number.
 */
#include "engine/input/Key.h"

#include <map>
#include <string>

#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

const std::map<std::string, Key, std::less<>>& names() {
    // Built once, on the first call. std::less<> lets find() take a string_view without making a
    // string of it.
    static const std::map<std::string, Key, std::less<>> all = [] {
        // clang-format off
        std::map<std::string, Key, std::less<>> keys{
            {"Backspace", Key::backspace}, {"Tab", Key::tab}, {"Return", Key::enter}, {"Escape", Key::escape},
            {"Space", Key::space}, {"Delete", Key::erase}, {"UpArrow", Key::up}, {"DownArrow", Key::down},
            {"RightArrow", Key::right}, {"LeftArrow", Key::left}, {"Insert", Key::insert}, {"Home", Key::home},
            {"End", Key::end}, {"PageUp", Key::pageUp}, {"PageDown", Key::pageDown}, {"RightShift", Key::rightShift},
            {"LeftShift", Key::leftShift}, {"RightControl", Key::rightControl}, {"LeftControl", Key::leftControl},
            {"RightAlt", Key::rightAlt}, {"LeftAlt", Key::leftAlt}};
        // clang-format on
        auto number = [](Key first, int i) { return static_cast<Key>(static_cast<int>(first) + i); };
        // The names are upper case, but the numbers are those of the lower case letters: "C" is 97
        // + 2 = 99.
        for (int i = 0; i < 26; ++i) keys.emplace(std::string(1, static_cast<char>('A' + i)), number(Key::a, i));
        for (int i = 0; i < 10; ++i) keys.emplace("Alpha" + std::to_string(i), number(Key::digit0, i));
        // "F9" comes from i = 8 and is 282 + 8 = 290, which needs f1 to f12 to stay consecutive.
        for (int i = 0; i < 12; ++i) keys.emplace("F" + std::to_string(i + 1), number(Key::f1, i));
        return keys;
    }();
    return all;
}

}  // namespace

Key keyNamed(std::string_view name) {
    auto found = names().find(name);
    return found == names().end() ? Key::none : found->second;
}

void KeyCode::describe(ClassOf<KeyCode>& it) {
    it.extends<Object>();
    it.abstract();
    for (auto& [name, key] : names()) it.constant(name, static_cast<std::int32_t>(key));
}
DORVO_CLASS(KeyCode);

}  // namespace dorvo
