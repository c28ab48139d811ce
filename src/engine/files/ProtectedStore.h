#pragma once
#include <string>

namespace dorvo {

/// Secrets by name, such as an account password. They are encrypted with a key that only this user can read on this
/// device, and never lie among the preferences. They are written at once, or as soon as the disk takes them.
class ProtectedStore {
public:
    /// Empty when there is none, or when it was written on another device.
    static std::string get(const std::string& key);
    static void set(const std::string& key, const std::string& secret);
    static void remove(const std::string& key);
};

}  // namespace dorvo
