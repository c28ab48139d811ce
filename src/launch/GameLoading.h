#pragma once
#include <string>

#include "engine/log/Log.h"
#include "engine/scene/Component.h"

namespace dorvo {

class AssetPackage;
class ShakePhone;

/// The start-up loader of the first scene. What it leaves behind for the rest of the run is static.
class GameLoading : public Component {
public:
    static void describe(ClassOf<GameLoading>& it);

    /// What the main scene finds when it opens: the phone's SDK, the channel, and the login animation, hidden.
    static void prepare();

    // What the phone's SDK answers.
    void reflashObbDownProgress(const std::string& line) { log::notBuiltYet("GameLoading::reflashObbDownProgress"); }
    void CheckRequisitePermissionsSuccHandler(const std::string& result) {
        log::notBuiltYet("GameLoading::CheckRequisitePermissionsSuccHandler");
    }
    void CheckRequisitePermissionsFailHandler() {
        log::notBuiltYet("GameLoading::CheckRequisitePermissionsFailHandler");
    }

    static inline constinit Ref<GameLoading> instance;
    static Ref<ShakePhone> shake;        // made when the scripts first ask for it
    static Ref<AssetPackage> resshared;  // what the scenes of a desktop player share
    static Ref<SceneObject> dengluAB;    // the login animation, hidden until the main scene shows it
};

}  // namespace dorvo
