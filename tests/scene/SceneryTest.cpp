/*
 * Checks what render levels, lightmaps, shadows and particle limits do to a small scene, often by
 * reading pixels of a picture drawn from straight above. The fixture builds a root that carries
 * SceneAssets and TemplateLightmapData, and the floors hung below it are what the level switches
 * and lightmap loads act on. Statics such as Lightmaps::textures and DorvoCore::renderLevel are
 * written along the way, so the order of steps inside a test counts. One test runs a game of its
 * own and borrows only the camera builder.
 */
#include "app/GameMain.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/renderers/Lightmaps.h"
#include "engine/drawing/renderers/MeshRenderer.h"
#include "engine/drawing/renderers/ParticleSystem.h"
#include "engine/platform/Platform.h"
#include "scene/scenery/DorvoShadowComp.h"
#include "scene/scenery/SceneAssets.h"
#include "scene/scenery/TemplateLightmapData.h"
#include "support/Game.h"
#include "support/Script.h"
#include "support/WorldFixture.h"

namespace dorvo {
namespace {

const Color32 white, red(255, 0, 0), blue(0, 0, 255);

/// A camera looks straight down at the scene, and sees from -5 to 5.
struct SceneryTest : testing::WorldFixture {
    static Ref<Camera> lookingDown(const std::string& name) {
        Ref<Camera> camera = SceneObject::make(name)->add<Camera>();
        camera->orthographic = true;
        camera->transform().setLocalPosition({0, 10, 0});
        camera->transform().setLocalEulerAngles({90, 0, 0});
        return camera;
    }
    // Each floor gets a material of its own, so a texture or shader set on one does not show on
    // another. It hangs below root because stage.setRenderLevel is given that root.
    Ref<MeshRenderer> floor(const std::string& shader) {
        Ref<MeshRenderer> renderer = SceneObject::make("floor")->add<MeshRenderer>();
        renderer->transform().setParent(&root->transform());
        renderer->setMesh(Mesh::plane());
        renderer->setSharedMaterial(create<Material>(Shader::find("dorvo/" + shader)));
        return renderer;
    }
    static Ref<Texture2D> filled(Color32 color) { return create<Texture2D>(Picture(2, 2, color)); }
    static Color32 middle() { return drawn().at(60, 60); }
    bool shows(const std::string& path) { return root->transform().find(path)->sceneObject().isActive(); }

    Ref<Camera> camera = lookingDown("camera");
    Ref<SceneObject> root = build(R"({"name": "town", "SceneAssets": {}, "TemplateLightmapData": {}, "children": [
        {"name": "sc"}, {"name": "ef", "children": [{"name": "g"}, {"name": "z"}]}]})");
    Ref<SceneAssets> scene = root->get<SceneAssets>();
    Ref<TemplateLightmapData> light = root->get<TemplateLightmapData>();
};

TEST_F(SceneryTest, LevelsSwitchEachFamilyAndTheGroupsOfEffects) {
    std::vector<std::pair<std::string, Ref<MeshRenderer>>> floors;
    for (const char* family :
         {"DorvoSceneNormalShaderFirst", "DorvoSceneNormalShader", "DorvoSceneNormalShaderAlphaBlend",
          "DorvoSceneShaderFirst", "DorvoSceneShader", "DorvoSceneShaderAlphaBlend", "DorvoRoleShader"})
        floors.emplace_back(family, floor(family));
    floors.emplace_back("DorvoSceneShader", floor("DorvoSceneShader_l"));  // as an earlier visit has left it
    const struct {
        int level;
        const char* ending;
        bool g, z;
    } steps[] = {{1, "_l", false, false}, {0, "_l", false, false}, {2, "_m", false, true}, {3, "", true, true}};
    for (const auto& step : steps) {
        // Each step starts from the endings the last one left, so an ending has to be replaced,
        // not appended. Level 0 gives the same as 1; group z comes with level 2 and g with 3.
        stage.setRenderLevel(root, step.level);
        for (const auto& [family, renderer] : floors)
            EXPECT_EQ(renderer->sharedMaterial()->shader()->name(), "dorvo/" + family + step.ending);
        EXPECT_EQ(std::pair(shows("ef/g"), shows("ef/z")), std::pair(step.g, step.z)) << step.level;
    }
}

TEST_F(SceneryTest, LightmapsAreRestoredByPositionAndFadedBetween) {
    Ref<MeshRenderer> old = floor("DorvoSceneShader");
    old->lightmapIndex = 0;
    // Scale 0.25 and offset 0.75 along the width read from 0.75 to 1, which lies in the red half
    // of the picture.
    old->lightmapScaleOffset = {0.25f, 1, 0.75f, 0};
    Picture halves(2, 1, blue);
    halves.at(1, 0) = red;
    Lightmaps::textures = {create<Texture2D>(halves)};
    light->SaveLightmap();
    light->lightmapTexs2 = std::vector{filled(blue)};
    Lightmaps::textures.clear();
    // The saved renderer is gone before loading, so the new floor can be matched only by where it
    // stands.
    old->sceneObject().destroyNow();

    Ref<Material> material = floor("DorvoSceneNormalShader")->sharedMaterial();
    Ref<MeshRenderer> aside = floor("DorvoSceneNormalShader");
    // It stands at the same place and would match too, but loading and fading both have to leave a
    // disabled renderer alone.
    aside->setEnabled(false);
    Ref<Texture2D> bumps = filled({128, 128, 255});
    // The fade uses this same texture slot, so the bumps must be put back when it ends.
    material->set("_FuncTex", bumps);
    material->set("_FunctionID", 1.0f);
    light->LoadLightmap(1);
    EXPECT_EQ(middle(), red);
    EXPECT_EQ(aside->lightmapIndex, -1);

    scene->setFuncTexLightMap(2);
    scene->setFuncLerpValue(0, 1, 1);
    frames(4);
    // Switching the level in mid-fade changes the shader but must not lose the mix: equal parts of
    // red and blue make (128, 0, 128).
    stage.setRenderLevel(root, 2);
    EXPECT_EQ(middle(), Color32(128, 0, 128));
    EXPECT_FALSE(aside->sharedMaterial()->texture("_FuncTex"));
    frames(5);
    EXPECT_EQ(material->texture("_FuncTex").get(), bumps.get());
    EXPECT_EQ(middle(), red);
    light->LoadLightmap(2);
    EXPECT_EQ(middle(), blue);
    // Only sets 1 and 2 were given maps, so the day becomes 5 while the blue map stays.
    light->renderLightMap(5);
    EXPECT_EQ(TemplateLightmapData::currShowDay, 5);
    EXPECT_EQ(middle(), blue);

    light->dispose();
    EXPECT_GT(middle().g, 200);  // lit by its normals again
    // Destroying the scene puts the statics back to 0, so the next one does not start on day 5.
    root->destroyNow();
    EXPECT_EQ(Vector2(TemplateLightmapData::currShowDay, TemplateLightmapData::currShowLight), Vector2(0));
}

TEST_F(SceneryTest, BumpsThatFaceTheLightAreBrighter) {
    Ref<MeshRenderer> renderer = floor("DorvoSceneNormalShader");
    renderer->mesh()->reshape([](VertexList& list) { list.tangents.assign(4, {1, 0, 0, -1}); });
    auto brightness = [&](Color32 normal) {
        return renderer->sharedMaterial()->set("_FuncTex", filled(normal)), middle().g;
    };
    renderer->sharedMaterial()->set("_Color", Color{0.5f, 0.5f, 0.5f, 1});
    const int flat = brightness({128, 128, 255});  // the light is at the left, and near
    // A channel c stands for c / 127.5 - 1: red 50 is a tilt of about -0.61 towards the light,
    // green 205 one of 0.61 along the other axis, and blue 230 is 0.80, which keeps the length
    // near one.
    EXPECT_GT(brightness({50, 128, 230}), flat + 5);
    EXPECT_LT(brightness({128, 205, 230}), flat - 5);
}

TEST_F(SceneryTest, ReceiversShowWhatTheLightCameraSeesWhileItIsOn) {
    Ref<Camera> sun = lookingDown("lightCamera");
    sun->setTarget(create<RenderTexture>(64, 64, 24, RenderTexture::Format::depth));
    // Mask 2 is layer 1 and mask 1 is layer 0. The cloud is on layer 1, hidden from the view
    // camera, so a dark patch can only be its shadow.
    sun->cullingMask = 2, camera->cullingMask = 1;
    Ref<MeshRenderer> cloud = floor("DorvoSceneShader");
    cloud->sceneObject().setLayer(1);
    cloud->transform().setLocalPosition({2, 3, 0});
    cloud->transform().setLocalScale(Vector3(0.2f));
    for (const char* shader : {"DorvoSceneShader", "DorvoReceiveShadow_m"}) {
        camera->background = white;
        Ref<MeshRenderer> ground = floor(shader);
        ground->sceneObject().add<DorvoShadowComp>();
        for (int level : {3, 1, 2}) {
            stage.setRenderLevel(root, level);
            // The picture has 12 pixels to a unit, so the cloud at x = 2 falls on 60 + 2 * 12 =
            // 84. Level 1 comes between the others, so the shadow has to go and then return.
            EXPECT_EQ(drawn().at(84, 60).g < middle().g - 30, level != 1) << shader << level;
            EXPECT_EQ(ground->isRunning(), level != 1 || shader == std::string("DorvoSceneShader"));
        }
        ground->sceneObject().destroyNow();
    }
}

TEST(ShadowReceiverTest, InAnEditorItFollowsAMovingLightWhenAsked) {
    testing::Game game;
    game.frames(1);
    Ref<Camera> sun = SceneryTest::lookingDown("sun");
    sun->setEnabled(false);
    Ref<SceneObject> ground = SceneObject::make("ground");
    Ref<Material> material = create<Material>(Shader::find("dorvo/DorvoReceiveShadow"));
    ground->add<MeshRenderer>()->setSharedMaterial(material);
    ground->add<DorvoShadowComp>()->lightCamera = sun->owner();
    game.frames(1);
    auto follows = [&](Platform::Kind platform, bool asked) {
        testing::playOn(platform);
        GameMain::Instance()->stage.bRealTimeShadowCamera = asked;
        // The light moves on each call, so the matrices agree only if this frame has written the
        // new one.
        sun->transform().setLocalPosition(sun->transform().localPosition() + Vector3(1, 0, 0));
        game.frames(1);
        return material->matrix("_MatrixShadow") == sun->worldToClip();
    };
    EXPECT_FALSE(follows(Platform::Kind::windowsEditor, false));
    EXPECT_TRUE(follows(Platform::Kind::windowsEditor, true));
    EXPECT_FALSE(follows(Platform::Kind::android, true));
}

TEST_F(SceneryTest, ScriptsReadSkyAndFogsOfACopy) {
    // Fields left out here, such as fog2 and fogEndDistance2, read as false and 0 in the copy.
    build(R"({"name": "sky", "SkyAssets": {"sky": "dressup/girl/limbs.mat", "fog": true, "fogMode": 2,
        "fogDensity": 0.5, "fogColor2": [0, 0.25, 0, 1], "fogStartDistance2": 3, "fogEndDistance": 40}})")
        ->copy();
    EXPECT_EQ(testing::Script()(R"lua(local it = Engine.SceneObject.Find("sky(Clone)"):GetComponent("SkyAssets")
        return table.concat({it.sky.name, tostring(it.fog), tostring(it.fog2), it.fogMode, it.fogDensity,
            it.fogColor2.g, it.fogStartDistance2, it.fogEndDistance, it.fogEndDistance2}, " "))lua"),
              "limbs true false 2 0.5 0.25 3 40 0");
}

TEST_F(SceneryTest, ParticlesAreCulledAndThinnedAndMayBeDestroyed) {
    std::vector<Ref<SceneObject>> sparks;
    for (int i = 0; i < 3; ++i) {
        sparks.push_back(build(R"({"name": "sparks",
            "ParticleSystem": {"maxParticles": 200, "emissionRate": 50, "bursts": [[0, 11], [1, 9]]}})"));
        sparks[i]->transform().setParent(&root->transform());
    }
    scene->cullCamera = camera;
    scene->setParticleSystemCulling(true);
    frames(1);
    // Destroyed while culling is on, so the next frame must pass over a system that is gone.
    sparks[0]->destroyNow();
    // The view ends at 5, with some margin: 6.5 is kept and 7.5 is switched off.
    sparks[1]->transform().setLocalPosition({7.5f, 0, 0});
    sparks[2]->transform().setLocalPosition({6.5f, 0, 0});
    frames(1);
    EXPECT_FALSE(sparks[1]->isActive());
    EXPECT_TRUE(sparks[2]->isActive());

    DorvoCore::renderLevel = 2;
    scene->meauseParticleSystem();
    const ParticleSystem& system = *sparks[2]->get<ParticleSystem>();
    // The burst of 11 falls to 5, while the one of 9 is small enough to stay.
    EXPECT_EQ(Vector4(system.maxParticles, system.emissionRate, system.bursts[0].count, system.bursts[1].count),
              Vector4(15, 30, 5, 9));
    scene->setParticleSystemCulling(false);
    sparks[1]->transform().setLocalPosition(Vector3(0));
    frames(1);
    // Back in view but still off: ending the culling does not switch on what it had hidden.
    EXPECT_FALSE(sparks[1]->isActive());
}

}  // namespace
}  // namespace dorvo
