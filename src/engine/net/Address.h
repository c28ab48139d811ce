#pragma once
#include <optional>
#include <string>
#include <vector>

namespace dorvo {

/// An IP address in its usual form: "127.0.0.1", "::1".
struct Address {
    std::string text;
    bool isVersion6 = false;

    /// None for a text that is no address, such as a host's name.
    static std::optional<Address> parse(const std::string& text);
    /// What a host's name stands for, the best first; empty when nobody knows it. The caller waits.
    static std::vector<Address> resolve(const std::string& host);

    bool operator==(const Address&) const = default;
};

}  // namespace dorvo
