#pragma once
#include <cstdint>
#include <string>

#include "engine/object/ClassOf.h"

namespace dorvo {

/// The user's settings: numbers and texts by name. Each change is saved at once, and a kill at any moment leaves the
/// old settings or the new ones. Main thread only.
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
};

}  // namespace dorvo
