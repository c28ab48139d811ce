/*
 * Checks when loaded pictures, atlases, sounds and windows are let go, and when they have to stay.
 * The fixture poses as a phone that finds its packages in the test folder; tests write packages
 * there, show them through widgets bound to "shop" or "home", close a scene and then step the
 * countdowns by hand. Widgets of different kinds are wrapped alike, so that one sequence of steps
 * can run over them. What is left is judged by the texture that a widget still shows and by the
 * number of entries in the registry.
 */
#include <gtest/gtest.h>

#include "LoadTest.h"
#include "config/DorvoServices.h"
#include "config/DorvoVer.h"
#include "effects/motions/DorvoMotion.h"
#include "effects/motions/UISpriteAnimation.h"
#include "engine/platform/Platform.h"
#include "engine/sound/SoundSource.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/controls/Button.h"
#include "media/DorvoSound.h"
#include "resources/DorvoGameCache.h"
#include "scene/scenery/TemplateLightmapData.h"
#include "services/DorvoLuaIO.h"
#include "ui/atlases/GuiStatistics.h"
#include "ui/popups/DorvoPopupwin.h"
#include "ui/popups/DorvoPopupwinManager.h"
#include "ui/widgets/DorvoButton.h"
#include "ui/widgets/images/DorvoImage.h"

namespace dorvo::testing {
namespace {

/// A phone, whose resources are packages: what they brought is destroyed when their scenes have gone. "shop" is the
/// window that loads first, "home" the one of the widgets that must not turn white.
class ReleaseTest : public LoadTest {
protected:
    // A relative source such as "ui/iconsatlas" is found because the ui service points at the test
    // folder, where addAtlas() and file() put their packages.
    ReleaseTest() {
        for (const char* scene : {"shop", "home"}) ResManager::registerScene(scene);
        Platform::current = Platform::Kind::android;
        DorvoDebug::isEditor = false;
        DorvoServices::ui = folder.path();
        ResManager::laterDisposeResBool = true;
    }
    // The platform is global and outlives the fixture, so it goes back to the editor for the tests
    // that follow in the same process.
    ~ReleaseTest() override { Platform::current = Platform::Kind::windowsEditor; }

    // Writes a package whose template is named after the last part of the path: "cn/ui/iconsatlas"
    // gives cn/ui/iconsatlas.resbundle with iconsatlas.template in it. A path without a slash is
    // its own name, since npos + 1 is 0.
    void addAtlas(const std::string& path) {
        const std::string name = path.substr(path.rfind('/') + 1);
        const std::string atlas = R"({"name": ")" + name + R"(", "UIAtlas": {"atlasName": ")" + name +
                                  R"(", "sprites": ["star.png", "gem.png"]}})";
        file(path + ".resbundle",
             package({{name + ".template", atlas}, {"star.png", picture(3)}, {"gem.png", picture(4)}}));
    }

    /// A widget that shows one picture of a source.
    struct Shown {
        std::string kind;
        std::function<void(const std::string&)> show;
        std::function<Ref<Texture>()> texture;
        // A load may need some frames, so this lets them run until the texture has come. It is
        // false if the limit is reached first.
        bool isThere() const {
            return framesUntil([&] { return texture() != nullptr; }, 10);
        }
    };
    // The fold adds the parts from left to right and the widget last, so the parts are on the
    // object by the time the widget joins them.
    template <class Widget, class... Parts>
    Ref<Widget> widget() {
        Ref<SceneObject> object = SceneObject::makeRect("widget", canvas->rectTransform());
        (object->add<Parts>(), ...);
        return object->add<Widget>();
    }
    // Reads the picture from the Image and not from the widget, so a widget that keeps its source
    // but has lost its texture counts as empty. An Image without a sprite gives null.
    static Ref<Texture> textureOf(const Ref<DorvoComponent>& widget) {
        const Ref<Sprite> sprite = widget->sceneObject().template get<Image>()->sprite();
        return sprite ? sprite->texture() : nullptr;
    }
    // The scene is set before any source can be given. Both functions hold the widget, so it lives
    // as long as the result or a copy of it.
    Shown image(const std::string& scene) {
        Ref<DorvoImage> made = widget<DorvoImage, Image>();
        made->loadBindScene = scene;
        return {"image", [made](const std::string& source) { made->setSource(source); },
                [made] { return textureOf(made); }};
    }
    Shown button(const std::string& scene) {
        Ref<DorvoButton> made = widget<DorvoButton, Image, Button>();
        made->loadBindScene = scene;
        return {"button", [made](const std::string& source) { made->setSource(source); },
                [made] { return textureOf(made); }};
    }
    // A motion takes a request instead of a source. "ui/iconsatlas.gem" is cut at its last dot to
    // the url "ui/iconsatlas", and what follows the last slash, "iconsatlas", becomes the atlas.
    // The name of the sprite is dropped.
    Shown motion(const std::string& scene) {
        Ref<DorvoMotion> made = widget<DorvoMotion, Image, UISpriteAnimation>();
        auto show = [made, scene](const std::string& source) {
            Ref<ResTempData> wanted = request(source.substr(0, source.rfind('.')), Type::Sceneobject_t, "", scene);
            wanted->setAtlas(wanted->url.substr(wanted->url.rfind('/') + 1));
            made->loadFromChat(wanted);
        };
        return {"motion", show, [made] { return textureOf(made); }};
    }

    // There is no Image here that textureOf() could read, so the widget itself is asked for its
    // texture.
    Shown rawImage(const std::string& scene) {
        Ref<DorvoImage> made = widget<DorvoImage, RawImage>();
        made->loadBindScene = scene;
        return {"raw image", [made](const std::string& source) { made->setSource(source); },
                [made] { return made->getTexture(); }};
    }
    // The order is the same for each scene, so the widgets of two calls can be paired by their
    // index.
    std::vector<Shown> oneOfEach(const std::string& scene) {
        return {image(scene), button(scene), motion(scene), rawImage(scene)};
    }

    // The widgets stay alive when their scene is closed, so a test can still look at what they
    // show and give them a source again.
    static void close(const std::string& window) { DorvoGameCache::removeByPopup(window, false); }
    /// More than any countdown of entries and packages takes.
    static void passTime(int steps = 600) {
        // The steps are driven directly and not by frames. Tests pass a smaller number to stop
        // while a countdown is still running.
        for (int step = 0; step < steps; ++step) ResManager::resUpdate();
    }
};

// "shop" brings the atlas and the widget of "home" joins it. Closing "shop" must leave the picture
// to the widget, and closing "home" must end it.
TEST_F(ReleaseTest, AWidgetKeepsThePictureThatAnotherWindowHasLoaded) {
    const struct {
        std::string region, loaded, named;
    } cases[] = {{"", "ui/iconsatlas.gem", "ui/iconsatlas.gem"},
                 {"", "ui/iconsatlas.gem", "iconsatlas.gem"},
                 {"cn/", "ui/iconsatlas.gem", "ui/iconsatlas.gem"}};
    for (const auto& one : cases) {
        DorvoVer::res_v = one.region;
        // The package lies in the region's folder but the sources don't say so: for "cn/" the file
        // is cn/ui/iconsatlas.resbundle, while the widgets ask for "ui/iconsatlas.gem".
        addAtlas(one.region + "ui/iconsatlas");
        for (const Shown& shown : {image("home"), button("home"), motion("home")}) {
            SCOPED_TRACE(shown.kind + " " + one.region + one.named);
            const Shown first = image("shop");
            first.show(one.loaded);
            // The atlas has to be there before the second widget asks, since no package is written
            // under the bare name "iconsatlas".
            ASSERT_TRUE(first.isThere());
            shown.show(one.named);
            ASSERT_TRUE(shown.isThere());
            close("shop");
            passTime();
            EXPECT_TRUE(shown.texture());
            close("home");
            passTime();
            EXPECT_FALSE(shown.texture()) << "nobody holds it any more";
            // An entry that stayed would be found by the next round, which then wouldn't test a
            // load of its own.
            EXPECT_EQ(entries(), 0u);
        }
    }
}

// A widget that is given the source it already has must not take this for no change: its hold has
// gone with the scene, so it has to take a new one, or load again if nothing is left.
TEST_F(ReleaseTest, ASourceThatIsGivenAgainShowsAgainOrIsHeldAnew) {
    addAtlas("ui/iconsatlas");
    file("icons/hero.resbundle", package({{"hero.png", picture(7)}}));
    const std::vector<Shown> all = oneOfEach("home"), others = oneOfEach("shop");
    for (std::size_t i = 0; i < all.size(); ++i) {
        const Shown &shown = all[i], &other = others[i];
        SCOPED_TRACE(shown.kind);
        // The raw image shows a picture from a package of its own, the others a sprite of an
        // atlas.
        const std::string source = shown.kind == "raw image" ? "icons/hero" : "ui/iconsatlas.gem";
        other.show(source);  // it does the loading
        shown.show(source);
        ASSERT_TRUE(shown.isThere());

        close("home"), close("shop");
        // After 100 steps the countdown is still running. The 600 that follow would bring it to
        // its end if giving the source again had not stopped it.
        passTime(100);
        shown.show(source);
        passTime();
        EXPECT_TRUE(shown.texture()) << "its countdown had begun";

        for (int steps : {190, 600}) {  // the entry has gone and its package not yet, and both
            close("home");
            passTime(steps);
            shown.show(source);
            EXPECT_TRUE(shown.isThere()) << steps;
            // A picture can come back without being held. Only a full countdown shows the
            // difference.
            passTime();
            EXPECT_TRUE(shown.texture()) << steps;
        }
        close("home");
        passTime();
    }
}

// The listener removes the entry while it is being answered and asks for the same url at once, for
// another scene. The removal must not take the new request's result with it.
TEST_F(ReleaseTest, WhatIsAskedForAgainInsideTheAnswerStays) {
    file("icons/hero.resbundle", package({{"hero.png", picture(7)}}));
    Asked again;
    const Asked first = ask(request("icons/hero", Type::Texture2D_t, "", "shop"));
    first.loader->addEventListener(DorvoEventEnum::onCompleteEvent, [&](DorvoEvent&) {
        ResManager::removeFromCache(first.loader->resData(), true);
        again = ask(request("icons/hero", Type::Texture2D_t, "", "home"));
    });
    ASSERT_EQ(first.end() + again.end(), "okok");
    passTime();
    EXPECT_TRUE(again.plain()->getTexture());
}

// The four atlases go the same way through load, closing, countdown and disposeNow(), and only
// "plainatlas" may go. Nothing is done here for "commonatlas", which stays by its name.
TEST_F(ReleaseTest, CommonAtlasesAndThoseWithExtraHoldsStayForTheWholeRun) {
    for (const char* name : {"commonatlas", "namedatlas", "heldatlas", "plainatlas"}) {
        addAtlas(std::string("ui/") + name);
        const Shown shown = image("shop");
        shown.show(std::string("ui/") + name + ".gem");
        ASSERT_TRUE(shown.isThere());
        if (std::string(name) == "namedatlas") GuiStatistics::addCommonAtlas(name);
        // This count is set by hand, with no widget behind it, so nothing in the test gives it
        // back.
        if (std::string(name) == "heldatlas") GuiStatistics::getAtlas(name)->ref_total = 1;
        close("shop");
        passTime();
        ResManager::disposeNow();
        EXPECT_EQ(bool(shown.texture()), std::string(name) != "plainatlas") << name;
    }
}

// Two motions share an atlas and one of them unloads it; then two copies of a scene, one after the
// other, use the same lightmap.
TEST_F(ReleaseTest, WhatOneGivesBackStaysWithTheOthers) {
    addAtlas("ui/iconsatlas");
    const Shown faces[] = {motion("home"), motion("home")};
    for (const Shown& face : faces) {
        // With nothing after the dot, the url is still "ui/iconsatlas".
        face.show("ui/iconsatlas.");
        ASSERT_TRUE(face.isThere());
    }
    // The front one is faces[0], as the widgets were hung under the canvas in that order. It is
    // unloaded directly, because closing "home" would take the picture from both.
    as<DorvoMotion>(canvas->getBelow<DorvoMotion>(true).front())->UnloadAsset();
    EXPECT_FALSE(faces[0].texture());
    EXPECT_TRUE(faces[1].texture());

    const std::string town = R"({"name": "town", "TemplateLightmapData": {"lightmapTexs": ["light.png"]}})";
    file("scenes/town.resbundle", package({{"town.template", town}, {"light.png", picture(5)}}));
    // If dispose() destroyed the texture itself instead of giving back a hold, the copy of the
    // second visit would have an empty lightmap.
    for (int visit = 0; visit < 2; ++visit) {
        const Asked asked = ask<DorvoAssetLoader>(request("scenes/town", Type::Sceneobject_t, "town", "home"));
        ASSERT_EQ(asked.end(), "ok");
        const Ref<SceneObject> copy = as<SceneObject>(asked.asset());
        // This is a bare pointer into the copy, so it is of no use after destroyNow().
        TemplateLightmapData* lightmaps = copy->get<TemplateLightmapData>();
        ASSERT_TRUE(lightmaps->lightmapTexs && lightmaps->lightmapTexs->at(0)) << visit;
        lightmaps->dispose();
        copy->destroyNow();
    }
}

// Two windows made from one package are closed in either order, with one or both of them made
// ahead. The first closing must leave the picture to the other window, the second must leave no
// entry.
TEST_F(ReleaseTest, AWindowMadeAheadKeepsItsPictureUntilItCloses) {
    file("win/offer.resbundle", package({{"offer.template", R"({"name": "offer", "RectTransform": {},
                                              "RawImage": {"texture": "back.png"}, "DorvoPopupwin": {}})"},
                                         {"back.png", picture(3)}}));
    lua("made = 0 BackCachePopLua = {loadPopEnd = function() made = made + 1 end}");
    const Ref<DorvoPopupwinManager> manager = DorvoPopupwinManager::Instance();
    // The windows share the sign "win/offer", and popTot tells them apart. popSignTot() is the key
    // by which the manager is asked for each.
    auto open = [&](std::int32_t number, const std::string& popCls, bool isMadeAhead) {
        Ref<DorvoPopupwinData> asked = create<DorvoPopupwinData>();
        asked->setPopSign("win/offer");
        asked->popCls = popCls;
        asked->popTot = number;
        // The count starts anew for each window, so "1" means that this one has been made ahead.
        // Without that "0" is expected, which holds at once.
        lua("made = 0");
        if (isMadeAhead) manager->cachePopwin(asked);
        EXPECT_TRUE(framesUntil([&] { return lua("return made") == (isMadeAhead ? "1" : "0"); }, 10));
        manager->openPopupwin(asked);
        EXPECT_TRUE(framesUntil([&] { return !manager->isPending(asked->popSignTot()); }, 10));
        return manager->getPopupwin(asked->popSignTot());
    };
    for (const char* secondClass : {"Offer", "Other"}) {
        // Two bits: 1 makes the first window ahead, 2 the second and 3 both. With 2, ahead & 1 is
        // 0 and ahead & 2 is 2, so only the second is made ahead.
        for (int ahead : {1, 2, 3}) {
            for (bool upperFirst : {true, false}) {
                SCOPED_TRACE(secondClass + std::to_string(ahead) + (upperFirst ? " upper first" : " lower first"));
                Ref<DorvoPopupwin> left = open(1, "Offer", ahead & 1), closing = open(2, secondClass, ahead & 2);
                ASSERT_TRUE(left && closing);
                if (!upperFirst) std::swap(left, closing);
                // The reference points into the window that is closed last, and it isn't read
                // after that.
                const RawImage& shown = *left->sceneObject().get<RawImage>();
                manager->_closePopupwin(closing, true);
                passTime();
                EXPECT_TRUE(shown.texture());
                manager->_closePopupwin(left, true);
                passTime();
                EXPECT_EQ(entries(), 0u);
            }
        }
    }
}

// The same player is given the same url after its scene has closed: at once, after 190 steps and
// after 600. Each time it has to play and to hold its clip anew.
TEST_F(ReleaseTest, ASoundPlaysAgainAfterItsSceneHasGone) {
    for (const char* name : {"tone", "drum"})
        file(std::string("sounds/") + name + ".resbundle", package({{std::string(name) + ".ogg", sound(8000)}}));
    Ref<DorvoSound> player = DorvoLuaIO::addAudioSource();
    // Stopping first makes sure that isPlaying() speaks of this load and not of the one before.
    auto plays = [&](const std::string& url) {
        player->stop();
        Ref<ResTempData> wanted = request(url, Type::AudioClip_t, "", "sound");
        wanted->soundLoop = false;
        player->load(wanted);
        EXPECT_TRUE(framesUntil([&] { return !player->_isLoading; }, 10));
        return player->audioSc->isPlaying();
    };
    // One url comes without an ending and one with it, though both packages are named without:
    // sounds/tone.resbundle and sounds/drum.resbundle.
    for (const char* url : {"sounds/tone", "sounds/drum.ogg"}) {
        SCOPED_TRACE(url);
        EXPECT_TRUE(plays(url));
        EXPECT_EQ(player->getURL(), url);
        EXPECT_TRUE(plays(url)) << "at once";
        for (int steps : {0, 190, 600}) {
            close("sound");
            passTime(steps);
            EXPECT_TRUE(plays(url)) << steps;
            passTime();
            EXPECT_TRUE(player->getAudioClip()) << "it is held again";
        }
    }
}

}  // namespace
}  // namespace dorvo::testing
