/*
 * Drags a finger 45 pixels to the left, once beside the girl's collider and once on it, and
 * expects only the second drag to turn her.
 */
#include "config/DorvoCore.h"
#include "scene/models/DorvoModelRotation.h"
#include "support/GirlStage.h"
#include "support/UiTest.h"

namespace dorvo {
namespace {

using GirlTouchTest = testing::UiTest;

TEST_F(GirlTouchTest, AFingerOnHerColliderTurnsHerAndOneBesideItDoesNot) {
    testing::Girl girl(DorvoCore::popSceneCam->transform().position() + Vector3(0, -0.8f, 4));
    Ref<DorvoModelRotation> rotation = box("model", {0, 0, 640, 1136})->add<DorvoModelRotation>();
    rotation->setRotObj(girl.model);
    frames(2);
    // The miss comes first, while her yaw is still 0; the hit then adds 45.
    for (auto [x, degrees] : {std::pair{560.0f, 0}, {320.0f, 45}}) {
        drag({x, 568}, {x - 45, 568});
        release({x - 45, 568});
        EXPECT_NEAR(girl.model->transform().localEulerAngles().y, degrees, 0.01);
    }
}

}  // namespace
}  // namespace dorvo
