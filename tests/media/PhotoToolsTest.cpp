/*
 * Checks the photo helpers around the game: cropping a picked picture to an icon, capturing the
 * screen or a block of it, keeping backgrounds and PNG files, and switching a camera's filters.
 * Captures are asked for through Lua, as a script would, and are there some frames later. The
 * events that come back are collected in a Lua list until heard() hands them over. Expected pixels
 * come from a colour ramp, where the colour tells the place it was taken from, or from coloured
 * boxes laid out in UI units of 640 by 1136.
 */
#include <cmath>
#include <utility>

#include "app/GameMain.h"
#include "config/DorvoCore.h"
#include "core/TimeManager.h"
#include "effects/filters/PostProcessingEffect.h"
#include "engine/assets/Resources.h"
#include "engine/data/Base64.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/files/Preferences.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "media/capture/ScreenShotTools.h"
#include "media/paint/PhotographManager.h"
#include "media/paint/tailor.h"
#include "media/uploadingPhoto.h"
#include "scene/DorvoCamera.h"
#include "sdk/SDK.h"
#include "support/Errors.h"
#include "support/UiTest.h"
#include "ui/widgets/override_ScrollRect.h"

namespace dorvo {
namespace {

constexpr Color32 red{255, 0, 0}, white{255, 255, 255};

/// Red tells how far right a pixel is, green how far up.
Picture ramp(int width, int height) {
    Picture picture(width, height);
    // Multiplying before dividing spreads the integers over the whole range and keeps them below
    // 256: at a width of 320, column 319 gives 255.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) picture.at(x, y) = {x * 256 / width, y * 256 / height, 0};
    return picture;
}

struct PhotoToolsTest : testing::UiTest {
    PhotoToolsTest() {
        give("main", GameMain::Instance());
        // The member below has its initializer run before this body, so the object exists by now.
        give("editor", editor);
        lua(R"(heard = {}
               for _, name in ipairs { "getScreenShotBackEvent", "OnUploadIconEvent", "OnTrailorEndEvent" } do
                   local function hear(event) table.insert(heard, name .. " " .. tostring(event.data)) end
                   main:addEventListener(name, hear, "test")
               end)");
    }
    // Empties the list as it reads it, so a test sees only what came since its last call.
    std::string heard() { return lua("local all = table.concat(heard, ', ') heard = {} return all"); }
    Ref<tailor> cropScreen() {
        return Ref<tailor>(
            Resources::load<SceneObject>("gui/photo/tailor")->copy(canvas->rectTransform())->get<tailor>());
    }
    // The capture is not done when the Lua call returns; it needs the frames that follow. The
    // result is null if none has been taken by then, as during a pause.
    Ref<Texture2D> shot(const std::string& operation) {
        lua("main:" + operation + "()");
        frames(2);
        return ScreenShotTools::Instance().getSpecialScreenTex();
    }

    Ref<PhotographManager> editor = SceneObject::make()->add<PhotographManager>();
    static constexpr Vector2 confirm{460, 98};
};

TEST_F(PhotoToolsTest, TheIconIsWhatTheFrameShowsAsFarAsThereIsAPicture) {
    struct Case {
        int width, height, type, side;
        float zoom;
        Vector2 moved;
        Vector4 corners;  // red and green at the bottom left, and at the top right
    };
    // The frame is 600 units wide and high in the middle of the screen. In the first case the
    // picture is 640 by 1280 units, so the frame starts at 20 and 340, which are 20 * 256 / 640 =
    // 8 in red and 340 * 256 / 1280 = 68 in green. Moving by 9000 leaves the picture's lowest 600
    // units, up to 600 * 256 / 1280 = 120. At half the zoom the picture is only 320 wide, so its
    // full width is taken, from 0 to 255.
    for (const Case& one : {Case{320, 640, 1, 128, 1, {0, 0}, {8, 68, 248, 188}},
                            Case{320, 640, 3, 256, 2, {340, -340}, {0, 132, 120, 192}},
                            Case{320, 640, 1, 128, 1, {0, 9000}, {8, 0, 248, 120}},
                            Case{320, 640, 1, 128, 0.5f, {0, 0}, {0, 8, 255, 248}},
                            Case{320, 200, 2, 512, 1, {0, 0}, {0, 0, 255, 255}}}) {
        SCOPED_TRACE(::testing::Message() << "zoom " << one.zoom << ", moved by " << one.moved.y);
        Files::write(game.folder / "picked.png", ramp(one.width, one.height).toPng());
        GameMain::Instance()->scaleTextureType = one.type;
        Ref<tailor> cropper = cropScreen();
        cropper->Init(game.folder / "picked.png");
        auto* view = cropper->sceneObject().get<override_ScrollRect>();
        EXPECT_EQ(view->MaxScale, 6);
        // Without this the scroll view could pull the picture back from the scale and place that
        // are set by hand here.
        view->setEnabled(false);
        cropper->res->transform().setLocalScale(Vector3(2 * one.zoom));
        cropper->res->rectTransform().setAnchoredPosition(one.moved);
        // The second click must not send the icon again: the check below expects a single event.
        click(confirm), click(confirm);

        std::string path = Folders::persistentData() + "/icon_head.jpg";
        ASSERT_EQ(heard(), "OnUploadIconEvent " + path);
        EXPECT_TRUE(Files::read(path) == uploadingPhoto::photoBytesList.back());
        Picture icon = *Picture::decode(Files::read(path));
        ASSERT_EQ(icon.width(), one.side);
        Color32 low = icon.at(0, 0), high = icon.at(one.side - 1, one.side - 1);
        // The icon went through scaling and JPEG, so colours are only near to the expected ones.
        for (int i = 0; i < 4; ++i) EXPECT_NEAR(Vector4(low.r, low.g, high.r, high.g)[i], one.corners[i], 6) << i;

        Ref<Texture2D> picture = cropper->originalTexture;
        cropper->sceneObject().destroyNow();
        // Closing the screen has to destroy the picture it loaded and clear the static pointer to
        // itself; both test false then.
        EXPECT_FALSE(picture || tailor::Instance);
    }
}

TEST_F(PhotoToolsTest, AnIconThatCouldNotBeWrittenCanBeConfirmedAgain) {
    testing::expectErrors();
    const std::string path = Folders::persistentData() + "/icon_head.jpg";
    // Makes a folder of the icon's own path, so that the file cannot be written there.
    Files::write(path + "/in the way", "");
    Files::write(game.folder / "picked.png", ramp(320, 640).toPng());
    cropScreen()->Init(game.folder / "picked.png");
    click(confirm);
    EXPECT_EQ(heard(), "");
    // Takes the error out of the string, so that the second try starts with an empty one.
    EXPECT_TRUE(std::exchange(errors, "").starts_with(path));

    Files::remove(path);
    click(confirm);
    EXPECT_EQ(heard(), "OnUploadIconEvent " + path);
    // The failed try has added no photo to the list.
    EXPECT_EQ(uploadingPhoto::getCount(), 1);
}

TEST_F(PhotoToolsTest, APinchZoomsAboutTheFingersUpToThreeTimesAndTheIconFollows) {
    Files::write(game.folder / "picked.png", ramp(320, 640).toPng());
    Ref<tailor> cropper = cropScreen();
    cropper->Init(game.folder / "picked.png");
    frames(2);
    auto pinch = [&](float from, float to) {
        auto at = [](int finger, float apart) { return Vector2(170, finger == 0 ? 568 - apart : 568 + apart); };
        // Step 0 puts both fingers down, and the 40 after it move them, with a frame for each so
        // that the view can follow. The fingers keep x 170 and lie equally far above and below the
        // middle of the screen.
        for (int step = 0; step <= 40; ++step, frames(1))
            for (int finger : {0, 1})
                (step == 0 ? Input::fingerDown : Input::fingerMove)(finger,
                                                                    at(finger, std::lerp(from, to, step / 40.0f)));
        for (int finger : {0, 1}) Input::fingerUp(finger, at(finger, to));
        settle();
        return cropper->res->transform().localScale().x;
    };
    // The fingers go apart 13 times as far, but the scale starts at 2 and stops near 6, three
    // times that. On the way back it stops near 2, where the picture is 640 units wide.
    EXPECT_NEAR(pinch(20, 260), 6.1, 0.11);
    EXPECT_NEAR(pinch(260, 20), 2.05, 0.05) << "it still fills the frame";
    const float zoom = pinch(20, 260);
    click(confirm);
    // What was between the fingers is still there, a quarter of the frame from its left side.
    Picture icon = *Picture::decode(uploadingPhoto::photoBytesList.at(0));
    // x 170 is 150 units into the frame of 600, a quarter, so column 32 of 128. Before the zoom
    // the picture's 640 units began at the screen's left edge, which makes red there 170 * 256 /
    // 640 = 68.
    EXPECT_NEAR(icon.at(32, 64).r, 170 * 256 / 640, 6);
    EXPECT_NEAR(icon.at(32, 64).g, 128, 6);
    // At a scale of 6 the frame shows 600 / 6 = 100 of the 320 columns, which is a red difference
    // of 80 from side to side.
    EXPECT_NEAR(icon.at(127, 64).r - icon.at(0, 64).r, 600 / zoom * 256 / 320, 6);
}

TEST_F(PhotoToolsTest, AnIphoneHandsOverThePictureItselfAndWhatIsNoneIsReported) {
    testing::expectErrors();
    Ref<tailor> cropper = cropScreen();
    Platform::Kind before = std::exchange(Platform::current, Platform::Kind::iphone);
    SDK::iosSelectImg_flag = tailor::uploadEnabled = false;
    // On this platform Init takes the picture itself in Base64 instead of a path. After an input
    // that is no picture the same screen can still be given another.
    cropper->Init(base64::encode("no picture"));
    EXPECT_NE(std::exchange(errors, "").find("is no picture"), std::string::npos);
    cropper->Init(base64::encode(ramp(40, 30).toPng()));
    // Put back before the click, so that the rest runs on the platform the test began with.
    Platform::current = before;
    click(confirm);
    EXPECT_EQ(heard(), "OnTrailorEndEvent 1");
}

TEST_F(PhotoToolsTest, ACaptureLeavesOutTheMarginsAndCutsItsBlockWithin) {
    box("ground", {0, 0, 640, 1136});
    box("mark", {100, 200, 100, 100})->get<Image>()->setColor(red);
    // Both sizes show the UI at half scale, 320 by 568 pixels. The first leaves margins above and
    // below, the second at the sides.
    for (Vector2 size : {Vector2(320, 800), Vector2(700, 568)}) {
        Screen::setSize(int(size.x), int(size.y));
        frames(4);
        // A block without a size stands for the whole content. It has to be reset here because the
        // last one stays set for the next round.
        lua("main:setScreenShotRect(Rect.New(0, 0, 0, 0))");
        Ref<Texture2D> content = shot("genScreenTex");
        ASSERT_TRUE(content && content->width() == 640 && content->height() == 1136);
        // A pixel of the screen is two units here, so the points keep a few units away from the
        // edges of the mark.
        for (auto [x, y, color] : {std::tuple(0, 0, white),
                                   {636, 1132, white},
                                   {104, 204, red},
                                   {195, 295, red},
                                   {96, 250, white},
                                   {150, 304, white}})
            EXPECT_EQ(content->picture().at(x, y), color) << x << ", " << y;

        EXPECT_TRUE(shot("genFullScreenTex")->pixels() == Screen::picture().pixels);
        // A new capture destroys the one before, so a script must not hold on to an old texture.
        EXPECT_FALSE(content);
        lua("main:setScreenShotRect(Rect.New(102, 202, 96, 96))");
        // The block is given in UI units but cut in pixels of the screen: 96 units at half scale
        // are 48 pixels, all within the mark.
        EXPECT_TRUE(shot("genFullScreenTex")->pixels() == Picture(48, 48, red).pixels);
    }
    // A width of 100.1 is rounded up to 101. A block that sticks out is cut to the content: from
    // 600 to 640 and from 0 to 40. One that lies wholly outside gives the whole content.
    for (auto [block, width, height] : {std::tuple("10.2, 20.7, 100.1, 50", 101, 50),
                                        {"600, -10, 100, 50", 40, 40},
                                        {"700, 0, 100, 50", 640, 1136}}) {
        lua(std::string("main:setScreenShotRect(Rect.New(") + block + "))");
        Ref<Texture2D> cut = shot("genScreenTex");
        EXPECT_TRUE(cut->width() == width && cut->height() == height) << block;
    }
}

TEST_F(PhotoToolsTest, ACaptureOfAScreenOfFourToThreeIsOfTheBandThatTheUITakes) {
    Screen::setSize(1024, 768);
    // Has to follow the new screen size, to which it fits the camera.
    DorvoCamera::setCameraAdjust(DorvoCore::uiCamera);
    box("ground", {0, 0, 640, 1136});
    for (float x : {0, 540})
        for (float y : {0, 1036}) box("corner", {x, y, 100, 100})->get<Image>()->setColor(red);
    frames(4);
    const Picture content = shot("genScreenTex")->picture();
    for (auto [x, y, color] : {std::tuple(3, 3, red),
                               {636, 1132, red},
                               {96, 96, red},
                               {104, 104, white},
                               {543, 1040, red},
                               {536, 1032, white}})
        EXPECT_EQ(content.at(x, y), color) << x << ", " << y;
    // The block lies within the top left corner box, which spans 0 to 100 and 1036 to 1136, so a
    // shift of the band would bring in white.
    lua("main:setScreenShotRect(Rect.New(10, 1050, 80, 80))");
    for (Color32 pixel : shot("genFullScreenTex")->pixels()) ASSERT_EQ(pixel, red);
}

TEST_F(PhotoToolsTest, ACaptureWaitsOutAPauseAndOnlyASavedOneIsCalledSaved) {
    std::string said;
    int listener = log::listen([&](const log::Line& line) { said += line.message; });
    auto saving = [&](const std::string& path, const std::string& words) {
        // Only what this one call logs is searched.
        said.clear();
        lua("main:saveScreenTexFile('" + path + "', 80, false)");
        return said.find(words) != said.npos;
    };
    // Nothing has been captured yet, and this is told apart from the empty path below.
    EXPECT_TRUE(saving(game.folder / "shot.jpg", "saveScreenTexFile error1"));
    TimeManager::setPauseGame(true);
    EXPECT_FALSE(shot("genScreenTex"));
    TimeManager::setPauseGame(false);
    // The capture asked for during the pause was kept, and it is taken once the game runs again.
    frames(2);
    EXPECT_EQ(heard(), "getScreenShotBackEvent nil");
    EXPECT_TRUE(saving("", "saveScreenTexFile error2"));
    EXPECT_TRUE(saving(game.folder / "shot.jpg", "截屏了一张图片"));
    EXPECT_EQ(Picture::decode(Files::read(game.folder / "shot.jpg"))->height(), 1136);
    // A path below a file cannot be written, so the message of success must not come.
    EXPECT_FALSE(saving(game.folder / "shot.jpg/below.jpg", "截屏了一张图片"));
    log::stopListening(listener);

    // In the editor a capture is also written to the path kept in this setting.
    Preferences::setText(ScreenShotTools::editorCopySetting, game.folder / "copy.png");
    Platform::current = Platform::Kind::windowsEditor;
    ScreenShotTools::Instance().shotRect = {0, 0, 8, 8};
    shot("genScreenTex");
    EXPECT_EQ(Picture::decode(Files::read(game.folder / "copy.png"))->width(), 8);
}

TEST_F(PhotoToolsTest, BackgroundsKeepTheirSizeAndASavedFileStaysAsItIs) {
    Ref<Texture2D> photo = create<Texture2D>(ramp(100, 80));
    Ref<RenderTexture> own = editor->InitializeCurBgRT(photo);
    EXPECT_TRUE(editor->GetFinalRenderTextureToTexture(own)->pixels() == photo->pixels());
    // The second picture is drawn into the same texture, which keeps its 100 by 80 pixels; white
    // in the last corner shows that it was stretched to fill them.
    EXPECT_EQ(editor->InitializeCurBgRT(Texture2D::white()), own);
    EXPECT_EQ(own->picture().at(99, 79), white);
    // The cut starts at 0.5 and 0.25 and is 0.25 by 0.5 in size, so its top right corner lies at
    // 0.75 both ways. The ramp has about 0.75 * 256 = 192 there, a little less for its coarse
    // steps.
    Color32 corner = editor->InitializeCurBgRTFullSize(photo, {0.5f, 0.25f, 0.25f, 0.5f})->picture().at(639, 1135);
    EXPECT_NEAR(corner.r, 190, 3);
    EXPECT_NEAR(corner.g, 190, 3);
    editor->DeinitializeCurBgRT();
    EXPECT_FALSE(own);

    std::string path = game.folder / "album/new/photo.png";
    PhotographManager::writePng(path, photo);
    // Missing folders are made by the first call. The second finds the file there and leaves it
    // alone.
    PhotographManager::writePng(path, Texture2D::white());
    EXPECT_TRUE(Picture::decode(Files::read(path))->pixels == photo->pixels());
    EXPECT_NO_THROW(PhotographManager::writePng(path + "/no/folder.png", photo));
}

TEST_F(PhotoToolsTest, ScriptsGetCodesAndTheirCamerasFilters) {
    // The three results are joined as text, so each of them is 2.
    EXPECT_EQ(lua("return editor:Painter_PaintEnd() .. editor:Magic_Undo() .. editor:GetCurOprateType()"), "222");
    EXPECT_EQ(lua("editor:InitializePainterMgr(8, 8, 1) return editor:PaintText_RecordLayer(editor.sceneObject, nil)"),
              "8");
    // As long as no camera is bound, the filter calls answer false instead of failing.
    EXPECT_FALSE(editor->EnableFastBloom(true) || editor->ChangeDofParam(1, 1, 1, 1, 1, 1));

    Ref<Camera> camera = SceneObject::make()->add<Camera>();
    ASSERT_TRUE(editor->BindPostProcessEffect(camera));
    EXPECT_TRUE(editor->EnableFastBloom(true) && editor->EnableColorGrading(true) && editor->EnableDof(true));
    EXPECT_TRUE(editor->IsFastBloomEnabled() && editor->IsColorGradingEnabled() && editor->IsDofEnabled());
    EXPECT_TRUE(editor->ChangeFastBloomParam(0.5f, 1, 0.7f, {}, 0.4f, 0, 0.8f));
    EXPECT_EQ(editor->fastBloomFilterObj->downSample(), 2);
    // Binding the same camera again leaves it with a single effect, and all filters are off once
    // more.
    editor->BindPostProcessEffect(camera);
    EXPECT_EQ(camera->sceneObject().getAll<Tolvane::PostProcessingEffect>().size(), 1u);
    EXPECT_FALSE(editor->IsFastBloomEnabled() || editor->IsColorGradingEnabled() || editor->IsDofEnabled());
}

}  // namespace
}  // namespace dorvo
