#include "launch/GameLoading.h"

#include "app/ShakePhone.h"
#include "config/DorvoVer.h"
#include "core/DorvoDebug.h"
#include "engine/assets/AssetPackage.h"
#include "engine/assets/Resources.h"
#include "engine/platform/Platform.h"
#include "engine/scene/SceneObject.h"
#include "sdk/SDK.h"
#include "sdk/SDKEventManager.h"

namespace dorvo {

constinit Ref<ShakePhone> GameLoading::shake;
constinit Ref<AssetPackage> GameLoading::resshared;
constinit Ref<SceneObject> GameLoading::dengluAB;

void GameLoading::prepare() {
    DorvoDebug::isEditor = Platform::isEditor();
    Ref<SDK> sdk = SceneObject::make("sdk")->add<SDK>();
    DorvoVer::pfcode = sdk->GetChannelCode();
    if (Ref<SceneObject> login = Resources::load<SceneObject>(DorvoVer::res_v + "gui/global/loginAnim")) {
        dengluAB = login->copy();
        dengluAB->keepAcrossScenes();
        dengluAB->setActive(false);
    }
    Tolvane::SDKEventManager::CloseSplash();
}

void GameLoading::describe(ClassOf<GameLoading>& it) {
    it.extends<Component>();
    it.variable("productCode", &DorvoVer::productCode);
    it.variable("sdk", &SDK::instance);
    it.variable("shake", &GameLoading::shake);
    it.variable("resshared", &GameLoading::resshared);
    it.variable("dengluAB", &GameLoading::dengluAB);
}
DORVO_CLASS(GameLoading);

}  // namespace dorvo
