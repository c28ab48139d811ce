#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace dorvo {

/// Numbers that come from scripts and templates are taken for an enumeration only when it has a name for them. One that
/// holds flags, or numbers outside of -1 to 126, says so next to its declaration:
///
///     template <>
///     inline constexpr bool takesAnyNumber<Key> = true;
template <class E>
inline constexpr bool takesAnyNumber = false;

/// The numbers that an enumeration has names for.
class Enumeration {
public:
    template <class E>
    static const Enumeration& of() {
        static const Enumeration named(written<E>(std::make_integer_sequence<int, 128>()));
        return named;
    }

    bool has(std::int32_t number) const;
    /// "0 (simple), 1 (sliced)"
    std::string toText() const;

private:
    static constexpr int lowest = -1;

    // The compiler writes a value by its name, and as a cast where it has none.
    template <auto... values>
    static const char* written() {
        return __PRETTY_FUNCTION__;
    }
    template <class E, int... steps>
    static const char* written(std::integer_sequence<int, steps...>) {
        return written<static_cast<E>(lowest + steps)...>();
    }
    explicit Enumeration(std::string_view written);

    std::vector<std::pair<std::int32_t, std::string_view>> names_;
};

}  // namespace dorvo
