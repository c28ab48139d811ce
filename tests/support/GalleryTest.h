#pragma once
#include "support/UiTest.h"

namespace dorvo::testing {

/// The sample game, on its screen of widgets. The scripts know the open page as `page`.
///
///     open("bars");
///     touch("pages/btnNext");
///     EXPECT_TRUE(pageLooksLike("widgets_bars"));
class GalleryTest : public UiTest {
public:
    /// Where its middle is on the screen.
    static Vector2 middleOf(const Ref<SceneObject>& object);

protected:
    GalleryTest();

    /// By a tap on its tab. An open one begins anew.
    void open(const std::string& page);
    /// An object of the open page, by its path.
    Ref<SceneObject> part(const std::string& path);
    Vector2 middleOf(const std::string& path) { return middleOf(part(path)); }
    void touch(const std::string& path) { click(middleOf(path)), frames(2); }
    /// The line at the bottom.
    std::string status();
    /// The screen without its tabs, so that a new page spoils no picture.
    ::testing::AssertionResult pageLooksLike(const std::string& picture);

    Ref<SceneObject> screen;
};

}  // namespace dorvo::testing
