// The town: paths, colliders, a character with her shadow and a follow camera, all from a script.
#include "app/GameMain.h"
#include "config/DorvoCore.h"
#include "core/DorvoBehaviourCache.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/paths/GraphFile.h"
#include "engine/scene/World.h"
#include "scene/DorvoCamera.h"
#include "scene/controls/SmoothFollow.h"
#include "support/Frames.h"
#include "support/Pictures.h"
#include "support/Program.h"
#include "support/Things.h"

extern "C" __attribute__((weak)) std::size_t __sanitizer_get_current_allocated_bytes();

namespace dorvo {
namespace {

struct SampleTownTest : testing::UiTest {
    SampleTownTest() { Screen::setSize(160, 284); }
    void SetUp() override {
        using Copy = std::filesystem::copy_options;
        const std::string scripts = game.folder / "scripts";
        std::filesystem::copy(testing::contentFolder() + "/samples/town", scripts,
                              Copy::recursive | Copy::overwrite_existing);
        give("main", World::find<GameMain>());
        ASSERT_EQ(lua(Files::readText(scripts + "/GameMain.lua")), "");
        ASSERT_EQ(lua("GameMain.Start(main) town = GameMain.town DorvoLuaIO.enabledDebug(false)"), "");
        ASSERT_TRUE(testing::framesUntil([] { return SceneObject::find("town(Clone)") != nullptr; }, 60));
        frames(3);
    }
    static Transform& role() { return SceneObject::find("town(Clone)/role")->transform(); }
    static std::string state() {
        return role().find("holder/girl/body")->sceneObject().get<Animator>()->currentState();
    }
};

TEST_F(SampleTownTest, SheWalksRoundTheHedgeToWhereOneTaps) {
    Vector3 behindHedge(1, 0, 4.5f);
    tap(Vector2(DorvoCore::battleMiddleCam->worldToScreen(behindHedge)));
    DorvoCore::battleMiddleCam->setEnabled(false);  // only the end is drawn
    lua("town.control:setMaxSpeed(5)");
    EXPECT_EQ(state(), "walk");
    float farthest = 0;
    for (int i = 0; i < 60; ++i) frames(1), farthest = std::max(farthest, role().position().x);
    EXPECT_GT(farthest, 2.3f);
    EXPECT_TRUE(testing::isAt(role().position(), behindHedge, 0.05f));
    EXPECT_EQ(state(), "idle");
    DorvoCore::battleMiddleCam->setEnabled(true);
    EXPECT_TRUE(testing::screenLooksLike("town"));
}

TEST_F(SampleTownTest, AScriptThatAsksForAStateSheHasNotIsToldThoseSheHas) {
    std::string said;
    int listener = log::listen([&](const log::Line& line) { said += line.message; });
    EXPECT_EQ(lua("return tostring(town.animator:CrossFade('walk', 0) and town.animator:Play('idle'))"), "true");
    EXPECT_EQ(said, "");
    EXPECT_EQ(lua("return tostring(town.animator:CrossFade('wave', 0))"), "false");
    log::stopListening(listener);
    EXPECT_TRUE(said.starts_with("body can't play 'wave'") && said.find("show") != said.npos) << said;
}

TEST(SampleScriptsTest, CopiesOfTheGamesOwnStayTheSame) {
    const std::filesystem::path content = testing::contentFolder();
    int copies = 0;
    for (auto& sample : std::filesystem::recursive_directory_iterator(content / "samples")) {
        const std::string name = sample.path().filename(), original = content / "game" / name;
        if (name == "GameMain.lua" || !Files::isFile(original)) continue;
        ++copies;
        EXPECT_EQ(Files::readText(sample.path()), Files::readText(original)) << sample.path();
    }
    EXPECT_GT(copies, 0);
}

TEST(TownGroundTest, ItIsWhatTheToolMakesOfTheTown) {
    testing::TemporaryFolder scratch;
    std::string folder = testing::contentFolder() + "/resources/samples/town/", made = scratch / "made";
    ASSERT_EQ(testing::runTool("make_graph", {folder + "town.template", made, "0.35"}).status, 0);
    EXPECT_EQ(GraphFile::read(view(Files::read(made))).corners,
              GraphFile::read(view(Files::read(folder + "ground.bytes"))).corners);
}

TEST_F(SampleTownTest, TownsThatAreLeftInMidStepLeaveNothingBehind) {
    Screen::setSize(8, 14);
    auto visit = [&] {
        Ref<SmoothFollow> follow = testing::placed<Camera>("eye")->sceneObject().add<SmoothFollow>();
        follow->sceneObject().add<DorvoCamera>();
        follow->transform().setParent(role().parent());
        follow->setTarget(Ref<Transform>(&role()));
        lua("town.walkTo(Vector3(0, 0, 9))");
        frames(1);
        EXPECT_NE(role().position().x, 0);
        EXPECT_EQ(lua("town.leave(main) town.enter(main)"), "");
        frames(3);
    };
    auto held = [&] {
        for (int i = 0; i < 3; ++i) DorvoBehaviourCache::Update(), lua("collectgarbage()"), frames(1);
        std::size_t objects = 0;
        for (const LivingCount& one : livingObjects()) objects += one.count;
        return std::pair(objects,
                         __sanitizer_get_current_allocated_bytes ? __sanitizer_get_current_allocated_bytes() : 0);
    };
    for (int i = 0; i < 2; ++i) visit();
    auto [objects, bytes] = held();
    for (int i = 0; i < 4; ++i) visit();
    auto [objectsAfter, bytesAfter] = held();
    EXPECT_EQ(objectsAfter, objects);
    EXPECT_LT(bytesAfter, bytes + 100'000);  // one girl, or one crowd, is far more
}

}  // namespace
}  // namespace dorvo
