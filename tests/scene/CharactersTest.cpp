/*
 * Builds dressed figures in a small scene, changes their materials, shadow, make-up or bones, and
 * checks the result in pixels. Two tests compare the screen with stored pictures; most others take
 * a picture with drawn(), act, and count the pixels that differ from it. frames(n) lets the scene
 * run on, while drawn() renders the present moment again, so two drawn() pictures with no frames()
 * between them show the same pose. Level and shadow flags are static, so they must be set before
 * the figure they are meant for is built or changed.
 */
#include "engine/animation/Animator.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/Target.h"
#include "engine/drawing/Texture2D.h"
#include "scene/roles/DorvoRoleShadow.h"
#include "scene/roles/PinchFacePlayEffect.h"
#include "scene/roles/RoleHeadData.h"
#include "scene/roles/TextureDiyManager.h"
#include "support/GirlStage.h"
#include "support/Pictures.h"
#include "support/WorldFixture.h"

namespace dorvo {
namespace {

using testing::Girl;
using Mode = SkinnedMeshCombineMode;

struct CharactersTest : testing::WorldFixture {
    // Walks the pixels of the first picture only, so both must be taken at the same screen size; a
    // smaller second one would be read past its end.
    static std::size_t differing(const Picture& one, const Picture& other) {
        std::size_t count = 0;
        for (std::size_t i = 0; i < one.pixels.size(); ++i) count += one.pixels[i] != other.pixels[i];
        return count;
    }
    // Fetch this again after each change instead of keeping it: effects can put another material
    // on the renderer, as playBright does below.
    static Ref<Material> face(const Girl& girl) { return girl.manifest->MeshRenderer()->sharedMaterial(); }
    static DorvoRoleShadow& shadowOf(const Girl& girl) {
        return *girl.model->get<ModelInfoEditor>()->m_DorvoRoleShadow;
    }
    static Ref<Texture2D> texture(const std::string& name) { return Resources::load<Texture2D>("dressup/" + name); }
};

TEST_F(CharactersTest, SheIsSeenFromEverySideInAllHerClothes) {
    Screen::setSize(1000, 760);
    testing::stageCamera({2.25f, 1.9f, 0}, 4.3f);
    // The Girl is a temporary that ends with the statement, but the figure it made stays in the
    // scene to be drawn.
    for (int side = 0; side < 5; ++side)
        Girl({side * 1.1f, 2.25f, 0}).model->transform().setLocalEulerAngles({0, side * 60.0f, 0});
    // The second argument runs 1, 2, 3, 1, 2 while x goes from 0 to 4.4. The last two figures
    // repeat the first two, seen from behind at 150 degrees.
    for (int outfit = 1; outfit <= 5; ++outfit)
        Girl({outfit * 1.1f - 1.1f, 0, 0}, (outfit - 1) % 3 + 1)
            .model->transform()
            .setLocalEulerAngles({0, outfit > 3 ? 150.0f : 10.0f, 0});
    frames(1);
    EXPECT_TRUE(testing::screenLooksLike("girl_sides"));
}

TEST_F(CharactersTest, SheIsShadedGlossyMadeUpHighlightedPlainAndDissolving) {
    Screen::setSize(1440, 600);
    testing::stageCamera({2.05f, 0.85f, 0}, 2);
    std::vector<Girl> girls;
    for (int i = 0; i < 6; ++i) girls.emplace_back(Vector3(i * 0.78f, 0, 0), 1);
    frames(1);
    Ref<Transform> light = &SceneObject::make("light")->transform();
    light->setLocalEulerAngles({10, -100, 0});
    girls[0].model->get<ModelInfoEditor>()->LightTransform = light;

    girls[1].look->effectID = 1;
    girls[1].look->resetEffect(false);

    TextureDiyManager& paint = *girls[2].body->getBelow<TextureDiyManager>().at(0);
    paint.initMaterial();
    paint.setBaseDiyColor(1, {1, 0.2f, 0.2f, 1});
    paint.setBaseDiyColor(3, {0.4f, 0.6f, 1, 1});
    paint.setDecalTex(2, texture("makeup/star"));
    // Slot 2 gets a picture and then null, so the colour and scale set for it further down apply
    // to a slot without a picture, while slot 4 keeps its heart.
    paint.setDecalTex(2, nullptr);
    paint.setDecalTex(4, texture("makeup/heart"));
    paint.setDecalColor(2, {0.1f, 0.6f, 0.3f, 1});
    paint.setDecalUVScale(2, 6);

    Ref<PinchFacePlayEffect> highlight = girls[3].look->sceneObject().add<PinchFacePlayEffect>();
    highlight->initMaterial();
    highlight->setTexture(texture("girl/regions"));
    highlight->PlayEffect({0, 1, 0, 0});

    stage.setRenderLevel(girls[4].holder, 1);
    // This level is global, so it is set after the call for girls[4] and before playDissolved,
    // which then starts at level 3.
    DorvoCore::renderLevel = 3;
    girls[5].look->playDissolved();
    frames(4);
    EXPECT_TRUE(testing::screenLooksLike("girl_effects"));

    // The remaining 0.1 has to run out within the one frame that follows. The mask must then be
    // off the material and the timer at exactly 0, not below it.
    highlight->PlayTime = 0.1f;
    frames(1);
    EXPECT_FALSE(face(girls[3])->texture("_MaskDiyTex"));
    EXPECT_EQ(highlight->PlayTime, 0);
}

TEST_F(CharactersTest, CombiningAndAVisitToTheLowLevelLeaveThePictureAsItWas) {
    Screen::setSize(240, 320);
    testing::stageCamera({0, 0.85f, 0}, 2);
    Girl girl(Vector3(0), 2);
    girl.body->get<Animator>()->play("walk");
    frames(3);
    // From here on no frame passes, so the walk is held in mid-step and every later picture can be
    // compared with this one pixel by pixel.
    const Picture withShadow = drawn();
    stage.setRenderLevel(girl.holder, 1);
    EXPECT_EQ(face(girl)->shader()->name(), "dorvo/DorvoRoleShader_l");
    EXPECT_FALSE(shadowOf(girl).m_shadowPlane->isActive());
    EXPECT_GT(differing(drawn(), withShadow), 2000u);
    // Going back to level 3 must restore shader and shadow plane completely; not one pixel may
    // differ.
    stage.setRenderLevel(girl.holder, 3);
    EXPECT_EQ(differing(drawn(), withShadow), 0u);

    for (Mode mode : {Mode::MultipleRenderers, Mode::SingleRendererEngineImpl, Mode::SingleRenderer}) {
        girl.dress(mode);
        EXPECT_LT(differing(drawn(), withShadow), 10u) << int(mode);  // where two parts are equally near
    }
    girl.model->get<ModelInfoEditor>()->setEnableRoleShadow(false);
    // The shadow accounts for more than 500 pixels, so a combining mode that lost it could not
    // have stayed under the limit of 10 above.
    EXPECT_GT(differing(drawn(), withShadow), 500u);
}

TEST_F(CharactersTest, TheShortWaysToAShadowGiveThePictureOfTheLongOnes) {
    Screen::setSize(200, 200);
    Ref<Camera> camera = testing::stageCamera({0, 0.3f, 0}, 3);
    camera->orthographic = false, camera->fieldOfView = 6;
    Girl girl(Vector3(0), 2);
    girl.model->get<ModelInfoEditor>()->setShadowLightDir(50, 130, 0);
    // Taken with the shadow's own settings, as the reference for the full painting that follows.
    const Picture quick = drawn();
    DorvoRoleShadow& shadow = shadowOf(girl);
    shadow.m_materialShadowPanel->set("_ShadowSize", 0);  // then all of the plane is painted
    EXPECT_EQ(differing(drawn(), quick), 0u);

    // This has to be a copy, because the next drawn() fills the same map again.
    const std::vector<float> depths = shadow.m_texShadowMap->target().depth();
    const std::vector<Shader::Pass> withColors{{{}, Shader::Blend::opaque, true, true}};
    // An ordinary opaque pass replaces the shader of the shadow material, so the map is filled the
    // long way and its depths can be set against the saved ones.
    shadow.m_materialShadowRole->setShader(create<Shader>("solid", withColors));
    drawn();
    int covered = 0, apart = 0;
    // The index i steps through the old depths while the loop reads the new ones. A depth below 1
    // counts as covered, and more than 800 of those are required, since two empty maps would agree
    // as well.
    for (std::size_t i = 0; float depth : shadow.m_texShadowMap->target().depth())
        covered += depth < 1, apart += std::abs(depth - depths[i++]) > 1e-4f;
    EXPECT_GT(covered, 800);
    EXPECT_LT(apart, 3);  // on the very edge
}

TEST_F(CharactersTest, TheShadowIsThatOfThisFrameAndAsLargeAsSheIs) {
    Screen::setSize(200, 200);
    testing::stageCamera({0, 0.3f, 0}, 2);
    Girl girl;
    girl.body->get<Animator>()->play("walk");
    girl.model->get<ModelInfoEditor>()->setShadowLightDir(45, 90, 0);
    frames(2);
    girl.holder->transform().setLocalPosition({-0.5f, 0, 0});
    frames(1);
    // This is what the frame itself showed just after she was moved. Drawing again without time
    // passing must give the same picture; a shadow one frame late would show up as a difference.
    const Picture inThatFrame = Screen::picture();
    EXPECT_EQ(differing(drawn(), inThatFrame), 0u);

    // Her head, 1.3 above the floor, falls as far to the right.
    auto isShaded = [](int x) { return drawn().at(x, 73).g < 200; };
    // The view is 2 units over 200 pixels, so x = 0 is column 100. She stands at -0.5 and the
    // light falls at 45 degrees, which puts the head's shadow at -0.5 + 1.3 = 0.8, column 180. At
    // half size it is -0.5 + 0.65 = 0.15, column 115.
    EXPECT_TRUE(isShaded(180));
    girl.holder->transform().setLocalScale(Vector3(0.5f));
    EXPECT_FALSE(isShaded(180));
    EXPECT_TRUE(isShaded(115));
}

TEST_F(CharactersTest, ADissolveGoesOnThroughAChangeOfLevelAndEndsWithNothing) {
    testing::stageCamera({0, 0.85f, 0}, 2);
    // Taken before she exists, so that "nothing left" can later be tested as zero differing
    // pixels.
    const Picture empty = drawn();
    Girl girl;
    girl.model->get<ModelInfoEditor>()->setEnableRoleShadow(false);
    frames(1);
    const Picture whole = drawn();
    girl.look->playDissolved();
    frames(4);
    // The change of level comes between the fourth and fifth frame of the dissolve. Each frame
    // adds 0.125, so 5 * 0.125 = 0.625 shows that the time was carried over and not started again.
    stage.setRenderLevel(girl.holder, 2);
    frames(1);
    for (const Ref<Material>& material : girl.manifest->MeshRenderer()->sharedMaterials())
        EXPECT_EQ(material->number("_DissolvedTime"), 0.625f);
    EXPECT_GT(differing(drawn(), empty), 100u);
    // Twelve frames would make 1.5, but the value stops at 1.25, which it reaches in the tenth.
    frames(7);
    EXPECT_EQ(face(girl)->number("_DissolvedTime"), 1.25f);
    EXPECT_EQ(differing(drawn(), empty), 0u);
    // The dissolve may only touch the materials on the combined renderer; the part's own material,
    // the source for later dressing, stays free of it.
    EXPECT_FALSE(girl.parts[0]->materials[0]->has("_DissolvedTime"));
    girl.look->resetEffect(false);
    // She is back at level 2 and some frames later, so the size of the changed area is compared,
    // not the picture. Multiplying before dividing matters, as 9 / 10 alone is 0 in whole numbers.
    EXPECT_GT(differing(drawn(), empty), differing(whole, empty) * 9 / 10);
}

TEST_F(CharactersTest, GlossMirrorsAsFarAsItsTextureSaysAndTheFlashIsOnlyNoted) {
    testing::stageCamera({0, 0.65f, 0}, 0.2f);  // her blue skirt
    Girl girl;
    auto filled = [](Color32 color) { return create<Texture2D>(Picture(2, 2, color)); };
    const Color32 plain = drawn().at(60, 60);
    Picture ball(1, 2, {0, 255, 0});
    ball.at(0, 1) = {255, 0, 0};  // the skirt faces up a little
    girl.look->effectID = 1, girl.look->reflTex = create<Texture2D>(ball);
    // Without point sampling red and green would blend at the border of the two-pixel picture and
    // blur the measurement.
    girl.look->reflTex->setFilter(Texture::Filter::point);
    auto gain = [&](int gloss) {
        girl.look->specTex = filled({gloss, 0, 0});
        girl.look->resetEffect(false);
        const Color32 glossy = drawn().at(60, 60);
        // The rise in red less the rise in green: a change that lifts both equally cancels out,
        // leaving the mirrored red half.
        return (glossy.r - plain.r) - (glossy.g - plain.g);
    };
    EXPECT_EQ(gain(0), 0);
    EXPECT_NEAR(gain(128), 64, 2);

    const Ref<Material> before = face(girl);
    const Picture unlit = drawn();
    girl.look->playBright();
    // The flash does swap the material, but it sets no _BrightFilter and changes no pixel.
    EXPECT_NE(face(girl), before);
    EXPECT_FALSE(face(girl)->has("_BrightFilter"));
    EXPECT_EQ(differing(drawn(), unlit), 0u);
}

TEST_F(CharactersTest, MakeUpWaitsUntilThereIsSomethingToPutItOn) {
    Girl girl;
    TextureDiyManager& paint = *girl.body->getBelow<TextureDiyManager>().at(0);
    paint.skinName = {"absent", "face_part"};
    // This call comes before the parts are dressed as separate renderers. It must leave the
    // manager able to start again, because the second call, after dress, has to switch the keyword
    // on.
    paint.initMaterial();
    girl.dress(Mode::MultipleRenderers);
    paint.initMaterial();
    EXPECT_TRUE(face(girl)->isKeywordEnabled("TL_BODY_DIY"));
    paint.setDecalTex(2, texture("makeup/star"));  // before its first frame
    EXPECT_FALSE(face(girl)->has("_MaskDecalDiyTex"));
}

TEST_F(CharactersTest, ACopyOfHerKeepsHerStickersWhenSheGetsOthers) {
    Girl girl(Vector3(0), 1);
    // A decal set before the manager's first frame does not reach the material, as the test above
    // checks, so frames must run first.
    frames(2);
    TextureDiyManager& paint = *girl.body->getBelow<TextureDiyManager>().at(0);
    paint.initMaterial();
    paint.setDecalTex(2, texture("makeup/star"));
    TextureDiyManager& copy = *girl.body->copy()->getBelow<TextureDiyManager>().at(0);
    frames(2);
    copy.initMaterial();
    // Returns the pixels by value, so star keeps its content when the texture is painted again.
    auto shown = [](const TextureDiyManager& one) {
        return as<RenderTexture>(one.material->front()->texture("_MaskDecalDiyTex"))->picture().pixels;
    };
    const auto star = shown(paint);
    EXPECT_EQ(shown(copy), star);
    paint.setDecalTex(2, texture("makeup/heart"));
    EXPECT_NE(shown(paint), star);
    // Only holds if original and copy paint into separate textures.
    EXPECT_EQ(shown(copy), star);
    copy.setDecalTex(1, texture("makeup/heart"));
    EXPECT_NE(shown(copy), shown(paint)) << "the star is there still";
}

TEST_F(CharactersTest, HerFaceIsShapedSavedAndPutBackByTheBuiltInFiles) {
    testing::stageCamera({0, 1.3f, 0}, 0.6f);
    // The twin stands 5 units away, outside the view, so shaping her face does not alter the
    // picture; only loading her saved bones into the other head does.
    Girl girl, twin({5, 0, 0});
    auto headOf = [](const Girl& one) { return one.body->transform().find("hips/chest/head")->owner(); };
    const Picture asMade = drawn();
    headOf(twin)->transform().find(std::string(RoleHeadData::bonePath_prefix) + "eyeL")->setLocalScale(Vector3(1.3f));
    RoleHeadData::SaveBoneTransData(folder / "faces/", *headOf(twin), {}, {}, {});
    RoleHeadData::LoadBoneTransData(folder / "faces/", "face_head_buildin", *headOf(girl));
    EXPECT_GT(differing(drawn(), asMade), 200u);
    // The built-in file must undo the enlarged eye exactly, not just nearly.
    RoleHeadData::LoadBoneTransData("assets/Game/Data/json/", "buildin001", *headOf(girl));
    EXPECT_EQ(differing(drawn(), asMade), 0u);
}

TEST_F(CharactersTest, TheShaderGoesByLevelAndFlags) {
    // Each row is a level, one flag and the expected shader. The create-role flag blends at level
    // 3 but not at 2, and levels 0 and 7 give the plain shader even with isAlphaBlend set.
    const struct {
        int level;
        const char *fields, *shader;
    } cases[] = {
        {3, R"("isAlphaBlend": true)", "dorvo/DorvoRoleShaderAlphaBlend"},
        {1, R"("isAlphaBlend": true)", "dorvo/DorvoRoleShaderAlphaBlend_l"},
        {3, R"("isCreateRoleAlphaBlend": true)", "dorvo/DorvoRoleShaderAlphaBlend"},
        {2, R"("isCreateRoleAlphaBlend": true)", "dorvo/DorvoRoleShader_m"},
        {1, R"("isNewShader": true)", "dorvo/DorvoRoleShader"},
        {0, R"("isAlphaBlend": true)", "dorvo/DorvoRoleShader"},
        {7, R"("isAlphaBlend": true)", "dorvo/DorvoRoleShader"},
    };
    for (const auto& one : cases) {
        DorvoCore::renderLevel = one.level;
        // The first material slot is null on purpose: the role must pass over it and still set up
        // the second.
        Ref<SceneObject> role = build(std::string(R"({"name": "role",
            "MeshRenderer": {"sharedMaterials": [null, "dressup/girl/limbs.mat"]},
            "DorvoRoleMaterial": {"effectID": 1, "diffuseTexs": ["dressup/cat.png"], )") +
                                      one.fields + "}}");
        DorvoRoleMaterial& look = *role->get<DorvoRoleMaterial>();
        // Index 5 lies beyond the single entry of diffuseTexs and must leave the cat texture in
        // place.
        for (int index : {1, 5}) look.setUseDiffuseIndex(index);
        look.setCreateRoleState(true);
        const Material& material = *role->get<Renderer>()->sharedMaterials().at(1);
        EXPECT_EQ(material.shader()->name(), one.shader) << one.level << one.fields;
        EXPECT_EQ(material.get("_FunctionVector").vector4(), Vector4(1, 0, 0, 0));
        EXPECT_EQ(material.texture("_MainTex").get(), texture("cat").get());
    }
}

TEST_F(CharactersTest, WhatHerShadowNeededGoesWithHer) {
    testing::stageCamera({0, 0.85f, 0}, 2);
    const Picture empty = drawn();
    Girl girl;
    frames(1);
    // Held on to so that later figures can be checked for using this very map or another.
    const Ref<RenderTexture> depths = shadowOf(girl).m_texShadowMap;
    girl.model->destroy();
    frames(2);
    EXPECT_EQ(girl.holder->transform().childCount(), 0);
    EXPECT_EQ(differing(drawn(), empty), 0u);
    // With the flag on, a new figure gets a map of its own. It stays on until she is drawn and
    // destroyed; the next figure, made with it off, must go back to the shared map and look the
    // same.
    DorvoRoleShadow::flag2 = true;
    Girl withItsOwn;
    EXPECT_NE(shadowOf(withItsOwn).m_texShadowMap, depths);
    const Picture shown = drawn();
    withItsOwn.holder->destroyNow();
    DorvoRoleShadow::flag2 = false;
    EXPECT_EQ(shadowOf(Girl()).m_texShadowMap, depths);
    EXPECT_EQ(differing(drawn(), shown), 0u);
}

TEST_F(CharactersTest, HerShadowFollowsHerToAnotherHolderAndComesWithEveryCopy) {
    testing::stageCamera({0, 0.85f, 0}, 2);
    Girl girl;
    // The pose must not move, since frames pass between the pictures compared here.
    girl.body->get<Animator>()->speed = 0;
    frames(1);
    const Picture shown = drawn();
    // Destroys the holder she came from and waits two frames, so anything of hers still tied to it
    // would be missing from the picture.
    auto isAsBefore = [&](const Ref<SceneObject>& left) {
        left->destroy();
        frames(2);
        return differing(drawn(), shown) == 0;
    };
    Ref<SceneObject> second = SceneObject::make("second"), third = SceneObject::make("third");
    girl.model->transform().setParent(&second->transform());
    EXPECT_TRUE(isAsBefore(girl.holder)) << "moved";

    Ref<ModelInfoEditor> copy(girl.model->copy(&third->transform())->get<ModelInfoEditor>());
    copy->resetRoleShadow();
    EXPECT_TRUE(isAsBefore(second)) << "copied";

    Ref<SceneObject> fourth = third->copy();
    // Moved out of view first, to show that the copy has not taken the shadow away from the
    // original; later it is put exactly in the original's place.
    fourth->transform().setPosition({9, 0, 0});
    frames(1);
    EXPECT_EQ(differing(drawn(), shown), 0u) << "and the copy of her holder leaves her own alone";
    fourth->transform().setPosition({0, 0, 0});
    EXPECT_TRUE(isAsBefore(third)) << "copied with her holder";
    // The copied holder brings its shadow objects along, so a second set made beside them would
    // raise this count.
    EXPECT_EQ(fourth->transform().childCount(), 3);
}

TEST_F(CharactersTest, ScenesComeAndGoWithCharactersInMidStepAndNothingStays) {
    auto visit = [&](int round) {
        testing::stageCamera({0, 0.85f, 0}, 2);
        Girl girl(Vector3(0), 1);
        girl.holder->add(ClassRegistry::require("SceneAssets"));
        girl.body->get<Animator>()->crossFade("walk", 1);
        // Even rounds start the dissolve before any frame has run, odd rounds after one frame of
        // the cross-fade.
        frames(round % 2);
        girl.look->playDissolved();
        frames(1);
        // The scene is cleared while girl is still in scope, so her references outlive the
        // objects' scene and go only when the lambda returns.
        World::clearScene();
    };
    auto living = [&] {
        frames(40);  // until the pool lets go
        std::string counts;
        for (const LivingCount& one : livingObjects()) counts += one.className + " " + std::to_string(one.count) + "\n";
        return counts;
    };
    // One visit of each kind comes before the first count, so that what is loaded once and kept is
    // not taken for a leak.
    visit(0), visit(1);
    const std::string before = living();
    for (int round = 0; round < 24; ++round) visit(round);
    // Comparing the text of all counts names the class whose number has changed.
    EXPECT_EQ(living(), before);
}

}  // namespace
}  // namespace dorvo
