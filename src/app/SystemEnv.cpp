/*
 * Gathers facts about the device and holds the one `AndroidInteractive` that the static getters
 * ask. The getters can be called at any time, but give their empty answers until `onStart()` has
 * run on Android.
 */
#include "app/SystemEnv.h"

#include "base/ToolUtils.h"
#include "engine/drawing/Screen.h"
#include "engine/platform/DeviceFacts.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

// `constinit` makes this null before any code runs, so an early caller finds no object rather than
// an unfinished one.
constinit Ref<AndroidInteractive> SystemEnv::android;

void SystemEnv::onCreated() { sceneObject().keepAcrossScenes(); }

void SystemEnv::onStart() {
    if (ToolUtils::isAndroid()) android = sceneObject().add<AndroidInteractive>();
}

std::string SystemEnv::getSystemInfo() {
    std::string text;
    for (const char* fact :
         {"operatingSystem", "processorType", "processorCount", "systemMemorySize", "deviceName", "npotSupport",
          "deviceModel", "graphicsMemorySize", "graphicsDeviceName", "graphicsShaderLevel", "graphicsDeviceVendor",
          "graphicsDeviceID", "graphicsDeviceVersion", "deviceUniqueIdentifier", "deviceType"})
        text += std::string(fact) + ":" + DeviceFacts::get(fact) + "\n";
    // The last line has no line break after it, for example "screen:w=1920,h=1080".
    return text + "screen:w=" + std::to_string(Screen::width()) + ",h=" + std::to_string(Screen::height());
}

void SystemEnv::describe(ClassOf<SystemEnv>& it) {
    it.extends<Component>();
    it.variable("android", &SystemEnv::android);
}
DORVO_CLASS(SystemEnv);

}  // namespace dorvo
