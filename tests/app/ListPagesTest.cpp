/*
 * Opens the gallery's list and tab pages, touches and drags what is on them, and reads the outcome
 * from the status line, from Lua or from a stored picture.
 */
#include "support/GalleryTest.h"

namespace dorvo {
namespace {

class ListPagesTest : public testing::GalleryTest {
protected:
    /// Without a fling.
    void pull(const std::string& path, Vector2 by) {
        Vector2 from = middleOf(path);
        // The pointer rests for 20 frames before it is let go, so no speed is left to fling the
        // list.
        settle(), drag(from, from + by), frames(20), release(from + by), frames(30);
    }
};

TEST_F(ListPagesTest, Lists) {
    open("lists");
    touch("last");
    EXPECT_EQ(status(), "好友 Friend 10000");
    pull("grid", {0, 240});
    // The index in the name counts from 0, the status from 1: `|16` is the 17th.
    touch("grid/content/DorvoItemRender|16");
    EXPECT_EQ(status(), "17");
    touch("table/content/DorvoItemRender|1");
    EXPECT_TRUE(pageLooksLike("widgets_lists"));
    open("tabs");  // its lists end
}

// Its lists start, and call the scripts, when the page is already destroyed.
TEST_F(ListPagesTest, APageIsLeftBeforeItsFirstFrame) {
    EXPECT_EQ(lua(R"(
        require "items"
        local hook = DorvoLuaHooks.registerItemRendererBehaviour
        made, failures = 0, 0
        function DorvoLuaHooks.registerItemRendererBehaviour(...)
            made, failures = made + 1, failures + (pcall(hook, ...) and 0 or 1)
        end
        require("widgets.gallery").show("lists")
        require("widgets.gallery").show("texts"))"),
              "");
    frames(3);
    // Without this, the test would also pass if no renderer had ever been registered.
    EXPECT_EQ(lua("return made > 0"), "True");
    EXPECT_EQ(lua("return failures"), "0");
}

TEST_F(ListPagesTest, Tabs) {
    open("tabs");
    touch("bar/DorvoTabbarBtn|1");
    pull("pager", {-60, 0});
    // Index 1 by the touch, then one more by the pull to the left.
    EXPECT_EQ(lua("return page.get('bar', 'DorvoHTabbar').selectedIndex"), "2");
    touch("menu/DorvoMenuItem|2");
    EXPECT_EQ(status(), "Dye");
    touch("accordion/cell/Button");
    EXPECT_EQ(status(), "Cell 0 is open");
    pull("carousel", {-150, 0});
    EXPECT_EQ(status(), "Gown");
    EXPECT_TRUE(pageLooksLike("widgets_tabs"));
}

}  // namespace
}  // namespace dorvo
