/*
 * Drives widgets on a real canvas and checks what they do to layout, alpha, materials, animation,
 * sorting and the picture that is drawn. The fixture puts one widget with an image on the canvas
 * and gives it to the scripts under the name "widget", so a test can act through C++ or through
 * Lua on the same object. Much of the work happens in later frames, so tests call frames() between
 * an action and its check. The numbers assume a screen of 640 by 1136 with y counted upwards, and
 * they fit thirty frames to a second.
 */
#include <glm/geometric.hpp>

#include "app/GameMain.h"
#include "config/DorvoCore.h"
#include "effects/motions/DorvoMotion.h"
#include "engine/animation/Animation.h"
#include "engine/assets/Resources.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/renderers/SpriteRenderer.h"
#include "engine/log/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/layout/ContentSizeFitter.h"
#include "services/DorvoLuaIO.h"
#include "support/UiTest.h"
#include "ui/DorvoClickUI.h"
#include "ui/DorvoCompRenderQueue.h"
#include "ui/DorvoComponent.h"
#include "ui/DorvoGuiPre.h"
#include "ui/DorvoLaterShow.h"
#include "ui/DorvoPanel.h"
#include "ui/DorvoRenderSort.h"
#include "ui/DorvoTouchUI.h"
#include "ui/DorvoUIRoot.h"
#include "ui/IPointerOverUI.h"
#include "ui/SpriteMeshMask.h"
#include "ui/UIDepth.h"
#include "ui/UIMaterialManager.h"
#include "ui/atlases/GuiStatistics.h"
#include "ui/widgets/DorvoText.h"
#include "ui/widgets/DorvoTextLink.h"

namespace dorvo {
namespace {

class DorvoComponentTest : public testing::UiTest {
protected:
    // The members are initialized before this body runs, so the widget already exists when the
    // scripts get it.
    DorvoComponentTest() { give("widget", widget); }
    Ref<Image> child(const Ref<SceneObject>& parent) { return Ref<Image>(box("child", place, parent)->get<Image>()); }
    // It draws anew for each pixel, so a reading includes changes made just before.
    static Color32 pixel(int x, int y) { return Screen::draw(), Screen::picture().at(x, y); }

    static constexpr Rect place{20, 30, 100, 40};
    // These three must stay in this order: the widget and the image are both taken from the
    // object, and members are initialized as they are declared.
    Ref<SceneObject> object = box("widget", place);
    Ref<DorvoComponent> widget = object->add<DorvoComponent>();
    Ref<Image> image{object->get<Image>()};
};

TEST_F(DorvoComponentTest, SizeAndPlace) {
    EXPECT_EQ(widget->getRectInParent(), (Rect{0, 40, 100, 40}));
    // World positions are counted from the middle of the screen, and y is the upper edge: 20 - 320
    // = -300 and 30 + 40 - 568 = -498.
    EXPECT_EQ(widget->getRectInWorld(), (Rect{-300, -498, 100, 40}));
    EXPECT_EQ(widget->localToGlobalPoint().x, -250);
    // The result is counted from the lower edge of the widget: 37 - 30 = 7.
    EXPECT_NEAR(widget->getScreenPointToLocalPointInRectangle({25, 37}, widget->uiCamera()).y, 7, 0.01);
    // Edge 4 doesn't exist, so that call must leave the height at 40.
    EXPECT_EQ(lua("widget.width = 60 widget:SetInsetAndSizeFromParentEdge(4, 1, 1) "
                  "return widget.width .. ' ' .. widget.height .. ' ' .. widget.fillAmount"),
              "60 40 -1");
    // Edge 2 is the upper one: an inset of 10 puts the upper edge at 568 - 10 = 558, and the width
    // of 60 is kept.
    widget->SetInsetAndSizeFromParentEdge(2, 10, 50);
    EXPECT_EQ(widget->getRectInWorld(), (Rect{-300, 558, 60, 50}));
    // Both calls end up in one fitter, and the second must not undo what the first has set for the
    // other axis.
    lua("widget:addContentSizeFitter(2, 0) widget:addContentSizeFitter(3, 1)");
    EXPECT_EQ(object->get<ContentSizeFitter>()->fit(0), ContentSizeFitter::Fit::preferred);
    EXPECT_EQ(object->get<ContentSizeFitter>()->fit(1), ContentSizeFitter::Fit::minimum);

    Ref<DorvoComponent> bare = SceneObject::make()->add<DorvoComponent>();
    // Without a rect transform the size is dropped and reads as zero; the same call works once one
    // has been added.
    bare->setSize({5, 5});
    EXPECT_EQ(bare->getSize(), Vector2(0));
    bare->addRectTransform();
    bare->setSize({5, 5});
    EXPECT_EQ(bare->getSize(), Vector2(5));
}

TEST_F(DorvoComponentTest, AnEditorIsToldOfOneThatIsFarOff) {
    for (float x : {25000, -25000}) box("far", {x, 0, 1, 1})->add<DorvoComponent>();
    frames(3);
    EXPECT_TRUE(errors.ends_with("component position is max UI Root\\sceneContainer\\canvas\\far / \n")) << errors;
    // Two boxes are far off, but a single line is expected. The exchange also empties the
    // collected errors.
    EXPECT_EQ(std::ranges::count(std::exchange(errors, ""), '\n'), 1);
}

TEST_F(DorvoComponentTest, WhatIsHiddenByAlphaComesBackAsItWas) {
    Ref<Image> faint = child(object), unseen = child(object);
    Ref<DorvoComponent> inner = faint->sceneObject().add<DorvoComponent>();
    auto alphas = [&] { return Vector2(faint->canvasRenderer().alpha(), unseen->canvasRenderer().alpha()); };
    faint->canvasRenderer().setAlpha(0.5f), unseen->canvasRenderer().setAlpha(0);
    widget->hideRenderAlpha();
    EXPECT_EQ(alphas(), Vector2(0.5f, 0)) << "it is switched off";

    DorvoComponent::flag1 = widget->hidePopSaveAlpha = inner->hidePopSaveAlpha = true;
    // The second call finds the alphas at 0 already and must not save these over the 0.5 kept by
    // the first.
    widget->hideRenderAlpha(), widget->hideRenderAlpha();
    EXPECT_EQ(alphas(), Vector2(0));
    // The inner widget hides what the outer one has already hidden. Showing both again, the outer
    // one first, must still end at 0.5, not at the 0 that the inner one met.
    inner->hideRenderAlpha();
    widget->showRenderAlpha(), inner->showRenderAlpha();
    EXPECT_EQ(alphas(), Vector2(0.5f, 0));
    // Without saved values, showing sets 1 throughout, even for the image that was at 0 before.
    widget->hidePopSaveAlpha = false;
    widget->hideRenderAlpha(), widget->showRenderAlpha();
    EXPECT_EQ(alphas(), Vector2(1));
}

TEST_F(DorvoComponentTest, MaterialsFollowTheirSprites) {
    Ref<Sprite> whole = create<Sprite>(Texture2D::white()), split = create<Sprite>(Texture2D::white());
    split->setAlphaTexture(Texture2D::white());
    Ref<Material> own = create<Material>(Material::plain()->shader());
    own->setName("own");
    // Each pair holds the material expected with a whole sprite and with a split one. A built-in
    // material is exchanged for its partner, while a material of one's own stays and only has its
    // keyword switched.
    struct {
        Ref<Material> whole, split;
    } cases[] = {{Material::plain(), Material::alphaSplit()},
                 {widget->grayMaterial(false), widget->grayMaterial(true)},
                 {own, own}};
    for (const auto& one : cases) {
        image->setMaterial(one.whole);
        // The split sprite comes first, so the second round checks the way back to the first
        // material.
        for (bool isSplit : {true, false}) {
            image->setSprite(isSplit ? split : whole);
            lua("widget:checkChildrenImageTextETCMat()");
            EXPECT_EQ(image->material(), isSplit ? one.split : one.whole);
            EXPECT_EQ(own->isKeywordEnabled("DORVO_ETC1_EXTERNAL_ALPHA"), isSplit && one.whole == own);
        }
    }
}

TEST_F(DorvoComponentTest, ClipsTellTheirEnd) {
    struct {
        const char *play, *atEnd, *ends;
    } cases[] = {
        {"'popAnim', false", "", "1"},
        {"'popAnim', true", "", "4"},
        {"'popAnim', true", "clip:stopAnim('popAnim')", "1"},
        {"'popAnim', true", "clip:Dispose()", "1"},
        {"'popAnim', false", "clip:playAnim('popAnim', false)", "4"},
        {"'missing', true", "", "1"},
    };
    // Within 32 frames a looping clip ends at 7, 14, 21 and 28, hence 4. Stopping or disposing in
    // the listener leaves it at 1, a restart from the listener gives 4 just like a loop, and a
    // missing clip still tells one end, so that a script waiting for it goes on.
    for (const auto& one : cases) {
        Ref<DorvoComponent> clip = Resources::load<SceneObject>("anim/popAnim")->copy()->add<DorvoComponent>();
        clip->forceHide();
        give("clip", clip);
        ASSERT_EQ(lua(std::string("ends = 0 clip:addEventListener('onCompleteEvent', function() ends = ends + 1 ") +
                      one.atEnd + " end) clip:playAnim(" + one.play + ")"),
                  "");
        frames(32);  // the clip takes seven
        EXPECT_EQ(lua("return ends"), one.ends) << one.play << " " << one.atEnd;
        clip->Dispose();
    }
}

TEST_F(DorvoComponentTest, APanelFadesWhatItHadAtItsFirstUse) {
    Ref<DorvoPanel> panel = object->add<DorvoPanel>();
    frames(2);
    Ref<Image> doomed = child(object), hidden = child(object);
    hidden->setColor({1, 0, 0, 1});
    hidden->sceneObject().setActive(false);
    // The first call collects the images below the panel, inactive ones included. One that is
    // added later keeps its own alpha.
    panel->setAlpha(0.5f);
    Ref<Image> late = child(object);
    doomed->sceneObject().destroyNow();
    // One of the collected images has been destroyed by now and must be passed over.
    panel->setAlpha(0.25f);
    EXPECT_EQ(hidden->color(), (Color{1, 0, 0, 0.25f}));
    EXPECT_EQ(late->color().a, 1);
    EXPECT_EQ(panel->fillAmount() + widget->fillAmount(), -2);

    late->sceneObject().add<RectMask>();
    // Only a mask on the panel's own object counts. The one on the child doesn't, and none is
    // added.
    panel->setEnableRectMask2D(true);
    EXPECT_FALSE(panel->bEnableRectMask2D());
    Ref<RectMask> mask = object->add<RectMask>();
    EXPECT_TRUE(panel->bEnableRectMask2D());
    panel->setEnableRectMask2D(false);
    EXPECT_FALSE(mask->isEnabled());
}

TEST_F(DorvoComponentTest, ADissolveEatsAPictureSpotBySpot) {
    image->setMaterial(UIMaterialManager::instance()->getMaterialUIDissolve());
    // It counts the pixels of the 100 by 40 area that still have the full colour of the image,
    // 4000 at first.
    auto untouched = [&] {
        Screen::draw();
        int count = 0;
        for (int i = 0; i < 4000; ++i) count += Screen::picture().at(20 + i % 100, 30 + i / 100) == Color32();
        return count;
    };
    EXPECT_EQ(untouched(), 4000);
    object->add<DorvoPanel>()->playDissolve();
    frames(30);
    // Halfway, between 1200 and 2400 pixels must be left, which tells a spotted dissolve from an
    // even fade, where none would keep its colour.
    EXPECT_NEAR(untouched(), 1800, 600);
    frames(50);
    EXPECT_EQ(untouched(), 0);
    EXPECT_NEAR(image->material()->number("_Amount"), 1.21, 0.011);
}

TEST_F(DorvoComponentTest, ADissolveStaysWithinItsPatternWhereverThePictureIsRead) {
    Ref<RawImage> endless = SceneObject::makeRect("endless", canvas->rectTransform())->add<RawImage>();
    endless->setMaterial(UIMaterialManager::instance()->getMaterialUIDissolve());
    endless->material()->set("_Amount", 0.5f);
    endless->setTexture(endless->material()->texture("_DissolveTex"));  // which repeats
    // The range runs from -2e38 to 1e38, so both ends and the width still fit a float while the
    // positions read are far outside the pattern.
    endless->setUvRect({-2e38f, 0, 3e38f, 1});
    // Turning the picture changes the direction in which the pattern is read across a row of
    // pixels.
    for (int angle = 0; angle < 360; angle += 15) {
        endless->transform().setLocalEulerAngles({0, 0, float(angle)});
        Screen::draw();
    }
    EXPECT_NE(Screen::picture().at(320, 568), Color32(0, 0, 0));
}

TEST_F(DorvoComponentTest, AShakeEndsWhereItBegan) {
    Vector3 rest = widget->getLocalPosition();
    lua("widget:addShakeUI(20, 0.5)");
    EXPECT_TRUE(moves(3));
    // The shake lasts half a second and these frames last one, so it is over when the place is
    // compared.
    frames(30);
    EXPECT_NEAR(glm::distance(widget->getLocalPosition(), rest), 0, 0.01);
}

TEST_F(DorvoComponentTest, TheScriptsAreToldOfAWrongAtlas) {
    EXPECT_EQ(lua("DorvoLuaHooks = {themeShowError = function(text) told = text end} "
                  "DorvoThemeManager.openErrorConfirmWin(widget) return told"),
              "error altas,widget,canvas");
}

TEST_F(DorvoComponentTest, ALateShowTakesTwoSeconds) {
    object->add<DorvoPanel>();
    Ref<DorvoLaterShow> show = object->add<DorvoLaterShow>(), alone = box("alone", place)->add<DorvoLaterShow>();
    // Two seconds are 60 frames. Up to then the alpha is 0.001 rather than 0, and the frame after
    // that sets it to 1.
    frames(60);
    EXPECT_EQ(image->color().a, 0.001f);
    frames(1);
    EXPECT_EQ(image->color().a, 1);
    // Both switch themselves off, also the one whose object has no panel.
    EXPECT_FALSE(show->isEnabled() || alone->isEnabled());
}

TEST_F(DorvoComponentTest, ASpriteMaskFollowsItsRectangle) {
    // A copy, so that settings made on it don't reach the shared material.
    image->setMaterial(create<Material>(*Material::sprites()));
    object->add<SpriteMeshMask>();
    Ref<SceneObject> window = box("window", {0, 0, 70, 100});
    // The window is there for its rectangle only and must not paint over the pixels that are read.
    window->get<Image>()->setEnabled(false);
    widget->setChildrenSpriteMeshMask(window->rectTransform());
    auto shows = [](int x) { return pixel(x, 50) == Color32(); };
    // The image spans x from 20 to 119 and the window 0 to 69, so the cut lies between 69 and 70.
    // Moved by 40, the window spans 40 to 109, and both cuts lie inside the image.
    EXPECT_TRUE(shows(69) && !shows(70));
    window->rectTransform()->setAnchoredPosition({40, 0});
    frames(1);
    EXPECT_TRUE(!shows(39) && shows(40) && shows(109) && !shows(110));
}

TEST_F(DorvoComponentTest, FixedSortingOrders) {
    Ref<UIDepth> depth = object->add<UIDepth>();
    depth->order = 7;
    Ref<SpriteRenderer> sprite = child(object)->sceneObject().add<SpriteRenderer>();
    sprite->setSharedMaterial(create<Material>(*Material::sprites()));
    sprite->sceneObject().add<DorvoRenderSort>()->order = 5;
    frames(1);
    EXPECT_EQ(object->get<Canvas>()->sortingOrder(), 7);
    EXPECT_EQ(sprite->sortingOrder(), 5);
    // The order 5 also goes into the render queue, as 3000 + 5.
    EXPECT_EQ(sprite->sharedMaterial()->renderQueue(), 3005);
    // When it isn't for UI, the depth hands its order to the renderers below it, here replacing 5
    // by 7.
    depth->isUI = false;
    depth->reflash();
    EXPECT_EQ(sprite->sortingOrder(), 7);
}

TEST_F(DorvoComponentTest, TextsWaitWhileTheirBudgetIsNothing) {
    Ref<Text> shown = SceneObject::makeRect("text", object->rectTransform())->add<Text>();
    Ref<DorvoText> text = shown->sceneObject().add<DorvoText>();
    text->setText("at once");
    // The second number is the budget for texts. At 0 they wait, and only the latest text is kept,
    // so "never" is replaced by "later" before its turn comes.
    DorvoCompRenderQueue::setUpdateTotal(60, 0, 5);
    text->setText("never"), text->setText("later");
    frames(3);
    EXPECT_EQ(shown->text(), "at once");
    DorvoCompRenderQueue::setUpdateTotal(60, 1, 5);
    frames(1);
    EXPECT_EQ(shown->text(), "later");
}

TEST_F(DorvoComponentTest, ATemplateNamesTheSystemFont) {
    Ref<SceneObject> holder = SceneObject::makeRect("pre", object->rectTransform());
    Ref<DorvoTextLink> links = holder->add<DorvoTextLink>();
    Ref<Text> sample = SceneObject::makeRect("Text", holder->rectTransform())->add<Text>();
    // Emptied first, so that a font found afterwards must come from the child named "Text", which
    // exists before the template is added.
    DorvoLuaIO::sysFont = nullptr;
    std::string logged;
    int listener = log::listen([&](const log::Line& line) { logged += line.message + "\n"; });
    holder->add<DorvoGuiPre>();
    frames(1);
    EXPECT_EQ(DorvoLuaIO::sysFont, sample->font());
    EXPECT_NE(std::exchange(logged, "").find("font>"), logged.npos);
    // The link is heard only while its holder is active, and once each time, so switching on again
    // must not add a second listener.
    for (bool active : {false, true, false, true, false}) {
        holder->setActive(active);
        links->onHrefClick()->raise(active ? "on" : "off");
    }
    // The listener refers to the local string, so it has to go before the test returns.
    log::stopListening(listener);
    EXPECT_EQ(logged, "点击了 on\n点击了 on\n");
}

TEST_F(DorvoComponentTest, TheTouchLayerLiesOnTopAndLetsTouchesThrough) {
    Ref<DorvoTouchUI> layer = GameMain::Instance()->panels.getTouch();
    ASSERT_TRUE(layer);
    EXPECT_EQ(layer->sceneObject().get<Canvas>()->sortingOrder(), 1100);
    lua("widget:addEventListener('onClickEvent', function() clicked = true end)");
    click({50, 50});
    EXPECT_EQ(lua("return clicked"), "True");
    EXPECT_TRUE(IPointerOverUI::IsPointerOverUIObjectS(*DorvoUIRoot::uiCanvas, {50, 50}));
    // The layer lies above the rest, yet it must not count as something under the pointer, or the
    // click above would have ended there.
    EXPECT_FALSE(IPointerOverUI::IsPointerOverUIObjectS(*layer->sceneObject().get<Canvas>(), {50, 50}));
}

TEST_F(DorvoComponentTest, AClickPlaysAnIdleMotionAtThePointer) {
    Ref<DorvoPanel> panel = canvas->add<DorvoPanel>();
    Ref<DorvoClickUI> layer = canvas->add<DorvoClickUI>();
    for (int i = 0; i < 2; ++i) layer->swfs.emplace_back(box("ring", place)->add<DorvoMotion>())->forceHide();
    DorvoClickUI::instance->startLoad();
    EXPECT_EQ(panel->sortingOrder, 30000);
    EXPECT_TRUE(GuiStatistics::isCommonAtlas("clickAtlas"));
    // There are three clicks but two motions. The third click finds both busy and is dropped, so
    // they stay at 100 and 200.
    for (float x : {100, 200, 300}) tap({x, 600}), layer->showClick(), frames(1);
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(layer->swfs[i]->isRunning());
        EXPECT_NEAR(widget->uiCamera()->worldToScreen(layer->swfs[i]->getPosition()).x, 100 + 100 * i, 0.1);
    }
    layer->hideAll();
    frames(1);
    EXPECT_FALSE(layer->swfs[0]->isRunning() || layer->swfs[1]->isRunning());
}

TEST_F(DorvoComponentTest, ItsCentreInTheWorldOfTheBattleCamera) {
    // Without perspective, the place in the viewport doesn't depend on the distance to the camera.
    DorvoCore::battleMiddleCam->orthographic = true;
    Vector3 seen = DorvoCore::battleMiddleCam->worldToViewport(widget->PointVec2ToVec3());
    // The 50 and 20 are half of the widget's 100 by 40; its offset of 20 and 30 is not part of the
    // sum.
    EXPECT_NEAR(glm::distance(seen, Vector3(50 / 640.0f, 20 / 1136.0f, 0)), 0, 0.0001);
}

TEST_F(DorvoComponentTest, ABlockThatWasSwitchedOffStaysOff) {
    SceneObject& block = DorvoUIRoot::Instance()->transform().find("leftBlock")->sceneObject();
    block.setActive(false);
    // The new size makes the root lay out its blocks again, which must not switch on one that was
    // switched off.
    Screen::setSize(639, 1136);
    frames(3);
    EXPECT_FALSE(block.isActive());
    EXPECT_EQ(lua("return tostring(DorvoUIRoot.root.screenLeftWidth)"), "0") << "half a unit is missing";
}

TEST_F(DorvoComponentTest, TheDesignFitsEveryScreen) {
    canvas->add<Image>()->setColor({0, 1, 0, 1});
    // The widget would cover part of the design whose corners are read below.
    object->destroyNow();
    const Color32 design(0, 255, 0);
    // The strips are in units of the design and rounded up. For 750 by 1624 the scale is 750 /
    // 640, the height comes to 1385.8 units, and (1385.8 - 1136) / 2 gives 125.
    struct {
        int width, height;
        float side, top;
    } screens[] = {{750, 1624, 0, 125}, {1136, 1136, 248, 0}, {2048, 1536, 438, 0}, {640, 1136, 0, 0}};
    for (auto [width, height, side, top] : screens) {
        SCOPED_TRACE(width);
        Screen::setSize(width, height);
        frames(5);
        EXPECT_EQ(DorvoUIRoot::Instance()->screenLeftWidth, side);
        EXPECT_EQ(DorvoUIRoot::Instance()->screenTopHeight, top);
        EXPECT_EQ(DorvoUIRoot::Instance()->checkClickInLeftOrRight(5, height / 2), side > 0);
        float scale = std::min(width / 640.0f, height / 1136.0f);
        // Rounding up skips a pixel that the design covers only in part.
        int x = std::ceil((width - 640 * scale) / 2), y = std::ceil((height - 1136 * scale) / 2);
        EXPECT_EQ(pixel(x, y), design);
        EXPECT_EQ(pixel(width - 1 - x, height - 1 - y), design);
        if (x + y == 0) continue;
        // The design has no red or blue, nor has an empty black screen, so both channels together
        // show that a block was drawn, at the outer corners and right next to the design.
        for (Color32 block : {pixel(0, 0), pixel(width - 1, height - 1), pixel(std::max(x - 2, 0), std::max(y - 2, 0))})
            EXPECT_TRUE(block.r > 50 && block.b > 50) << "neither the design nor black";
    }
}

}  // namespace
}  // namespace dorvo
