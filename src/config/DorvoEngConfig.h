#pragma once
#include <cstdint>
#include <string>

#include "engine/object/Callback.h"
#include "engine/object/Math.h"

namespace dorvo {

class DorvoGame;
class DorvoSocketManager;
class DorvoUIRoot;

/// Engine-side settings that the scripts don't see, and hooks through which framework code reaches what it can't name.
/// A hook may be empty: test it before the call.
class DorvoEngConfig {
public:
    // A camera controller puts itself in here; the follow camera calls it.
    static Callback<void(Vector3 position, bool tween, float time, bool force)> setCamPos;
    static Callback<void(Vector3 rotation, bool tween, float time, bool force)> setCamRot;
    static Callback<void(float fieldOfView, bool tween, float time, bool force)> setCamFov;
    static Callback<bool()> getIsFirst;
    static Callback<Ref<DorvoGame>()> getGame;
    static Callback<Ref<DorvoUIRoot>()> getUIRoot;
    static Callback<Ref<DorvoSocketManager>()> getGameSocket;
    static Callback<Ref<DorvoSocketManager>()> getChatSocket;

    static inline bool luaInit = false;         // the scripts are ready; none is called before
    static inline bool scriptsStarted = false;  // the main script has been started
    static inline std::string currentScene;
    static inline bool initConfiged = false;
    /// Frames a second, by which all waiting that counts frames is measured.
    static inline std::int32_t targetFrameRate = 30;

    static void initConfig() { initConfiged = true; }
    static bool isInMainCity() { return currentScene == "MainCityScene"; }
    static bool isInBattleCity() { return currentScene == "BattleScene"; }
};

}  // namespace dorvo
