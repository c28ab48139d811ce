#pragma once
#include "app/AndroidInteractive.h"

namespace dorvo {

/// What the device is. On Android the host activity is asked; elsewhere most answers are empty.
class SystemEnv : public Component {
public:
    enum : std::int32_t { NETWORKTYPE_INVALID = 0, NETWORKTYPE_2G = 2, NETWORKTYPE_3G = 3, NETWORKTYPE_WIFI = 4 };
    static void describe(ClassOf<SystemEnv>& it);
    void onCreated() override;
    void onStart() override;

    static std::string getMacAddress() { return android ? android->getMacAddress() : ""; }
    static std::string model() { return android ? android->model() : ""; }
    static std::string version() { return android ? android->version() : ""; }
    /// One of the network types above; -1 where nobody knows.
    static std::int32_t getNetWorkType() { return android ? android->getNetWorkType() : -1; }
    /// A line for each fact of the hardware.
    static std::string getSystemInfo();

    static Ref<AndroidInteractive> android;
};

}  // namespace dorvo
