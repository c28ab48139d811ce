/*
 * Plays the sample game from the dressing room into the photo studio and checks painting,
 * cropping, uploading and the way back. Each test starts after the fixture has waited for the
 * doll's clothes and pushed "photo"; it then acts through `push`, which taps an object by name,
 * and through taps and strokes. Results are compared as whole pictures, as the raw pixels of
 * `painting`, or as texts and flags read from Lua.
 */
#include "../../tools/serving/HttpServer.h"
#include "config/DorvoCore.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "media/paint/PainterManager.h"
#include "media/uploadingPhoto.h"
#include "support/Frames.h"
#include "support/GalleryTest.h"
#include "support/Pictures.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

/// The sample game, from the dressing room into the photo studio.
struct PhotoStudioTest : testing::UiTest {
    PhotoStudioTest() {
        startSampleGame();
        // Her clothes come when they come: she waits for the photo without breathing or blinking.
        EXPECT_EQ(lua(R"(doll = require "doll"
                         doll.mood = 0
                         local animator = doll.body:GetComponent("Animator")
                         animator.speed = 0
                         animator:PlayDefault())"),
                  "");
        // Lua's answers come as text, so the count is compared with "0"; it differs once her
        // clothes are there.
        EXPECT_TRUE(testing::framesUntil(
            [this] { return lua("return doll.body:GetComponent('SkinnedMeshManifest').VertexCount") != "0"; }, 60));
        push("photo");
        frames(3);
    }
    void push(const std::string& name) {
        tap(testing::GalleryTest::middleOf(SceneObject::find(name)));
        frames(1);
    }
    // Leaves the pointer up again at the last point. `way` must hold at least one point, as its
    // front and back are used.
    void stroke(const std::vector<Vector2>& way) {
        press(way.front());
        for (Vector2 point : way) moveTo(point);
        release(way.back());
    }
    static std::vector<Color32> painting() { return Tolvane::PainterManager::GetFinalPaintRT()->picture().pixels; }
};

TEST_F(PhotoStudioTest, APhotoIsPaintedOnUndoneRedoneAndCropped) {
    std::vector<Color32> photo = painting();
    stroke({{90, 420}, {70, 560}, {120, 680}, {70, 800}, {130, 900}});
    push("Stamps");
    stroke({{540, 420}, {560, 500}, {520, 580}, {560, 660}, {500, 740}});
    push("Text");
    stroke({{320, 600}, {320, 290}});
    push("Eraser");
    stroke({{40, 680}, {160, 680}});
    EXPECT_TRUE(testing::screenLooksLike("studio_painted"));

    std::vector<Color32> painted = painting();
    // Four strokes were made, one with each tool, so four steps back must give the untouched photo
    // and four forward the same pixels again.
    for (int i = 0; i < 4; ++i) push("Undo");
    EXPECT_TRUE(painting() == photo);
    for (int i = 0; i < 4; ++i) push("Redo");
    EXPECT_TRUE(painting() == painted);

    push("Avatar");
    // The last point repeats so that the pointer rests before it is let go.
    stroke({{320, 800}, {320, 770}, {320, 570}, {320, 570}, {320, 570}, {320, 570}});
    settle();
    EXPECT_TRUE(testing::screenLooksLike("studio_cropping"));
    push("confirm");
    ASSERT_EQ(uploadingPhoto::getCount(), 1);
    EXPECT_TRUE(SceneObject::find("avatar"));

    EXPECT_EQ(lua("return Application.targetFrameRate"), "60");
    push("Back");
    EXPECT_EQ(lua("return Application.targetFrameRate"), "30");
    EXPECT_TRUE(SceneObject::find("wardrobe"));
    EXPECT_FALSE(SceneObject::find("_PainterManager"));
}

TEST_F(PhotoStudioTest, ReturnOpensNoSecondCropScreen) {
    push("Avatar");
    settle();
    Input::keyDown(Key::enter), frames(1);
    Input::keyUp(Key::enter), settle();
    // Closes one crop screen; a second one, opened by the key, would still be found.
    push("cancel");
    EXPECT_FALSE(SceneObject::find("tailor(Clone)"));
}

TEST_F(PhotoStudioTest, ThePhotoStaysUnderTheFingerWhenTheWindowGetsAnotherSize) {
    tap({200, 700});
    const std::vector<Color32> painted = painting();
    push("Undo");
    Screen::setSize(320, 600);
    frames(2);
    // The same spot of the photo, if the first window is 640 by 1136: (200, 700) lies at (-120,
    // 132) from its middle, half of that is (-60, 66), and the new middle is (160, 300).
    tap({100, 366});
    EXPECT_TRUE(painting() == painted);
    push("Avatar"), settle(), push("confirm");
    EXPECT_EQ(uploadingPhoto::getCount(), 1);
}

TEST_F(PhotoStudioTest, TheNewestAvatarIsUploadedAndThePlayerIsToldHowItWent) {
    for (Vector2 dot : {Vector2(200, 500), Vector2(400, 600)}) tap(dot), push("Avatar"), settle(), push("confirm");
    const Bytes avatar = Files::read(Folders::persistentData() + "/icon_head.jpg");
    auto uploaded = [&] {
        auto hint = [&] { return lua("return require('studio.studio').get('bar/hint', 'Text').text"); };
        push("Upload");
        // A wait that runs out isn't checked here: the text is then still "Uploading…" and fails
        // the expectations below.
        testing::framesUntil([&] { return hint() != "Uploading…"; }, 30);
        return hint();
    };
    EXPECT_TRUE(uploaded().starts_with("There is no server"));

    testing::HttpServer server;
    // One answer for each push: an error status, a file name, and a page that is no name and so
    // must not count as success.
    server.answerInTurn("/upload", {{.status = 500}, {"7.jpg"}, {"<html>Please log in"}});
    DorvoCore::httpVersion->open_https = "0";
    DorvoCore::httpVersion->cdns = std::vector{"1$127.0.0.1:" + std::to_string(server.port())};
    EXPECT_TRUE(uploaded().starts_with("Not uploaded: "));
    EXPECT_EQ(uploaded(), "Uploaded as 7.jpg");
    EXPECT_TRUE(uploaded().starts_with("Not uploaded: "));
    std::string names;
    // The second request, the one that succeeded; its first field carries the picture.
    for (const auto& part : server.questions().at(1).fields()) names += part.name + " ";
    EXPECT_EQ(names, "f gid oprid roleid relativePath fileName sign local ");
    EXPECT_TRUE(server.questions().at(1).fields().at(0).value == view(avatar));
}

TEST_F(PhotoStudioTest, AStrokeEndsWhenTheAppLeavesTheFront) {
    // The plus turns each lambda into a plain function pointer, so that both fit in one list.
    for (void (*leave)() : {+[] { World::setPaused(true), World::setPaused(false); },
                            +[] { World::setFocused(false), World::setFocused(true); }}) {
        drag({100, 400}, {100, 600});
        leave();
        frames(1);
        std::vector<Color32> painted = painting();
        moveTo({500, 900});
        release({500, 900});
        EXPECT_TRUE(painting() == painted);
    }
    // One step for each stroke; the moves after leaving added none.
    EXPECT_EQ(Tolvane::PainterManager::CanUndoNum(), 2);
}

TEST_F(PhotoStudioTest, ThePhotoWaitsUntilSheIsBack) {
    push("Back");
    push("surprise");
    push("photo");
    frames(3);
    // Still gone after three frames, so the studio must not have opened yet.
    ASSERT_EQ(lua("return doll.isGone"), "True");
    EXPECT_FALSE(SceneObject::find("_PainterManager"));
    EXPECT_TRUE(testing::framesUntil([] { return bool(SceneObject::find("_PainterManager")); }, 60));
    EXPECT_EQ(lua("return doll.isGone"), "False");
}

TEST_F(PhotoStudioTest, APhotoIsSetInMotion) {
    push("Magic");
    stroke({{200, 560}, {260, 520}, {340, 510}, {440, 550}});
    stroke({{80, 700}, {90, 820}, {150, 960}});
    push("Pin");
    for (Vector2 pin : {Vector2(230, 740), Vector2(410, 740), Vector2(230, 920), Vector2(410, 920)}) tap(pin);
    frames(4);
    EXPECT_TRUE(testing::screenLooksLike("studio_magic"));
    push("Back");
    EXPECT_FALSE(SceneObject::find("_MagicPhotoManager"));
}

}  // namespace
}  // namespace dorvo
