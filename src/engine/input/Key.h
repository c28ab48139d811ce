#pragma once
#include <cstdint>
#include <string_view>

#include "engine/object/Enumeration.h"
#include "engine/object/Object.h"

namespace dorvo {

/// A key of the keyboard. Letters, digits and signs have the number of their character.
enum class Key : std::int32_t {
    none = 0,
    // clang-format off
    backspace = 8, tab = 9, enter = 13, escape = 27, space = 32, erase = 127,
    digit0 = '0', digit9 = '9', a = 'a', z = 'z',
    up = 273, down, right, left, insert, home, end, pageUp, pageDown,
    f1 = 282, f2, f3, f4, f5, f6, f7, f8, f9, f10, f11, f12,
    rightShift = 303, leftShift, rightControl, leftControl, rightAlt, leftAlt,
    // clang-format on
};

template <>
inline constexpr bool takesAnyNumber<Key> = true;

/// By the name that scripts and recordings use: "A", "Alpha7", "Escape", "F9"; `none` for any other.
Key keyNamed(std::string_view name);

/// The numbers of the keys by name, for scripts.
class KeyCode : public Object {
public:
    static void describe(ClassOf<KeyCode>& it);
};

}  // namespace dorvo
