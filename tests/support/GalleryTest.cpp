/*
 * Brings the sample game to its gallery screen by tapping through it as a player would, then lets
 * tests open pages and touch their parts. The constructor fills `screen`, and the other methods
 * that look things up start from it.
 */
#include "support/GalleryTest.h"

#include "config/DorvoCore.h"
#include "engine/drawing/Camera.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/Text.h"
#include "support/Frames.h"
#include "support/Pictures.h"

namespace dorvo::testing {

GalleryTest::GalleryTest() {
    startSampleGame();
    click(middleOf(SceneObject::find("widgets")));
    // The condition also stores what it finds, so `screen` is set by the frame that ends the wait.
    EXPECT_TRUE(framesUntil([&] { return (screen = SceneObject::find("gallery")) != nullptr; }, 60));
    frames(1);
}

void GalleryTest::open(const std::string& page) {
    settle();
    tap(middleOf(screen->transform().find("tabs/" + page)->owner()));
    EXPECT_EQ(lua("page = require('widgets.gallery').page return page.root.name"), page);
    settle();
}

Ref<SceneObject> GalleryTest::part(const std::string& path) {
    return screen->transform().find("place")->child(0)->find(path)->owner();
}

Vector2 GalleryTest::middleOf(const Ref<SceneObject>& object) {
    // The centre of the rect is local to the object, so it goes to world space first and then
    // through the UI camera.
    const Vector3 middle = object->transform().toWorld({object->rectTransform()->rect().center(), 0});
    return DorvoCore::uiCamera->worldToScreen(middle);
}

std::string GalleryTest::status() {
    frames(2);
    return screen->transform().find("status")->sceneObject().get<Text>()->text();
}

::testing::AssertionResult GalleryTest::pageLooksLike(const std::string& picture) {
    SceneObject& tabs = screen->transform().find("tabs")->sceneObject();
    tabs.setActive(false);
    ::testing::AssertionResult result = screenLooksLike(picture);
    // Switched on again whether or not the picture matched, because open() needs the tabs.
    tabs.setActive(true);
    return result;
}

}  // namespace dorvo::testing
