/*
 * Offers facts about the phone, each fetched by handing the name of a method to the host activity.
 * Nothing is kept, so every call asks again. The strings have to match the names in the activity,
 * uneven capitals included.
 */
#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// Asks the host activity of an Android phone.
class AndroidInteractive : public Component {
public:
    static void describe(ClassOf<AndroidInteractive>& it) { it.extends<Component>(); }

    std::string getMacAddress() const { return ask("getMacAddress"); }
    std::string brand() const { return ask("brand"); }
    // Asks the activity twice: a brand A and a model B give "A / B".
    std::string model() const { return brand() + " / " + ask("model"); }
    std::string version() const { return ask("version"); }
    std::string GetNetIp() const { return ask("GetNetIp"); }
    std::int32_t getNetWorkType() const { return askNumber("getNetWorkType"); }
    std::int32_t getAvailableInternalMemorySize() const { return askNumber("getAvailableInternalMemorySize"); }
    std::int32_t getTotalInternalMemorySize() const { return askNumber("getTotalInternalMemorySize"); }
    std::int32_t getAvailableExternalMemorySize() const { return askNumber("getAvailableExternalMemorySize"); }
    std::int32_t getTotalExternalMemorySize() const { return askNumber("getTotalExternalMemorySize"); }

private:
    static std::string ask(const char* method);
    static std::int32_t askNumber(const char* method);
};

}  // namespace dorvo
