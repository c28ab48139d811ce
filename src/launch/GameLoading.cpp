#include "launch/GameLoading.h"

#include "engine/scene/SceneObject.h"
#include "sdk/SDK.h"

namespace dorvo {

constinit Ref<SDK> GameLoading::sdk;
constinit Ref<SceneObject> GameLoading::dengluAB;

void GameLoading::describe(ClassOf<GameLoading>& it) {
    it.extends<Component>();
    it.variable("productCode", &GameLoading::productCode);
    it.variable("sdk", &GameLoading::sdk);
    it.variable("dengluAB", &GameLoading::dengluAB);
}

}  // namespace dorvo
