/*
 * Runs the popup windows inside a live app and checks what a player would see and touch and which
 * events are sent. Templates written to a temporary folder stand beside the app's own resources,
 * and a fixture starts the app on them and adds helpers to open, close and list windows. A typical
 * test hands a request to the shared manager, runs frames until it is no longer pending, and then
 * compares child order, sorting orders, pixels, touch targets or events. Loading takes frames, so
 * a check made straight after a request may find no window yet. Tests that provoke errors clear
 * the collected text themselves.
 */
#include <fstream>

#include "../../tools/serving/HttpServer.h"
#include "app/DorvoGame.h"
#include "app/GameMain.h"
#include "app/GameuiPanel.h"
#include "config/DorvoCore.h"
#include "config/DorvoEngConfig.h"
#include "config/DorvoVer.h"
#include "core/WriteLog.h"
#include "engine/assets/Resources.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/renderers/MeshRenderer.h"
#include "engine/files/Folders.h"
#include "engine/log/Log.h"
#include "engine/platform/Platform.h"
#include "engine/time/Clock.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/ScrollRect.h"
#include "engine/ui/events/EventSystem.h"
#include "resources/DorvoGameCache.h"
#include "resources/ResManager.h"
#include "scene/LayerEnum.h"
#include "support/Frames.h"
#include "support/Pictures.h"
#include "support/UiTest.h"
#include "ui/DorvoUIRoot.h"
#include "ui/DorvoUITools.h"
#include "ui/atlases/DorvoThemeManager.h"
#include "ui/popups/DorvoConfirmWinData.h"
#include "ui/popups/DorvoPopupwin.h"
#include "ui/popups/DorvoPopupwinManager.h"
#include "ui/widgets/DorvoButton.h"

namespace dorvo {
namespace {

/// The app's built-in resources and some windows more. It comes before the app, which reads their list once.
struct Windows {
    // The order matters: the templates are written first, then the folders are pointed at them,
    // and the source is asked for last. A template name that a test needs should exist by then,
    // even if its text is replaced later, as happens with "damaged".
    Windows() {
        std::filesystem::copy(testing::contentFolder() + "/resources", content / "resources",
                              std::filesystem::copy_options::recursive);
        for (const char* name : {"plain", "small", "damaged"}) window(name, "");
        // The 0.5 comes back in the mask test, where the mask must take over this alpha once it
        // lies behind this window.
        window("modal", R"("isModel": true, "modelContainerAlpha": 0.5)");
        window("modal2", R"("isModel": true)");
        window("still", R"("isModel": true, "visibleChangeNoMove": true)");
        window("top", R"("isTop": true)");
        window("full", R"("isFullscreen": true)");
        window("stage", R"("have3DScene": true, "isModel": true)");
        // Claims to be a dialog in its template while request() asks for it as an ordinary window.
        // That mismatch must be refused.
        window("liar", R"("isConfirm": true)");
        // Both children carry sorting orders of their own, 500 and 501, far above the 100 that a
        // first window gets. They show whether a dialog opened later still covers content that
        // sets its own order.
        write("lively", R"({"name": "lively", "RectTransform": {"sizeDelta": [600, 600]}, "DorvoPopupwin": {},
            "children": [
                {"name": "glow", "layer": 5, "Transform": {"localScale": [300, 300, 1]},
                 "SpriteRenderer": {"sprite": "res/pic/bg_1.png", "sortingOrder": 500}},
                {"name": "buy", "layer": 5, "RectTransform": {"sizeDelta": [100, 100]}, "GraphicRaycaster": {},
                 "Canvas": {"overrideSorting": true, "sortingOrder": 501}, "Image": {"color": [1, 0, 0, 1]}}]})");
        // The stream in write() creates files but no folders, so this one has to be there first.
        // The regional "small" is a top window and the common one is not, which is how a test
        // tells them apart.
        std::filesystem::create_directories(content / "resources/cn");
        window("cn/small", R"("isTop": true)");
        // Loads without trouble but has no DorvoPopupwin component, so it fails only when it is to
        // be opened as a window.
        write("bare", R"({"name": "bare", "RectTransform": {}})");
        // Has okBtn but neither a title nor okBtn2. It can work as a dialog with two buttons,
        // though not as one with a single button.
        write("confirmWinWithOneButton", R"({"name": "confirmWin", "RectTransform": {},
            "DorvoPopupwin": {"isConfirm": true},
            "children": [{"name": "okBtn", "RectTransform": {}, "Image": {}, "Button": {}, "DorvoButton": {}}]})");
        write("iconsatlas", R"({"name": "iconsatlas", "UIAtlas": {"atlasName": "iconsatlas",
                                "sprites": ["gui/skin/button.png"]}})");
        // The rows are 1200 high in a view of 400, so there are 800 units to scroll. With inertia
        // off, the rows stay where a drag leaves them and their position can be compared.
        write("shop",
              R"({"name": "shop", "RectTransform": {"sizeDelta": [400, 400]}, "DorvoPopupwin": {"isModel": true},
            "Image": {}, "RectMask": {}, "DorvoScrollRect": {"content": "rows", "horizontal": false, "inertia": false},
            "children": [{"name": "rows", "RectTransform": {"sizeDelta": [400, 1200]}, "children": [
                {"name": "buy", "RectTransform": {"sizeDelta": [200, 80]}, "Image": {}, "Button": {},
                 "DorvoButton": {}}]}]})");
        Folders::set({content.path(), content.path(), content.path(), content.path()});
        Resources::source();
    }
    // The name may contain folders, which must exist already. An existing file is replaced, and
    // the temporary stream closes at the end of the statement, so the text is complete on disk
    // before anything reads it.
    void write(const std::string& name, const std::string& text) {
        std::ofstream(content / ("resources/" + name + ".template")) << text;
    }
    /// 600 units square.
    void window(const std::string& name, const std::string& settings) {
        // The settings are pasted as they are between the braces of DorvoPopupwin, so they must be
        // valid JSON members. An empty string gives "DorvoPopupwin": {} and leaves the defaults.
        write(name, R"({"name": ")" + name + R"(", "RectTransform": {"sizeDelta": [600, 600]}, "Image": {},
                       "DorvoPopupwin": {)" +
                        settings + "}}");
    }

    testing::TemporaryFolder content;
};

// The order of the base classes is essential. Windows is constructed first, so the files exist
// when UiTest is set up, and it is destroyed last, so the temporary folder outlives UiTest.
class PopupTest : public Windows, public testing::UiTest {
protected:
    PopupTest() {
        // Covers the whole screen of 640 by 1136, so a touch that misses every window still hits
        // something. touched() relies on that, as it uses the hit without a null check.
        box("ground", {0, 0, 640, 1136});
        auto note = [this](DorvoEvent& event) {
            // Each event is noted as its name, its data2 if there is one, and a space. A hide
            // event that carries 1 becomes "popupwinHideEvent1 ".
            events += event.name + (event.data2.isNone() ? "" : event.data2.toText()) + " ";
        };
        for (const char* name : {"popupwinShowEvent", "popupwinHideEvent", "showConfirmEvent", "hideConfirmEvent"})
            DorvoCore::game->addEventListener(name, note, "test");
    }
    static Ref<DorvoPopupwinData> request(const std::string& sign) {
        // "dialog" is no template name but the word that selects confirm data. Such data is
        // already marked isConfirm and keeps the sign it was made with; other requests use the
        // given sign as their class too.
        Ref<DorvoPopupwinData> made = sign == "dialog" ? create<DorvoConfirmWinData>() : create<DorvoPopupwinData>();
        if (!made->isConfirm) made->setPopSign(sign), made->popCls = sign;
        return made;
    }
    Ref<DorvoPopupwin> open(const Ref<DorvoPopupwinData>& asked) {
        manager->openPopupwin(asked);
        // Waits for the request to stop pending, not for a window to appear, so a failed load ends
        // the wait as well. The result is then null, which the tests for broken windows count on.
        EXPECT_TRUE(testing::framesUntil([&] { return !manager->isPending(asked->popSignTot()); }, 30));
        return manager->getPopupwin(asked->popSignTot());
    }
    Ref<DorvoPopupwin> open(const std::string& sign) { return open(request(sign)); }
    // Goes by popSignTot and not by the plain sign, because several dialogs with the same sign can
    // be open together.
    void close(const Ref<DorvoPopupwin>& window) { manager->closePopupwin(window->popData->popSignTot(), true); }
    /// What shows in a container, from the back.
    static std::string stack(const PopupLayers::Layer& layer) {
        // Inactive and dying children are left out, so a window that was just closed is gone from
        // the list at once. Names are cut at the first bracket, so "modal(Clone)" becomes "modal",
        // and a name without a bracket stays whole.
        std::string names;
        for (int i = 0; i < layer.container->getChildCount(); ++i) {
            const SceneObject& child = layer.container->getChild(i)->sceneObject();
            if (child.isActive() && !child.isDying()) names += child.name().substr(0, child.name().find('(')) + " ";
        }
        return names;
    }
    std::string windows() const { return stack(manager->layers().windows); }
    std::string dialogs() const { return stack(manager->layers().dialogs); }
    /// The window at a point, or else the name of what is there and of its parent.
    static std::string touched(Vector2 point) {
        Ref<SceneObject> hit = EventSystem::objectAt(point);
        if (DorvoPopupwin* window = hit->getAbove<DorvoPopupwin>()) return window->popData->popSignTot();
        return hit->transform().parent()->sceneObject().name() + "/" + hit->name();
    }
    // Empties the record as it returns it, so each call gives just the events since the one
    // before.
    std::string heard() { return std::exchange(events, {}); }

    const Ref<DorvoPopupwinManager> manager = DorvoPopupwinManager::Instance();
    // Screen points with y growing upwards. The two buttons lie at the same height, 124 units to
    // the right and left of the middle.
    const Vector2 middle{320, 568}, corner{10, 10}, okButton{444, 422}, noButton{196, 422};
    std::string events;
};

TEST_F(PopupTest, OnlyWhatIsOnTopCanBeTouchedInWhateverOrderTheyClose) {
    give("host", canvas->add<DorvoComponent>());
    lua(R"(function openWindow()
               local request = DorvoPopupwinData.New()
               request.popSign, request.popCls = 'modal', 'Modal'
               request.dataCallback = function(window) opened = window end
               host:openPopupwin(request)
           end
           function ask() question = DorvoConfirmWinData.New() host:openPopupwin(question) end)");
    for (bool dialogFirst : {true, false}) {
        // The second request has the same sign as the first and must not give a second window. The
        // events below show it: one popupwinShowEvent for the window, then popupwinShowEvent and
        // showConfirmEvent for the dialog.
        lua("openWindow() openWindow()");
        ASSERT_TRUE(testing::framesUntil([&] { return manager->checkOpenPopwin("modal"); }));
        EXPECT_EQ(touched(middle) + " " + touched(corner), "modal popwinContainer/Texture");
        EXPECT_EQ(lua("return opened.sortingOrder"), "100");
        const std::string dialog = lua("ask() return question.popSignTot");
        ASSERT_TRUE(testing::framesUntil([&] { return manager->checkOpenPopwin(dialog); }));
        EXPECT_EQ(touched({320, 300}), dialog);
        EXPECT_EQ(heard(), "popupwinShowEvent popupwinShowEvent showConfirmEvent ");

        lua("host:closePopupwin('" + (dialogFirst ? dialog : "modal") + "')");
        // One mask serves both containers. With the dialog closed it drops back behind the modal
        // window; with the modal window closed first it stays behind the dialog, and the list of
        // windows is empty.
        EXPECT_EQ(windows() + dialogs(), dialogFirst ? "Texture modal " : "Texture confirmWin ");
        frames(1);
        EXPECT_EQ(touched(middle), dialogFirst ? "modal" : dialog);
        lua("host:closePopupwin('" + (dialogFirst ? "modal" : dialog) + "')");
        frames(1);
        EXPECT_EQ(touched(middle), "canvas/ground");
        // The number in a hide event is how many windows remain open, so it runs from 1 to 0 in
        // either order. hideConfirmEvent directly follows the hide event of the dialog.
        EXPECT_EQ(heard(), dialogFirst ? "popupwinHideEvent1 hideConfirmEvent popupwinHideEvent0 "
                                       : "popupwinHideEvent1 popupwinHideEvent0 hideConfirmEvent ");
    }
}

TEST_F(PopupTest, ADialogLiesOverTheEffectsOfAWindowAndWhatIsInFrontOfThem) {
    // Takes two pixels: the middle, where the red square of "lively" lies, and a point 72 units
    // away. That is outside the square, which reaches 50 units from its centre, but still within
    // the window.
    auto shown = [&] {
        frames(2);
        Picture picture = Screen::picture();
        return std::pair(picture.at(320, 568), picture.at(320, 640));
    };
    open("dialog");
    // Serves as the reference. The same two pixels must come out when the dialog lies over
    // "lively", so nothing of its effects may shine through.
    const auto dialogAlone = shown();
    close(manager->getMaxConfirmPopId());
    open("lively");
    EXPECT_EQ(shown().first, Color32(255, 0, 0));
    EXPECT_NE(shown().second, Color32());
    EXPECT_EQ(manager->getPopupwin("lively")->getTransform()->find("buy")->sceneObject().rectTransform()->rect().width,
              100);
    EXPECT_EQ(touched(middle), "lively");
    const std::string dialog = open("dialog")->popData->popSignTot();
    EXPECT_EQ(shown(), dialogAlone);
    EXPECT_EQ(touched(middle), dialog);

    // The repair panel has to stay within reach while a dialog is open, or a player stuck at that
    // dialog could not get to it.
    GameMain::Instance()->panels.repairPanel->show(false);
    frames(2);
    EXPECT_TRUE(EventSystem::objectAt({598, 1094})->getAbove<GameuiPanel>()) << "the button of the repair panel";
}

TEST_F(PopupTest, WhatIsSolidInAWindowHidesNothingThatOpensOverIt) {
    // Hangs an opaque square of 100 units in front of its parent, at a local z of -30. Whatever
    // opens later has to cover it although the square stands forward in depth.
    auto putChest = [&](const SceneObject& below, Color32 color) {
        VertexList geometry;
        geometry.addRect({-50, -50, 100, 100}, color);
        Ref<SceneObject> chest = SceneObject::make("chest");
        chest->setLayer(LayerEnum::ui);
        Ref<MeshRenderer> renderer = chest->add<MeshRenderer>();
        renderer->setMesh(create<Mesh>());
        renderer->mesh()->setGeometry(geometry);
        renderer->setSharedMaterial(create<Material>(
            create<Shader>("solid", std::vector<Shader::Pass>{{{}, Shader::Blend::opaque, true, true}}, 2000)));
        chest->transform().setParent(Ref<Transform>(&below.transform()));
        chest->transform().setLocalPosition({0, 0, -30});
    };
    auto shown = [&] { return frames(2), Screen::picture().at(320, 568); };
    const Color32 red{255, 0, 0}, green{0, 255, 0}, white;
    putChest(*canvas, red);
    EXPECT_EQ(shown(), red);
    Ref<DorvoPopupwin> lower = open("plain");
    EXPECT_EQ(shown(), white);
    putChest(lower->sceneObject(), green);
    EXPECT_EQ(shown(), green);
    Ref<DorvoPopupwin> upper = open("small");
    EXPECT_EQ(shown(), white);
    close(upper);
    EXPECT_EQ(shown(), green);
    // Tips have a container of their own, and what is put there must cover solid content in a
    // window just as another window does.
    DorvoUITools::addChild(box("tip", {0, 0, 700, 1200}), manager->layers().tools.container->getTransform(), false);
    EXPECT_EQ(shown(), white);
}

TEST_F(PopupTest, AGamesOwnLoadingScreenLiesOverTheWindowsAndBelowTheDialogs) {
    Ref<SceneObject> loading = box("uiLoading(Clone)", {0, 0, 640, 1136}, DorvoUIRoot::Instance()->owner());
    open("plain");
    // Bringing the windows to the front must still leave them behind the loading screen.
    manager->movePopwinFront();
    EXPECT_EQ(touched(middle), "UI Root/uiLoading(Clone)");
    const std::string dialog = open("dialog")->popData->popSignTot();
    EXPECT_EQ(touched(middle), dialog);
    loading->destroyNow();
}

TEST_F(PopupTest, TheMaskFollowsTheLastModalWindowInViewAndMovesNoOther) {
    Ref<DorvoPopupwin> modal = open("modal"), small = open("small"), second = open("modal2");
    const Ref<DorvoPanel>& mask = manager->getModelTexture();
    EXPECT_EQ(windows(), "modal small Texture modal2 ");
    // The mask takes the order just below its window. The three windows have 100, 200 and 300, so
    // it gets 299 here, and 99 once it is back behind the first.
    EXPECT_EQ(mask->sortingOrder, 299);
    second->setLocalPosition(Vector3(5, 6, 0));
    // Hiding twice must equal hiding once, or the position saved for show() would be lost. The
    // hidden window remains an active child and is still listed, but the mask leaves it for the
    // modal window before it.
    second->hide(), second->hide();
    EXPECT_EQ(windows(), "Texture modal small modal2 ");
    second->show();
    EXPECT_EQ(windows(), "modal small Texture modal2 ");
    EXPECT_EQ(second->getLocalPosition(), Vector3(5, 6, 0));
    close(second);
    EXPECT_EQ(windows(), "Texture modal small ");
    EXPECT_EQ(mask->sortingOrder, 99);
    EXPECT_EQ(mask->alpha(), 0.5f);

    // With visibleChangeNoMove a hidden window drops out of the list altogether, while "modal2"
    // above stayed in it.
    Ref<DorvoPopupwin> still = open("still");
    still->hide();
    frames(2);
    EXPECT_EQ(windows(), "Texture modal small ");
    modal->sceneObject().destroy();
    frames(1);
    EXPECT_EQ(windows(), "small ") << "a window that ends without the manager is closed all the same";
    // The two are "small" and "still". A hidden window still counts as open.
    EXPECT_EQ(manager->getShowPopupTotal(), 2);

    Ref<DorvoPopupwin> dialog = open("dialog");
    // Opens while the dialog holds the mask, so the mask must find its way to this window when the
    // dialog closes.
    open("modal2");
    close(dialog);
    EXPECT_EQ(windows() + dialogs(), "small Texture modal2 ") << "it opened below the dialog";

    close(manager->getPopupwin("modal2"));
    dialog = open("dialog");
    dialog->hide();
    open("modal2");
    EXPECT_EQ(windows(), "small Texture modal2 ") << "the dialog is open, but covers nothing";
}

TEST_F(PopupTest, AWindowThatTakesNoClicksHasItsMaskWhileItShows) {
    Ref<DorvoPopupwin> still = open("still");
    // Taking clicks and being in view are separate matters: the mask goes by the second and must
    // keep catching touches beside the window.
    still->setEnabled(false);
    frames(2);
    EXPECT_EQ(touched(corner), "popwinContainer/Texture");
    still->hide();
    frames(2);
    EXPECT_EQ(windows(), "");
    still->show();
    frames(2);
    EXPECT_EQ(windows(), "Texture still ");
}

TEST_F(PopupTest, NoOrderComesAfterTheGreatest) {
    Ref<DorvoPopupwinData> topmost = request("plain");
    // The next window would normally get 100 more, which no longer fits in 32 bits. It has to stop
    // at the greatest value and not wrap round to a negative one, which would put it behind
    // everything.
    topmost->setSortOrder(INT32_MAX);
    open(topmost);
    EXPECT_EQ(open("small")->sortingOrder, INT32_MAX);
}

TEST_F(PopupTest, AWindowOpensWithTheSharedClip) {
    Ref<DorvoPopupwin> window = open("plain");
    give("window", window);
    // Playing the clip before it was added and adding it twice must both pass without a script
    // error, hence the empty result.
    EXPECT_EQ(lua("window:playAnim('popAnim') window:addAnim() window:addAnim() window:playAnim('popAnim')"), "");
    frames(1);
    EXPECT_NE(window->getScale(), Vector3(1));
    frames(10);
    EXPECT_EQ(window->getScale(), Vector3(1));
}

TEST_F(PopupTest, OrdersAndWindowsThatTakeTheWholeScreen) {
    Ref<DorvoPopupwinData> high = request("modal");
    high->setSortOrder(3000);
    Ref<DorvoPopupwin> full = open("full");
    std::vector<std::int32_t> orders{full->sortingOrder, open(high)->sortingOrder};
    orders.push_back(manager->getModelTexture()->sortingOrder);
    for (const char* sign : {"plain", "top", "small", "dialog", "dialog"}) orders.push_back(open(sign)->sortingOrder);
    // An ordinary window gets 100 more than the one before it: 3100 after 3000, and 5100 after the
    // top window's 5000. The mask has 2999, one below its window, and dialogs count separately
    // from 20100.
    EXPECT_EQ(orders, (std::vector<std::int32_t>{100, 3000, 2999, 3100, 5000, 5100, 20100, 20200}));

    // Hides "full" without closing it. It is still open, so it can come back further down when the
    // windows over it are gone.
    manager->hideAllFullscreenPop(manager->getPopupwin("plain"));
    EXPECT_FALSE(manager->checkOpenPopwin("full"));
    heard();
    manager->closeAllPopWins({"full"});
    // Closing several windows sends a single event. Its 3 stands for "full", which was excepted,
    // and the two dialogs, which this call leaves alone.
    EXPECT_EQ(heard(), "popupwinHideEvent3 ");
    close(manager->getMaxConfirmPopId()), close(manager->getMaxConfirmPopId());
    EXPECT_EQ(windows(), "full ") << "nothing covers it any more";
    open("dialog");
    // The template asks for a mask, yet the opened window reports none, so the mask stays behind
    // the dialog.
    EXPECT_FALSE(open("stage")->isModel);
    EXPECT_EQ(windows() + dialogs(), "stage Texture confirmWin ");
    EXPECT_EQ(DorvoPopupwinManager::have3DScenePopSign, "stage");
    EXPECT_EQ(open("top")->sortingOrder, 5100);
}

TEST_F(PopupTest, TheWindowWithA3DSceneComesBackWithTheOneAboveIt) {
    Ref<DorvoPopupwin> stage = open("stage"), modal = open("modal"), small = open("small");
    // Switched off behind the manager's back. Closing a window above must make the manager work
    // out again what is in view and switch this one on.
    stage->sceneObject().setActive(false);
    close(small);
    EXPECT_EQ(windows(), "stage Texture modal ");
    close(stage);
    EXPECT_EQ(DorvoPopupwinManager::have3DScenePopSign, "");
}

TEST_F(PopupTest, RandomOpeningsAndClosingsLeaveNothingBehind) {
    const std::string signs[] = {"plain", "modal", "modal2", "still", "top", "full", "stage", "dialog", "dialog"};
    const char* wanted = std::getenv("DORVO_REPEATS");
    std::vector<Ref<DorvoPopupwinData>> asked;
    // A fixed seed makes a failing run repeatable. DORVO_REPEATS sets a number of rounds other
    // than 100.
    Random::seed(7);
    for (int left = wanted ? std::atoi(wanted) : 100; left > 0; --left) {
        manager->openPopupwin(asked.emplace_back(request(signs[Random::whole(0, std::size(signs))])));
        frames(Random::whole(0, 3));
        // Closes each request that has finished loading with a chance of one in three, and drops
        // it from the list. The same sign may be listed twice, so some closings ask for a window
        // that is already gone.
        std::erase_if(asked, [&](const Ref<DorvoPopupwinData>& one) {
            if (Random::whole(0, 3) > 0 || manager->isPending(one->popSignTot())) return false;
            return manager->closePopupwin(one->popSignTot(), true), true;
        });
    }
    // The exchange leaves asked empty, and the old list dies with the loop. Otherwise its own
    // references would keep the data alive and spoil the count of living objects below.
    for (const Ref<DorvoPopupwinData>& one : std::exchange(asked, {})) {
        ASSERT_TRUE(testing::framesUntil([&] { return !manager->isPending(one->popSignTot()); }, 30));
        manager->closePopupwin(one->popSignTot(), true);
    }
    frames(300);
    EXPECT_EQ(manager->getShowPopupTotal(), 0);
    EXPECT_FALSE(manager->getTextureVisbile());
    // One child is what a container holds when it has no windows, so a second one would be a
    // window left behind.
    EXPECT_EQ(manager->layers().windows.container->getChildCount(), 1);
    EXPECT_EQ(manager->layers().dialogs.container->getChildCount(), 1);
    // Looks for objects that nothing shows any more but that are still held, for example by a
    // callback or a circle of references.
    for (const LivingCount& living : livingObjects())
        for (const char* name : {"PopupLoader", "DorvoPopupwinData", "DorvoConfirmWinData", "DorvoConfirmWin"})
            EXPECT_NE(living.className, name) << living.count << " are left";
}

TEST_F(PopupTest, ABrokenWindowIsLoggedLeavesNothingAndOpensOnceItIsRight) {
    // Replaces a good template with text that breaks off. At the end the good one is written
    // again, and the window must open, so a failure may not be remembered.
    write("damaged", "{\"name\": ");
    const std::pair<std::string, std::string> cases[] = {{"missing", "can't be loaded"},
                                                         {"damaged", "can't be loaded"},
                                                         {"", "can't be loaded"},
                                                         {"bare", "not add DorvoPopupwin"},
                                                         {"liar", "confirmWin error1"}};
    for (const auto& [sign, complaint] : cases) {
        EXPECT_FALSE(open(sign)) << sign;
        frames(2);
        EXPECT_NE(std::exchange(errors, "").find(complaint), std::string::npos) << sign;
        manager->closeAllPopWins();  // the window that shows the error
        EXPECT_EQ(windows(), "") << sign;
        EXPECT_EQ(manager->getShowPopupTotal(), 0) << sign;
    }
    window("damaged", "");
    EXPECT_TRUE(open("damaged"));
}

TEST_F(PopupTest, AtlasesComeFirstAndStayUntilTheLastWindowOfTheirClassHasClosed) {
    for (Platform::Kind platform : {Platform::Kind::windowsEditor, Platform::Kind::windowsPlayer}) {
        Platform::current = platform;
        std::vector<Ref<DorvoPopupwin>> both;
        for (int i = 0; i < 2; ++i) {
            Ref<DorvoPopupwinData> asked = request("dialog");
            asked->popAtlas = {"missingatlas", "iconsatlas"};
            // Runs when the window is handed over, and the atlas must be available by then. The
            // atlas that can't be found may hold up neither the other one nor the window.
            asked->dataCallback = [](const Ref<Object>&, ResTempData&) {
                EXPECT_TRUE(DorvoThemeManager::getAtlas("iconsatlas"));
            };
            both.push_back(open(asked));
            ASSERT_TRUE(both.back());
        }
        std::int32_t held = DorvoGameCache::getTotalInScene("ConfirmWin");
        EXPECT_GE(held, 2);
        close(both[0]);
        // Both dialogs share the class ConfirmWin, and what was loaded is held under that name.
        // The first closing must release nothing, and the last one everything.
        EXPECT_EQ(DorvoGameCache::getTotalInScene("ConfirmWin"), held);
        close(both[1]);
        EXPECT_EQ(DorvoGameCache::getTotalInScene("ConfirmWin"), 0);
        errors.clear();
    }
}

TEST_F(PopupTest, AButtonLoadsItsAtlasAndTriesAgainAfterAFailure) {
    Ref<DorvoButton> buy = open("shop")->findDorvoChild<DorvoButton>("rows/buy");
    buy->setSource("missingatlas.button");
    // A failed load clears the source. If the name stayed, the button would seem to have its
    // picture already.
    EXPECT_TRUE(testing::framesUntil([&] { return !buy->source(); }));
    buy->setSource("iconsatlas.button");
    EXPECT_TRUE(testing::framesUntil([&] { return buy->normalSprite() != nullptr; }));
    errors.clear();
}

TEST_F(PopupTest, APreloadedWindowIsUsedOnceAndInTheRightContainer) {
    lua("ready = 0 BackCachePopLua = {loadPopEnd = function() ready = ready + 1 end}");
    auto preload = [&](const char* count) {
        manager->cachePopwin(request("dialog"));
        return testing::framesUntil([&] { return lua("return ready") == count; });
    };
    // Two copies are loaded in advance, and the script's counter tells when each is ready. Neither
    // may show up among the windows.
    ASSERT_TRUE(preload("1") && preload("2"));
    EXPECT_EQ(windows(), "");
    manager->openPopupwin(request("dialog"));
    // No frame has run since the request, so the window can only have come from the preloaded
    // copies. The next request must get a different object.
    Ref<DorvoPopupwin> first = manager->getMaxConfirmPopId();
    ASSERT_TRUE(first) << "at once";
    EXPECT_NE(open("dialog"), first);
    EXPECT_EQ(dialogs(), "Texture confirmWin confirmWin ");
    EXPECT_EQ(manager->layers().windows.container->getChildCount(), 1);
    ASSERT_TRUE(preload("3"));
    close(first);
    EXPECT_TRUE(manager->takePreloaded(first->popData->popSign()));
}

TEST_F(PopupTest, ABrokenWindowThatWasPreloadedIsLetGo) {
    lua("BackCachePopLua = {loadPopEnd = function() ready = true end}");
    manager->cachePopwin(request("bare"));
    ASSERT_TRUE(testing::framesUntil([&] { return lua("return ready") == "True"; }));
    // Preloading succeeds, because the missing component is noticed only on opening. The refused
    // opening then has to give up what the cache held, or it would stay loaded.
    ASSERT_EQ(DorvoGameCache::getTotalInScene("cache"), 1);
    EXPECT_FALSE(open("bare"));
    EXPECT_EQ(DorvoGameCache::getTotalInScene("cache"), 0);
    errors.clear();
}

TEST_F(PopupTest, CellsOfAClosedWindowGoOneASecond) {
    Ref<DorvoPopupwin> window = open("plain");
    std::vector<Ref<DorvoComponent>> cells;
    // The cells are children of the window but must outlive it: once registered with the manager
    // they are disposed of one by one, not all in the frame in which the window closes.
    for (int i = 0; i < 3; ++i)
        manager->addPopCache("plain", cells.emplace_back(box("cell", {}, window->owner())->add<DorvoComponent>()));
    close(window);
    // The counts assume 30 frames a second. After 29 the first cell is still there, and 30 frames
    // after it goes the second has gone too, but not the third.
    frames(29);
    ASSERT_TRUE(cells[0] && !cells[0]->isDispose);
    ASSERT_TRUE(testing::framesUntil([&] { return cells[0]->isDispose; }));
    frames(30);
    EXPECT_TRUE(cells[1]->isDispose && !cells[2]->isDispose);
}

TEST_F(PopupTest, AButtonInAListIsTappedAndDraggingItScrolls) {
    Ref<DorvoPopupwin> shop = open("shop");
    Ref<DorvoButton> buy = shop->findDorvoChild<DorvoButton>("rows/buy");
    EXPECT_TRUE(DorvoUITools::isInPopwin(buy->owner()));
    give("buy", buy);
    lua("clicks = 0 buy:addEventListener('onClickEvent', function() clicks = clicks + 1 end)");
    click(middle);
    EXPECT_EQ(lua("return clicks"), "1");
    // Pressed on the button but released 268 units below it, so this is no click and the counter
    // stays at 1.
    settle(), press(middle), release({320, 300});
    frames(30);
    Ref<RectTransform> rows = shop->sceneObject().get<ScrollRect>()->content();
    // The press before may have scrolled the list, so it is put back to 0 to measure the next drag
    // alone. That one covers 100 units and must move the rows by more than 70.
    rows->setAnchoredPosition(Vector2(0));
    settle(), drag(middle, {320, 668}), release({320, 668});
    EXPECT_GT(rows->anchoredPosition().y, 70);
    EXPECT_EQ(lua("return clicks"), "1");
    EXPECT_EQ(buy->getScale(), Vector3(1));
}

TEST_F(PopupTest, ADialogAsksItsOpenerWhetherToClose) {
    lua("log = '' LuaDataProxy = {callFunc_confirm = function(id, argument) log = log .. id .. argument end}");
    Ref<DorvoConfirmWinData> asked = create<DorvoConfirmWinData>();
    int refusals = 2;
    // Refuses while the count is above 0: the two clicks see 2 and 1, and both leave the dialog
    // open. The count is then 0, so the same call agrees later, in the dialog with one button.
    asked->okBtnClickCall = [&](const Value&) { return refusals-- == 0; };
    asked->noBtnClickProxyId = 12;
    asked->noBtnArgs = "no";
    Ref<DorvoPopupwin> dialog = open(asked);
    click(okButton), click(okButton);
    EXPECT_TRUE(dialog);
    click(noButton);
    // The reference turns false when its window is destroyed, so it tells directly whether the
    // dialog has closed.
    EXPECT_FALSE(dialog);
    EXPECT_EQ(lua("return log"), "12no");

    asked->btnType = 1;
    dialog = open(asked);
    click({100, 422});
    EXPECT_TRUE(dialog) << "the refusing button isn't there";
    click({320, 422});
    EXPECT_FALSE(dialog);
}

TEST_F(PopupTest, ADialogThatLacksPartsDoesNotLockThePlayerIn) {
    Ref<DorvoPopupwinData> asked = request("dialog");
    // Keeps the data of a dialog but swaps its template for the one that lacks parts.
    asked->setPopSign("confirmWinWithOneButton");
    Ref<DorvoPopupwin> dialog = open(asked);
    EXPECT_NE(std::exchange(errors, "").find("the dialog has no txtTitle"), std::string::npos);
    click(middle);
    EXPECT_FALSE(dialog) << "the button that it has works";

    // With a single button the dialog needs okBtn2, which this template lacks. It is refused
    // outright, since an open dialog without a working button would block the game.
    as<DorvoConfirmWinData>(asked)->btnType = 1;
    EXPECT_FALSE(open(asked)) << "nothing could close it";
    EXPECT_NE(std::exchange(errors, "").find("the dialog has no okBtn2"), std::string::npos);
    EXPECT_EQ(dialogs(), "");
}

TEST_F(PopupTest, DialogsLookRight) {
    const std::string apology = "The list of updates can't be read. Check the network and try again. ";
    const struct {
        std::string picture, title, info, ok, no;
    } cases[] = {{"dialog_short", "提示", "发现新内容 12.5 MB，现在下载吗？", "下载", "退出"},
                 {"dialog_long", "", apology + apology + apology + apology, "Try again in a little while", ""}};
    for (const auto& [picture, title, info, ok, no] : cases) {
        Ref<DorvoConfirmWinData> asked = create<DorvoConfirmWinData>();
        asked->title_label = title, asked->info = info, asked->okBtn_label = ok, asked->noBtn_label = no;
        // An empty label for the second button gives 1, the dialog with one button; otherwise it
        // is 0 and both are shown.
        asked->btnType = no.empty();
        Ref<DorvoPopupwin> dialog = open(asked);
        EXPECT_TRUE(testing::screenLooksLike(picture));
        close(dialog);
        frames(1);
    }
}

// Adds what is needed for a logged error to open a window by itself: the player platform, logging
// switched on and the log callback registered.
class ErrorWindowTest : public PopupTest {
protected:
    ErrorWindowTest() {
        Platform::current = Platform::Kind::windowsPlayer;
        DorvoDebug::enabled = DorvoDebug::luaSetLogEnabled = true;
        WriteLog::registerLogCallback(true);
    }
    const std::string sign = "popwin/sh/gameErrorPopwin";
};

TEST_F(ErrorWindowTest, AnErrorShowsOnceAndIsClickedAway) {
    log::error("衣柜 wardrobe.lua:12: attempt to index field 'dress' (a nil value) <b>");
    // Comes while the window for the first error is still loading. It must not open a second one,
    // so a single click below is enough to leave none.
    log::error("another");
    ASSERT_TRUE(testing::framesUntil([&] { return manager->checkOpenPopwin(sign); }));
    frames(2);
    EXPECT_TRUE(testing::screenLooksLike("game_error"));
    click({320, 232});
    frames(5);
    EXPECT_EQ(manager->getShowPopupTotal(), 0);
    EXPECT_FALSE(manager->getTextureVisbile());
    errors.clear();
}

TEST_F(ErrorWindowTest, ItsOwnFailureDoesNotOpenItAgain) {
    // The failed load logs an error itself, which could ask for the same window again without end.
    // After the log is cleared, 30 quiet frames show that no such loop runs, and a later error
    // must still open the repaired window.
    write(sign, "{");
    log::error("first");
    ASSERT_TRUE(testing::framesUntil([&] { return errors.find("can't be loaded") != std::string::npos; }));
    frames(5);
    errors.clear();
    frames(30);
    EXPECT_EQ(errors, "");
    window(sign, "");
    log::error("second");
    EXPECT_TRUE(testing::framesUntil([&] { return manager->checkOpenPopwin(sign); }));
    errors.clear();
}

TEST_F(PopupTest, ARegionUsesTheCommonWindowsThatItHasNoCopyOf) {
    lua("DorvoLuaIO.setResV('cn/')");
    for (Platform::Kind platform : {Platform::Kind::windowsPlayer, Platform::Kind::windowsEditor}) {
        Platform::current = platform;
        // The dialog and the error window have no regional copy and fall back to the common
        // template, yet keep a sign that starts with "cn/". "cn/small" has its own, recognised by
        // isTop.
        for (const char* sign : {"dialog", "cn/popwin/sh/gameErrorPopwin", "cn/small"}) {
            Ref<DorvoPopupwin> window = open(sign);
            ASSERT_TRUE(window) << sign;
            EXPECT_TRUE(window->popData->popSign().starts_with("cn/"));
            EXPECT_TRUE(window->isTop || sign != std::string("cn/small")) << "its own comes first";
            close(window);
        }
    }
    lua("BackCachePopLua = {loadPopEnd = function() ready = true end}");
    manager->cachePopwin(request("dialog"));
    ASSERT_TRUE(testing::framesUntil([&] { return lua("return ready") == "True"; }));
    // The copy is kept under the regional sign even though the template came from the common
    // folder, so it must be looked up that way.
    EXPECT_TRUE(manager->takePreloaded("cn/gui/global/confirmWin"));
}

TEST_F(PopupTest, AScriptThatGaveAProxyIdIsHandedItsWindow) {
    give("host", canvas->add<DorvoComponent>());
    EXPECT_EQ(lua(R"(LuaDataProxy = LuaDataProxy or {}
        function LuaDataProxy.callFunc_loadPop(id, window, loaded) told = id .. window.name .. loaded.scene end
        local request = DorvoPopupwinData.New()
        request.popSign, request.popCls, request.dataProxyId = 'modal', 'Modal', 7
        host:openPopupwin(request))"),
              "");
    ASSERT_TRUE(testing::framesUntil([&] { return manager->checkOpenPopwin("modal"); }));
    // The script gets the id 7, the window with its full object name, and the load data, whose
    // scene is the class of the request.
    EXPECT_EQ(lua("return told"), "7modal(Clone)Modal");
}

TEST_F(PopupTest, ALoaderThatGivesUpLeavesNoWindowPending) {
    testing::HttpServer server;
    // At 100 bytes a second the 100,000 bytes would take about 1000 seconds, so the loader is sure
    // to give up first.
    server.answer("/late.resbundle", {.body = testing::noise(100'000), .bytesPerSecond = 100});
    DorvoEngConfig::targetFrameRate = 1;  // the loaders count their minute in frames
    Ref<DorvoPopupwinData> asked = request("modal");
    asked->popAtlas = {server.url("/late.resbundle")};
    Platform::current = Platform::Kind::windowsPlayer;
    manager->openPopupwin(asked);
    // At one frame a second a minute is 60 frames. After 50 the loader is still waiting, and after
    // 70 it has given up and the window opens.
    frames(50);
    EXPECT_TRUE(manager->isPending("modal"));
    frames(20);
    EXPECT_TRUE(manager->checkOpenPopwin("modal")) << "without its atlas";
    errors.clear();
}

}  // namespace
}  // namespace dorvo
