#pragma once
#include <cstdint>
#include <string>

#include "engine/object/ClassOf.h"

namespace dorvo {

/// The user's settings: numbers and texts by name. The changes of a frame are saved together at its end. A disk that
/// refuses them ends no caller: see `SettingsFile`. Main thread only.
class Preferences {
public:
    Preferences() = delete;
    static void describe(ClassOf<Preferences>& it);

    static std::int32_t getInt(const std::string& key, std::int32_t fallback = 0);
    static void setInt(const std::string& key, std::int32_t value);
    static std::string getText(const std::string& key, const std::string& fallback = "");
    static void setText(const std::string& key, const std::string& value);
    static bool has(const std::string& key);
    static void remove(const std::string& key);
    static void removeAll();
    /// Writes at once. False when the disk refuses it for now.
    static bool save();
};

}  // namespace dorvo
