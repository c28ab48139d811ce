// What a character's `ModelInfoEditor` does besides its shadow and its light.
#include "engine/animation/BonePhysics.h"
#include "engine/drawing/renderers/MeshRenderer.h"
#include "engine/drawing/renderers/ParticleSystem.h"
#include "engine/models/SkinnedMeshRenderer.h"
#include "scene/models/ILipPlayer.h"
#include "scene/models/ModelInfoEditor.h"
#include "support/Things.h"

namespace dorvo {
namespace {

using testing::placed;

// Lips that sound until the test says otherwise.
class Lips : public Component, public ILipPlayer {
public:
    static void describe(ClassOf<Lips>& it) { it.extends<Component>(); }
    bool isSounding() const override { return sounds; }
    bool sounds = true;
};

using ModelUpkeepTest = testing::TouchScreen;

TEST_F(ModelUpkeepTest, AModelWithoutAParentGoesAfterSixtyFrames) {
    Ref<ModelInfoEditor> orphan = placed<ModelInfoEditor>("orphan"), held = placed<ModelInfoEditor>("held");
    held->transform().setParent(&SceneObject::make("holder")->transform());
    // The orphan is still there after 61 frames and gone with the 62nd.
    frames(61);
    EXPECT_TRUE(orphan);
    frames(1);
    EXPECT_FALSE(orphan);
    ASSERT_TRUE(held);
    // The frames it spent under its parent have counted too: once let go, it does not get sixty
    // more.
    held->transform().setParent(nullptr);
    frames(1);
    EXPECT_FALSE(held);
}

TEST_F(ModelUpkeepTest, LipsRestWithTheirSoundAndBonesAreSwitched) {
    Ref<ModelInfoEditor> model = placed<ModelInfoEditor>("model");
    Ref<Lips> lips = model->sceneObject().add<Lips>();
    model->lip = lips;
    frames(1);
    EXPECT_TRUE(lips->isEnabled());
    // The lips are switched by what they report when a frame runs, not by a call to the model.
    lips->sounds = false;
    frames(1);
    EXPECT_FALSE(lips->isEnabled());

    Ref<BonePhysics> hair = model->sceneObject().add<BonePhysics>(), skirt = model->sceneObject().add<BonePhysics>();
    EXPECT_TRUE(model->setBonePhysicsEnable(false));
    EXPECT_FALSE(hair->isEnabled() || skirt->isEnabled());
    // The earlier call has met both bones; the next has to cope with one of them gone.
    hair->destroyNow();
    model->setBonePhysicsEnable(true);
    EXPECT_TRUE(skirt->isEnabled());

    model->setShadowLightDir(120, -5, 7);
    // 120 is brought down to 90 and -5 up to 0, while 7 is kept.
    EXPECT_EQ(Vector3(model->eulerAngleX, model->eulerAngleY, model->eulerAngleZ), Vector3(90, 0, 7));
}

TEST_F(ModelUpkeepTest, ShadersAreReplacedForOneKindOfRendererHiddenOrNot) {
    const std::string old = "dorvo/DorvoEffectShader", wanted = "dorvo/DorvoEffectShaderOpaque";
    Ref<ModelInfoEditor> model = placed<ModelInfoEditor>("model");
    std::vector<Ref<Renderer>> parts{placed<SkinnedMeshRenderer>("skin"), placed<MeshRenderer>("hat"),
                                     placed<ParticleRenderer>("sparks"), placed<MeshRenderer>("other")};
    for (const Ref<Renderer>& part : parts) {
        part->transform().setParent(&model->transform());
        part->sceneObject().setActive(false);
        // Each part gets a material of its own, or replacing the shader of one would show on the
        // others. The last has another shader, so it must stay out of every result below.
        part->setSharedMaterial(create<Material>(Shader::find(part == parts.back() ? "dorvo/DorvoUIShader" : old)));
    }
    // A renderer that was given no material has to be passed over.
    placed<MeshRenderer>("bare")->transform().setParent(&model->transform());
    // Names the parts that have the wanted shader by now, in the order of `parts`; the three calls
    // below add up.
    auto replaced = [&] {
        std::string names;
        for (const Ref<Renderer>& part : parts)
            if (part->sharedMaterial()->shader()->name() == wanted) names += part->sceneObject().name() + " ";
        return names;
    };
    model->replaceShader_MeshRenderer(old, wanted);
    EXPECT_EQ(replaced(), "hat ");
    model->replaceShader_ParticleSystem(old, wanted);
    EXPECT_EQ(replaced(), "hat sparks ");
    model->replaceShader_SkinnedMeshRenderer(old, wanted);
    EXPECT_EQ(replaced(), "skin hat sparks ");
}

}  // namespace
}  // namespace dorvo
