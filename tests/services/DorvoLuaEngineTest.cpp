/*
 * Checks the helpers that DorvoLuaEngine offers to scripts. The first two tests call
 * CreateTexture2 directly and look at single pixels; the others run Lua chunks against a small
 * tree of panels and compare the returned value as text. In that text a Lua nil reads as empty and
 * a bare boolean as True, whereas tostring() inside a chunk gives lower case. Globals set by one
 * chunk stay visible to the later chunks of the same test.
 */
#include <gtest/gtest.h>

#include "config/DorvoCore.h"
#include "config/DorvoEngConfig.h"
#include "effects/EffectInfoEditor.h"
#include "engine/assets/AssetPackage.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Texture2D.h"
#include "engine/drawing/renderers/MeshRenderer.h"
#include "engine/object/ClassOf.h"
#include "script/DorvoLuaInit.h"
#include "services/DorvoLuaEngine.h"
#include "support/UiTest.h"
#include "ui/DorvoPanel.h"
#include "ui/popups/DorvoPopupwinManager.h"

namespace dorvo {
namespace {

// Width and height of the composed picture. Layers must have this size as well, even when a small
// piece of them is used.
constexpr int side = 512;

Ref<Texture2D> filled(Color32 color) {
    Ref<Texture2D> texture = create<Texture2D>(side, side);
    texture->setPixels(std::vector<Color32>(side * side, color));
    return texture;
}

/// One layer over a black base.
Ref<Texture2D> compose(const Ref<Texture2D>& layer, const std::string& placement) {
    // The call takes 15 slots: a layer and its placement come first and the base colours last. The
    // slots between stay unset because there is one layer.
    Arguments arguments(15);
    arguments[0] = layer;
    arguments[1] = placement;
    Ref<List> base = create<List>();
    // The base needs one colour per pixel, 512 * 512 = 262144 entries.
    base->items.assign(side * side, Value(Color(0, 0, 0, 1)));
    arguments[14] = base;
    return DorvoLuaEngine::CreateTexture2(arguments);
}

TEST(DorvoLuaEngineTest, ALayerLandsWhereItsPlacementSaysFromTheTopLeft) {
    EXPECT_EQ(DorvoLuaEngine::Control2->width(), side);  // scripts may show it before
    Ref<Texture2D> layer = filled({255, 0, 0, 128});
    // The first two numbers are the left and top edge, the last two the width and height. This
    // paints columns 10 and 11 in rows 20 to 22.
    Ref<Texture2D> picture = compose(layer, "10|20|0|0|2|3");
    int painted = 0;
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            // Pixels are stored from the bottom row up while placements count from the top, so y =
            // 20 is found in stored row 512 - 1 - 20 = 491.
            Color32 color = picture->pixels()[static_cast<std::size_t>(side - 1 - y) * side + x];
            bool inside = x >= 10 && x < 12 && y >= 20 && y < 23;
            // Red 255 at alpha 128 over opaque black gives 255 * 128 / 255 = 128.
            EXPECT_EQ(color.r, inside ? 128 : 0) << x << " " << y;
            painted += color.r > 0;
        }
    EXPECT_EQ(painted, 6);
    // The same texture object comes back from each call, so a caller that holds on to an earlier
    // picture does not have a copy of its own.
    EXPECT_EQ(compose(layer, "0|0|0|0|1|1").object(), picture.object());
}

TEST(DorvoLuaEngineTest, ALayerThatReachesOutIsRefused) {
    Ref<Texture2D> layer = filled({255, 0, 0, 255});
    // The first reaches column 511 + 2 = 513, the second has a negative offset, the third is one
    // pixel wider than the layer, and the last has three numbers where six are needed.
    for (const char* placement : {"511|0|0|0|2|1", "0|0|0|-1|1|1", "0|0|0|0|513|1", "1|2|3"})
        EXPECT_THROW(compose(layer, placement), ArgumentError) << placement;
    // A layer of 4 by 4 is refused although the single pixel asked for lies inside it.
    EXPECT_THROW(compose(create<Texture2D>(4, 4), "0|0|0|0|1|1"), ArgumentError);
    EXPECT_THROW(DorvoLuaEngine::CreateTexture2(Arguments(14)), ArgumentError);
}

/// The scripts know the panel "outer", and in it "inner", a panel, and "plain", an image.
class ScriptHelpersTest : public testing::UiTest {
protected:
    ScriptHelpersTest() {
        // Declarators in one statement are initialised from left to right, so outer exists when
        // inner takes it as parent.
        Ref<SceneObject> outer = box("outer", {0, 0, 9, 9}), inner = box("inner", {0, 0, 9, 9}, outer);
        give("outer", outer->add<DorvoPanel>());
        give("inner", inner->add<DorvoPanel>());
        give("plain", box("plain", {0, 0, 9, 9}, outer));
        // Short global names for the chunks; window is the parent of outer, which lets a test
        // start the search one level higher.
        lua("E, node, window = DorvoLuaEngine, outer.transform, outer.transform.parent");
    }
};

TEST_F(ScriptHelpersTest, WidgetsAreFoundByNameAndBoundToTheirWindow) {
    // Missing names, a nil parent and the image asked for as Image give nil and no error. Each
    // successful binding uses a different window name, so a bindPop left by the row before, or by
    // the first round, cannot pass for a new one.
    const std::pair<const char*, const char*> cases[] = {
        {"return E.getComp(node, 'inner', 'DorvoPanel') == inner", "True"},
        {"return E.getComp(window, 'outer/inner', 'DorvoPanel') == inner", "True"},
        {"return E.getComp(node, 'plain', 'Image')", ""},
        {"return E.getComp(node, 'none', 'DorvoPanel')", ""},
        {"return E.getCompAndBindPop(node, 'inner', 'DorvoPanel', 'shop') == inner and inner.bindPop", "shop"},
        {"return E.getOtherCompAndBindPop(outer, 'inner', 'DorvoPanel', 'bag') == inner and inner.bindPop", "bag"},
        {"return E.getNextCompAndBindPop(window, 'outer', 'inner', 'DorvoPanel', 'inn') == inner and inner.bindPop",
         "inn"},
        {"return E.getNextCompAndBindPop(window, 'none', 'inner', 'DorvoPanel', 'inn')", ""},
        {"return E.getCompAndBindPop(node, 'plain', 'Image', 'shop')", ""},
        {"return E.getCompAndBindPop(nil, 'inner', 'DorvoPanel', 'shop')", ""},
    };
    // Both settings of flag1 must give the same answers.
    for (bool byPath : {false, true}) {
        DorvoLuaEngine::flag1 = byPath;
        for (const auto& [chunk, expected] : cases) EXPECT_EQ(lua(chunk), expected) << chunk;
    }
}

TEST_F(ScriptHelpersTest, ACopyOfAllFieldsHasThoseOfTheBasesAndItsOwnListeners) {
    // The listener sits on outer alone. After the copy, dispatching on inner must leave heard nil,
    // while the three plain fields arrive: 5, d and true.
    lua("outer:addEventListener('x', function() heard = true end)"
        "outer.sortingOrder, outer.data, outer.isPopwin = 5, 'd', true E.copyClassAttris(outer, inner)");
    EXPECT_EQ(lua("inner:dispatchEvent('x') return inner.sortingOrder .. inner.data .. tostring(inner.isPopwin) .. "
                  "tostring(heard)"),
              "5dtruenil");
}

TEST_F(ScriptHelpersTest, ScriptsWithAHookAskThePlayerThemselvesAndOthersGetADialog) {
    for (bool isRelease : {false, true}) {
        DorvoLuaInit::inited = isRelease;
        // Emptying DorvoLuaHooks at the start of each round removes the hook the previous round
        // installed; otherwise the first expectation would fail in the second round. A popId above
        // 0 means a dialog was opened.
        lua("DorvoLuaHooks, asked = {}, nil function ask() local request = DorvoConfirmWinData.New() "
            "request.info = 'sure?' outer:openConfirm(request) return asked, request.popId > 0 end");
        EXPECT_EQ(lua("local heard, isOpen = ask() return tostring(heard) .. tostring(isOpen)"), "niltrue");
        // With a hook in place the question goes to the script, and popId stays at 0 or below
        // because no dialog opens.
        lua("function DorvoLuaHooks.openConfirm(request) asked = request.info end");
        EXPECT_EQ(lua("local heard, isOpen = ask() return heard .. tostring(isOpen)"), "sure?false");
    }
}

TEST_F(ScriptHelpersTest, PicturesBecomeSprites) {
    give("texture", create<Texture2D>(6, 4));
    EXPECT_EQ(lua("sprite = E.GetSprite(texture) return sprite.rect.width .. ' ' .. sprite.rect.height .. ' ' .. "
                  "tostring(E.GetSprite(sprite) == sprite)"),
              "6 4 true");
    // Lua's "and" yields the last operand if those before it hold, so the width 0 appears only
    // when both comparisons are true. All three calls share one empty sprite.
    EXPECT_EQ(lua("return E.GetSprite(plain) == E.GetEmptySprite() and E.CreateSprite(nil) == E.GetEmptySprite() and "
                  "E.GetEmptySprite().rect.width"),
              "0");
}

TEST_F(ScriptHelpersTest, EffectsAreMadeReadyOutOfSight) {
    // The text file between the two templates must be passed over: two objects are expected, in
    // the order of the package.
    give("package",
         AssetPackage::open(AssetPackage::pack({{"fx/spark.template", R"({"name": "spark", "EffectInfoEditor": {}})"},
                                                {"fx/readme.txt", "words"},
                                                {"fx/smoke.template", R"({"name": "smoke"})"}})));
    EXPECT_EQ(lua("E.LoadAllAssets(package)"), "");
    Transform& shelf = *DorvoCore::getdelObjs();
    std::string names;
    for (int i = 0; i < shelf.childCount(); ++i) {
        names += shelf.child(i)->sceneObject().name() + " ";
        EXPECT_EQ(shelf.child(i)->position(), Vector3(1000));
    }
    // This has to stop the test on failure, because the next line relies on a first child that has
    // an EffectInfoEditor.
    ASSERT_EQ(names, "spark(Clone) smoke(Clone) ");
    auto* effect = shelf.child(0)->sceneObject().get<EffectInfoEditor>();
    EXPECT_FALSE(effect->soundEnabled);
    // The time is counted in frames and may fall anywhere from 5 up to, but not including, 7
    // seconds' worth. At 30 frames a second that would be 150 to under 210.
    EXPECT_GE(effect->preCacheDisTime, 5 * DorvoEngConfig::targetFrameRate);
    EXPECT_LT(effect->preCacheDisTime, 7 * DorvoEngConfig::targetFrameRate);
}

TEST_F(ScriptHelpersTest, AnObjectGoesWithItsMaterials) {
    Ref<SceneObject> object = SceneObject::make("model"), part = SceneObject::make("part");
    part->transform().setParent(Ref<Transform>(&object->transform()));
    Ref<MeshRenderer> renderer = part->add<MeshRenderer>();
    renderer->setSharedMaterials({create<Material>(Shader::find("dorvo/DorvoUIShader"))});
    give("model", object);
    EXPECT_EQ(lua("E.destroySceneObject(nil) E.destroySceneObject(model)"), "");
    // Materials are released during the call, even those of a child, while the objects themselves
    // last until the next frame. Afterwards both references test as false.
    EXPECT_TRUE(renderer->sharedMaterials().empty());
    frames(1);
    EXPECT_FALSE(object || renderer);
}

}  // namespace
}  // namespace dorvo
