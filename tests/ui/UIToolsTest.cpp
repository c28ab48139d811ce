/*
 * Exercises the helpers of DorvoUITools on a small tree of UI objects, through the Lua global T
 * or, for the screen capture, directly from C++. The fixture builds the tree and hands root and
 * its three children to Lua before a test body runs, and the answers come back as strings to
 * compare. The script cases share one tree and run in order, so a row sees what earlier rows
 * moved, showed or added.
 */
#include "config/DorvoCore.h"
#include "engine/assets/AssetPackage.h"
#include "engine/log/Log.h"
#include "engine/ui/CanvasRenderer.h"
#include "engine/ui/Image.h"
#include "support/UiTest.h"
#include "ui/DorvoPanel.h"
#include "ui/DorvoUITools.h"

namespace dorvo {
namespace {

class UIToolsTest : public testing::UiTest {
protected:
    /// Red; with the panels a, b and c, of which b is inactive; below a lies another c.
    UIToolsTest() {
        root->get<Image>()->setColor({1, 0, 0, 1});
        float size = 0;
        for (const char* name : {"a", "b", "c"}) {
            size += 10;
            Ref<SceneObject> child = box(name, {0, 0, size, 2 * size}, root);
            child->add<DorvoPanel>();
            child->setActive(size != 20);
            give(name, child);
        }
        // This c is deeper than root's own child c but comes first in a depth-first walk, so the
        // two searches by name can be told apart.
        box("c", {0, 0, 1, 1}, root->transform().child(0)->owner());
        give("root", root);
        lua("T = DorvoUITools node = root.transform");
        lua("function order() local all = '' for i = 0, 2 do all = all .. node:GetChild(i).name end return all end");
        lua("function xy(v) return math.floor(v.x + 0.5) .. ' ' .. math.floor(v.y + 0.5) end");
    }

    Ref<SceneObject> root = box("root", {0, 0, 100, 100});
};

TEST_F(UIToolsTest, ScriptsFindMeasureAndOrderObjects) {
    // The size helpers add up one axis and take the other from the last child counted: 20 + 40 +
    // 60 = 120 by c's width of 30. With `true` the inactive b is left out, so 10 + 30 = 40. After
    // the reordering to b, c, a, and with b shown, the same call gives 60 by a's height of 20.
    // From (1, 1) towards (4, 5) the step is (3, 4), of length 5, so a distance of 10 ends at (7,
    // 9).
    const std::pair<const char*, const char*> cases[] = {
        {"return T.GetSceneObjectPath(T.findChildByName(node, 'c'))", "UI Root/sceneContainer/canvas/root/a/c"},
        {"return T.findChildByName(node, 'root').name .. T.findChild(node, 'c').parent.name", "rootroot"},
        {"return xy(T.getSpriteSizeInVertical(node))", "30 120"},
        {"return xy(T.getSpriteSizeInHorizontal(node, true))", "40 60"},
        {"return xy(T.getSceneobjectScreenPoint(node.position))", "-320 -568"},
        {"return xy(T.GetBetweenPoint(Vector3.New(1, 1, 0), Vector3.New(4, 5, 0), 10))", "7 9"},
        {"T.statisticsSceneObject(root) return T.sceneobjectTotal .. ' ' .. T.sceneobjectCodeTotal", "5 3"},
        {"a:AddComponent('CameraShake') T.statisticsSceneObject(root) return T.sceneobjectCodeTotal", "4"},
        {"T.BringForwardInsert(a, b) return order()", "bac"},
        {"T.BringForwardInsert(a, b) T.BringForwardInsert(nil, b) return order()", "bac"},
        {"T.BringForwardInsert(c, b) return order()", "bca"},
        {"T.setAllChildLayer(root, 9) return T.findChild(node, 'a/c'):GetComponent('Image').sceneObject.layer", "9"},
        {"T.setAllChildVisible(root, true) T.setAllChildVisible(nil, true) return xy(T.getSpriteSizeInHorizontal(node, "
         "true))",
         "60 20"},
        {"return tostring(T.isInPopwin(a))", "false"},
        {"return T.createSceneObject(a, 'DorvoPanel').transform.parent.name .. T.createDeleteData().scene",
         "adeleteRes"},
        {"return tostring(T.IsPointerOverUIObject(Vector2.New(50, 50))) .. "
         "tostring(T.IsPointerOverUIObject(Vector2.New(300, 300)))",
         "truefalse"},
    };
    frames(1);
    for (auto [chunk, expected] : cases) EXPECT_EQ(lua(chunk), expected) << chunk;
}

TEST_F(UIToolsTest, WhatWaitsForItsDestructionIsHiddenAndThenGoes) {
    root->transform().setParent(DorvoCore::getdelObjs());
    lua("T.hideAllDelobs()");
    EXPECT_FALSE(root->isActive());
    lua("T.disposeDelobs()");
    frames(1);
    // The Ref turns null once its object is destroyed, which is how the test sees that it went.
    EXPECT_FALSE(root);
}

TEST_F(UIToolsTest, TheTemplatesOfAPackageAreListed) {
    give("package", AssetPackage::open(AssetPackage::pack({{"hat.template", R"({"name": "hat"})"}, {"a.txt", "a"}})));
    DorvoDebug::enabled = true;
    std::string logged;
    int listener = log::listen([&](const log::Line& line) { logged += line.message; });
    lua("T.printAllBundle(package)");
    // The listener writes to `logged` by reference, so it has to stop before that string goes out
    // of scope.
    log::stopListening(listener);
    EXPECT_EQ(logged, ">:+++ / hat / ");
}

TEST_F(UIToolsTest, TheScreenIsCapturedAndCopied) {
    // The comma runs a frame first, so the capture shows the latest change; (90, 90) lies inside
    // the red box of 100 by 100.
    auto seen = [&] { return frames(1), DorvoUITools::copyTexture2D(DorvoUITools::captureScreen())->pixel(90, 90); };
    EXPECT_EQ(seen(), Color(1, 0, 0, 1));
    lua("T.hideUI(node)");
    EXPECT_NE(seen(), Color(1, 0, 0, 1));
    lua("T.showUI(node)");
    EXPECT_EQ(seen(), Color(1, 0, 0, 1));
    EXPECT_FALSE(DorvoUITools::copyTexture2D(create<Texture2D>(0, 16)));
}

}  // namespace
}  // namespace dorvo
