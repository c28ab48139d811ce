/*
 * Checks where a resource is taken from and what a script hears of it: the app's own resources,
 * loose files, packages, downloaded updates, the external folder and a server. The constructor
 * defines a Lua function that fills a request, starts a loader and adds each answer to the global
 * heard; load() calls it, waits and gives back that string. One comparison thus covers the
 * content, the kind and the number of answers. Many tests run the same steps over pictures,
 * sounds, texts and templates, and call forget() where an entry in the registry would hide a new
 * load. Finer cases use ask() of the base class and look at the loader itself.
 */
#include <gtest/gtest.h>

#include "../../tools/packing/Writers.h"
#include "LoadTest.h"
#include "base/Crc32.h"
#include "base/DES.h"
#include "base/StringUtils.h"
#include "config/CacheFolder.h"
#include "config/DorvoCore.h"
#include "config/DorvoEngConfig.h"
#include "config/DorvoServices.h"
#include "config/DorvoVer.h"
#include "engine/assets/TextAsset.h"
#include "engine/data/Zip.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Shader.h"
#include "engine/platform/Platform.h"
#include "engine/time/Clock.h"
#include "resources/holders/PlotAssets.h"
#include "resources/holders/SharedAssets.h"
#include "script/ClassUtils.h"
#include "services/DorvoLuaUtil.h"
#include "ui/atlases/DorvoThemeManager.h"
#include "update/UpdateVerControl.h"

namespace dorvo::testing {
namespace {

/// Loads as a script does, and says what it has heard.
class SourcesTest : public LoadTest {
protected:
    // A kind of resource with a sample of it. shown is what a script hears after a good load: the
    // width of a picture, the number of samples of a sound, the words of a text or the name of a
    // template's copy.
    struct Kind {
        std::string name, content, shown;
        std::int32_t type;
    };

    // A request with an assetId goes to a DorvoAssetLoader, any other to a DorvoLoader. Answers
    // are added to heard and don't replace it, so a picture that is answered twice shows as "77"
    // and not as "7". The numbers 1, 2 and 4 in the script have to agree with Sceneobject_t,
    // Texture2D_t and AudioClip_t.
    SourcesTest() {
        EXPECT_EQ(lua(R"(
            function ask(fields)
                local request = ResTempData.New()
                request.scene = "ui"
                for name, value in pairs(fields) do request[name] = value end
                local loader = fields.assetId and DorvoAssetLoader.New() or DorvoLoader.New()
                heard = ""
                loader:addEventListener("onErrorEvent", function() heard = heard .. "error" end)
                loader:addEventListener("onCompleteEvent", function(event)
                    local kind, asset = request.type, fields.assetId and event.data
                    heard = heard .. (kind == 1 and asset.name or kind == 2 and (asset or loader:getTexture()).width
                        or kind == 4 and (asset or loader:getAudio()).samples or loader:getText())
                end)
                loader:load(request)
            end)"),
                  "");
    }

    // The text in more is pasted into the Lua table, so it can set any field of the request, as
    // "async = false" does. If it is empty a comma is left at the end, which Lua allows. Templates
    // are asked for by the name 'thing', because the script reads their name from the asset of the
    // event.
    std::string load(const Kind& kind, const std::string& url, const std::string& more = "") {
        const std::string named = kind.type == Type::Sceneobject_t ? ", assetId = 'thing'" : "";
        EXPECT_EQ(lua("ask{url = '" + url + "', type = " + std::to_string(kind.type) + named + ", " + more + "}"), "");
        framesUntil([&] { return !lua("return heard").empty(); }, 30);
        // Some frames more, in which a second answer would still be heard.
        frames(3);
        return lua("return heard");
    }

    void forget() { ResManager::removeByScene("ui"); }
    // The asset lies under assets/ in its package, for example assets/thing.png.
    std::string packed(const Kind& kind) { return package({{"assets/" + kind.name, kind.content}}); }

    // Tests pick from these by index, so the order matters: 0 is the picture, 1 the sound, 2 the
    // text and 3 the template.
    const std::vector<Kind> kinds{{"thing.png", picture(7), "7", Type::Texture2D_t},
                                  {"thing.ogg", sound(90), "90", Type::AudioClip_t},
                                  {"thing.txt", "words", "words", Type::TextAsset_t},
                                  {"thing.template", model("thing"), "thing(Clone)", Type::Sceneobject_t}};
};

// Each kind is loaded over frames and at once. A path that doesn't exist must be one error for
// each kind and leave no entry behind.
TEST_F(SourcesTest, TheAppHasBuiltInResources) {
    for (const char* how : {"userResourcesLoad = true", "userResourcesLoad = true, async = false"}) {
        // load() still asks for 'thing', but the template that the path names is what comes.
        EXPECT_EQ(load(kinds[3], "dressup/card", how), "card(Clone)");
        // atoi() makes 0 of "error", so a failed load doesn't pass for a width.
        EXPECT_GT(std::atoi(load(kinds[0], "dressup/cat.png", how).c_str()), 10);
        EXPECT_TRUE(load(kinds[2], "config/AppConfig", how).starts_with("<"));
        forget();
        for (const Kind& kind : kinds) EXPECT_EQ(load(kind, "no/such", how), "error") << kind.name;
        EXPECT_EQ(entries(), 0u);
    }
}

// A failure must not be remembered: the same path is tried without a file, with half of one and
// with the whole.
TEST_F(SourcesTest, FilesAndPackagesFailOnceAndLoadAtTheNextTry) {
    for (Platform::Kind platform : {Platform::Kind::windowsEditor, Platform::Kind::windowsPlayer}) {
        Platform::current = platform;
        for (const Kind& kind : kinds) {
            for (const char* how : {"", "async = false", "async = false, immLoad = true"}) {
                SCOPED_TRACE(kind.name + " " + how);
                // The frame number gives each round a path of its own, as every load lets frames
                // pass. No entry of an earlier round can answer.
                const std::string path = folder / (std::to_string(Clock::frame()) + ".resbundle"), whole = packed(kind);
                EXPECT_EQ(load(kind, path, how), "error");
                Files::write(path, whole.substr(0, whole.size() / 2));
                EXPECT_EQ(load(kind, path, how), "error");
                Files::write(path, whole);
                EXPECT_EQ(load(kind, path, how), kind.shown);
                EXPECT_EQ(load(kind, path, how), kind.shown) << "from the registry";
            }
            // The rest is about loose files, and a template comes only in a package here.
            if (kind.type == Type::Sceneobject_t) continue;
            Files::remove(folder / kind.name);
            EXPECT_EQ(load(kind, folder / kind.name), "error") << kind.name;
            // A text that is cut short is still a text, so only pictures and sounds can be seen to
            // be broken.
            if (kind.type != Type::TextAsset_t) {
                EXPECT_EQ(load(kind, file(kind.name, kind.content.substr(0, 20))), "error");
            }
            EXPECT_EQ(load(kind, file(kind.name, kind.content)), kind.shown);
            forget();
        }
    }
}

// A loader that takes assets out of packages must also accept a file that is itself the asset,
// whether the request names an asset or not.
TEST_F(SourcesTest, AnAssetMayBeAFileOfItsOwn) {
    for (const Kind& kind : kinds) {
        if (kind.type == Type::Sceneobject_t) continue;
        const std::string path = file(kind.name, kind.content);
        for (const char* how : {"assetId = 'thing'", "assetId = 'thing', async = false"}) {
            if (kind.type == Type::TextAsset_t) continue;
            EXPECT_EQ(load(kind, path, how), kind.shown) << kind.name << " " << how;
            forget();
        }
        // No asset is named here, so the type of the request alone decides the class of what
        // comes.
        const Asked asked = ask<DorvoAssetLoader>(request(path, kind.type));
        ASSERT_EQ(asked.end(), "ok") << kind.name;
        EXPECT_EQ(asked.asset()->classInfo().name, ClassUtils::getEngObjType(kind.type).name);
        forget();
    }
}

// Each name is written once with a picture and once with a sound in it. The type of the request
// decides how the file is read, so a picture in ring.wav has to load as well.
TEST_F(SourcesTest, OnADesktopAFileIsWhatIsAskedForWhateverItsEnding) {
    for (Platform::Kind platform : {Platform::Kind::windowsEditor, Platform::Kind::windowsPlayer}) {
        Platform::current = platform;
        for (const char* name : {"face.jpeg", "FACE.JPG", "ring.wav", "bare"}) {
            for (const Kind& kind : {kinds[0], kinds[1]}) {
                SCOPED_TRACE(name);
                const std::string path = file(name, kind.content);
                for (const char* how : {"", "async = false", "assetId = 'thing'"}) {
                    EXPECT_EQ(load(kind, path, how), kind.shown) << how;
                    // The next way uses the same path, and would otherwise be answered from the
                    // registry instead of the file.
                    forget();
                }
                EXPECT_EQ(load(kind, "file://" + path), kind.shown);
                forget();
                // The file is there but holds neither a picture nor a sound, so its name must not
                // save it.
                EXPECT_EQ(load(kind, file(name, "neither")), "error");
            }
        }
    }
    Platform::current = Platform::Kind::windowsEditor;
    EXPECT_GT(std::atoi(load(kinds[0], "dressup/cat").c_str()), 10) << "built in";
}

// note() writes the scene of the request and that of its copy. A new request gives "nilnil", and
// so it is after "" and after nil, even though "shop" was set before. The last line also needs
// poolSign and atlas to be strings, as joining a nil is an error in Lua.
TEST_F(SourcesTest, AScriptSeesThatANewRequestHasNoScene) {
    EXPECT_EQ(lua(R"(
        local request, seen = ResTempData.New(), ""
        local function note() seen = seen .. tostring(request.scene) .. tostring(request:createCopyData().scene) .. " " end
        note()
        for _, scene in ipairs{"shop", ""} do request.scene = scene note() end
        request.scene = "shop"
        request.scene = nil
        note()
        return seen .. request.poolSign .. request.atlas)"),
              "nilnil shopshop nilnil nilnil ");
}

// Resources from a downloaded update are found by the short url that a script uses for the app's
// own: "later2" leads to /res/ui/later2.resbundle.
TEST_F(SourcesTest, ADownloadedPackageComesBeforeTheApp) {
    // Only the first 40 bytes of a package. The update has this file, so it is found, but it can't
    // be opened and has to end as an error.
    packing::NamedFiles files{{"/res/ui/cut.resbundle", packed(kinds[3]).substr(0, 40)}};
    for (const Kind& kind : kinds)
        for (const char* name : {"later", "now"})
            files.push_back({"/res/ui/" + (name + std::to_string(kind.type)) + ".resbundle", packed(kind)});
    Platform::current = Platform::Kind::android;
    UpdateVerControl::parserPath(file("1.pkg", std::string(view(packing::package(files)))), false, false, false);

    for (const Kind& kind : kinds) {
        EXPECT_EQ(load(kind, "later" + std::to_string(kind.type), "userResourcesLoad = true"), kind.shown);
        EXPECT_EQ(load(kind, "now" + std::to_string(kind.type), "async = false"), kind.shown);
        EXPECT_EQ(load(kind, "cut"), "error");
    }
    DorvoServices::ui = folder.path();  // a phone's own resources are packages too
    file("icons/hero.resbundle", packed(kinds[0]));
    // Neither the capitals nor the ending count: both names lead to icons/hero.resbundle.
    for (const char* name : {"Icons/Hero.png", "Icons/Hero.JPEG"}) {
        EXPECT_EQ(load(kinds[0], name, "userResourcesLoad = true"), "7") << name;
        forget();
    }
    file("icons/door.resbundle", packed(kinds[3]));
    EXPECT_EQ(load(kinds[3], "Icons/Door.template", "userResourcesLoad = true"), kinds[3].shown);
    Platform::current = Platform::Kind::windowsEditor;
}

// An address in the app's folder is looked up in the external folder first, under the same
// relative path. The content tells which was taken: the app's file starts with "<", the external
// one says "words".
TEST_F(SourcesTest, AnExternalFileComesBeforeTheAppsOwn) {
    DorvoDebug::isEditor = false;
    for (Platform::Kind platform : {Platform::Kind::windowsPlayer, Platform::Kind::android, Platform::Kind::iphone}) {
        Platform::current = platform;
        // Cleared so that getGamePathURL() works the folder out for the platform just set and
        // doesn't give back that of the round before.
        DorvoServices::PathURL.clear();  // each platform names its own folder, as at its start
        DorvoServices::PathURL = StringUtils::remove2Line(DorvoServices::getGamePathURL());
        const std::string app = DorvoServices::PathURL, external = CacheFolder::path + "/external/";
        SCOPED_TRACE(app);
        const std::string own = "resources/config/AppConfig.xml";
        EXPECT_TRUE(load(kinds[2], app + own).starts_with("<"));
        forget();
        Files::write(external + own, "words");
        // The external file is there by now, but checkURLBool = false turns the look at it off, so
        // the app's own still comes.
        EXPECT_TRUE(load(kinds[2], app + own, "checkURLBool = false").starts_with("<"));
        // The url stays the same, so the next load would otherwise be answered with the app's text
        // from the registry.
        forget();
        EXPECT_EQ(load(kinds[2], app + own), "words");
        for (const Kind& kind : kinds) {
            const bool isPacked = kind.type == Type::Sceneobject_t;
            const std::string name = isPacked ? "res/thing.resbundle" : "res/" + kind.name;
            Files::write(external + name, isPacked ? packed(kind) : kind.content);
            EXPECT_EQ(load(kind, app + name), kind.shown) << name;
        }
        forget();
        // The next platform begins by expecting the app's own file, which an external one left
        // here would hide.
        Files::remove(external);
    }
    Platform::current = Platform::Kind::windowsEditor;
}

TEST_F(SourcesTest, AnAddressFromAnotherPlayerLeadsOutOfNoFolder) {
    const std::string& cache = CacheFolder::path;
    Files::createFolder(cache + "/img");
    for (Platform::Kind platform : {Platform::Kind::windowsEditor, Platform::Kind::windowsPlayer}) {
        Platform::current = platform;
        for (const Kind& kind : {kinds[0], kinds[1], kinds[2]}) {
            // The file outside really exists, so the error can't come from a missing file.
            Files::write(cache + "/../" + kind.name, kind.content);
            Files::write(cache + "/" + kind.name, kind.content);
            EXPECT_EQ(load(kind, cache + "/img/../../" + kind.name), "error") << kind.name;
            EXPECT_EQ(load(kind, cache + "/img/../" + kind.name), kind.shown);
        }
        EXPECT_EQ(load(kinds[2], "/www.!/assets/../run"), "error");
        forget();
    }
    Platform::current = Platform::Kind::windowsEditor;
}

// Components of a template refer to other assets of its package by name, and in the copy these
// must be real objects.
TEST_F(SourcesTest, WhatATemplateCarriesAlongComesWithItsCopy) {
    const std::string holder = R"({"name": "thing", "PlotAssets": {"plots": ["one.txt"]}, "SharedAssets": {
        "img_paths": ["icons/a", "icons/b"], "textures": ["a.png", "b.png"], "gos": ["hat.template"],
        "materials": ["Painter/RT"], "shaders": ["Painter/RT"]}})";
    const std::string content = package({{"thing.template", holder},
                                         {"one.txt", "words"},
                                         {"a.png", picture(3)},
                                         {"b.png", picture(4)},
                                         {"hat.template", model("hat")}});
    const Asked asked = ask<DorvoAssetLoader>(request(file("a.resbundle", content), Type::Sceneobject_t, "thing"));
    ASSERT_EQ(asked.end(), "ok");
    const Ref<SceneObject> copy = as<SceneObject>(asked.asset());
    EXPECT_EQ(copy->get<PlotAssets>()->plots.at(0)->text(), "words");
    const Ref<SharedAssets> shared = copy->get<SharedAssets>();
    // The pictures can be looked up by path only after parser(). Paths and textures then belong
    // together by their index: "icons/b" is the second path, so it gives b.png with a width of 4.
    // The key has "res/" before the path, and without it nothing is found.
    EXPECT_FALSE(shared->getTexture("res/icons/b"));
    shared->parser();
    EXPECT_EQ(shared->getTexture("res/icons/b")->width(), 4);
    EXPECT_FALSE(shared->getTexture("icons/b"));
    EXPECT_EQ(shared->gos.at(0)->name(), "hat");
    // Both name "Painter/RT" and must end at the same shader object.
    EXPECT_EQ(shared->materials.at(0)->shader(), shared->shaders.at(0));
}

// Three lists that scripts fill: resources that have a version for the region, those that outlive
// their scene, and those that aren't loaded at all.
TEST_F(SourcesTest, TheListsOfTheScriptsTurnARequestAside) {
    DorvoVer::res_v = "tw/";
    EXPECT_EQ(
        lua("DorvoLoader.addResLang('story') DorvoLoader.addKeepCacheRes('story') DorvoLoader.addNoLoaderRes('/ad.')"),
        "");
    // Only the region's file is written, while the request names res/bundle/story.txt. The text
    // can therefore only come by way of "tw/".
    file("res/tw/bundle/story.txt", "in the region's words");
    const Asked story = ask(request(folder / "res/bundle/story.txt", Type::TextAsset_t, "", "town"));
    EXPECT_EQ(story.plain()->getText(), "in the region's words");
    // "story" is on the list of what is kept, so its loader must not be disposed of with the
    // scene, which the last line checks.
    ResManager::removeByScene("town");
    // A refused request hears neither success nor error. Only the first path matches the "/ad." of
    // the list; the other two are refused without being on it.
    for (const char* refused : {"x/ad.txt", "x/.resbundle", "x/resbundle/a.txt"})
        EXPECT_EQ(*ask(request(refused, Type::TextAsset_t)).heard, "") << refused;
    EXPECT_EQ(ResLoadScene::getTotalInScene("ui"), 1);
    EXPECT_FALSE(story.loader->isDispose);
}

// The server sends the picture as it is, and the loader scrambles what it writes to the disk. The
// file alone is therefore an error, and it loads again only with the same fields in the request.
TEST_F(SourcesTest, AScrambledPictureIsKeptSoAndShownRight) {
    server.answer("/a.png", {picture(9)});
    const std::string scrambled = "isCompress2 = true, imgSizeW = 4, imgSizeH = 4";
    EXPECT_EQ(load(kinds[0], server.url("/a.png"), scrambled + ", clientURL = '" + (folder / "a.png") + "'"), "9");
    EXPECT_EQ(load(kinds[0], folder / "a.png"), "error");
    EXPECT_EQ(load(kinds[0], folder / "a.png", scrambled), "9");
}

// The name is given as "BagAtlas" and asked for as "bagatlas", so capitals don't count. Two
// requests share the atlas, and it is known until their scene is removed.
TEST_F(SourcesTest, AnAtlasIsKnownFromItsLoadToItsRelease) {
    const std::string path =
        file("bag.resbundle",
             package({{"bagatlas.template", R"({"name": "bagatlas", "UIAtlas": {"atlasName": "bagatlas"}})"}}));
    Ref<ResTempData> atlas = request(path, Type::Sceneobject_t, "", "bag");
    atlas->setAtlas("BagAtlas");
    const Asked first = ask(atlas), second = ask(atlas);
    EXPECT_EQ(first.end() + second.end(), "okok");
    EXPECT_TRUE(DorvoThemeManager::containerAtlas("bagatlas"));
    ResManager::removeByScene("bag");
    EXPECT_FALSE(DorvoThemeManager::containerAtlas("bagatlas"));
}

// Each fault must be heard once and leave nothing on the disk, and a good answer from the same
// address must then load.
TEST_F(SourcesTest, ABadAnswerIsOneErrorAndLeavesNoFile) {
    std::vector<Kind> all = kinds;
    all.push_back({"photo.jpeg", std::string(view(Picture(7, 2).toJpeg())), "7", Type::Texture2D_t});
    // "memory" gives no place on the disk, "file" and "worker" do, and "worker" also sets
    // load_flag2.
    for (const std::string way : {"memory", "file", "worker"}) {
        DorvoLoader::load_flag2 = way == "worker";
        for (const Kind& kind : all) {
            const bool isPacked = kind.type == Type::Sceneobject_t;
            // Packages are tried only without a place on the disk.
            if (isPacked && way != "memory") continue;
            const std::string path = "/" + way + (isPacked ? "/thing.resbundle" : "/" + kind.name);
            const std::string content = isPacked ? packed(kind) : kind.content;
            const std::string how = way == "memory" ? "" : "clientURL = '" + (folder / (way + "/" + kind.name)) + "'";
            // The error page carries the right content, so only its status tells that it is none.
            // With the login page it is the other way round: no bad status is set, and the content
            // has to give it away.
            const std::map<std::string, HttpAnswer> faults{{"missing", {.status = 404}},
                                                           {"cut off", {.body = content, .breakAfter = 3}},
                                                           {"error page", {.body = content, .status = 500}},
                                                           {"login page", {.body = loginPage}}};
            for (const auto& [fault, answer] : faults) {
                SCOPED_TRACE(path + ": " + fault);
                server.answer(path, answer);
                EXPECT_EQ(load(kind, server.url(path), how), "error");
                // No folder at all is as good as an empty one: what counts is that no part of a
                // file stays.
                EXPECT_TRUE(!Files::isFolder(folder / way) || Files::list(folder / way).empty());
            }
            server.answer(path, {content});
            EXPECT_EQ(load(kind, server.url(path), how), kind.shown) << path;
            // remove() tells whether there was a file, so this also checks that a good load has
            // written one whenever a place was given.
            EXPECT_EQ(Files::remove(folder / (way + "/" + kind.name)), way != "memory");
        }
    }
}

// Any content would pass for a text, so the login page has to be recognised as such. The second
// try shows that its failure isn't kept.
TEST_F(SourcesTest, ALoginPageIsNoScriptEither) {
    server.answerInTurn("/a.lua", {{loginPage}, {"return 1"}});
    EXPECT_EQ(load(kinds[2], server.url("/a.lua")), "error");
    EXPECT_EQ(load(kinds[2], server.url("/a.lua")), "return 1");
}

// Even if the request wants no more than a file, a text must be heard with its words.
TEST_F(SourcesTest, AWorkerThatOnlyDownloadsATextHandsItOver) {
    DorvoLoader::load_flag2 = true;
    server.answer("/a.txt", {"words"});
    const std::string how = "onlyDownload = true, clientURL = '" + (folder / "a.txt") + "'";
    EXPECT_EQ(load(kinds[2], server.url("/a.txt"), how), "words");
}

// The first two loads end by loadTimeout, well before the server answers after its delay of 60.
// The other two are timed by frames.
TEST_F(SourcesTest, ASilentServerIsAnError) {
    DorvoLoader::loadTimeout = 1;
    for (const char* path : {"/a.png", "/a.txt", "/a.resbundle"}) server.answer(path, {.body = "late", .delay = 60});
    EXPECT_EQ(load(kinds[0], server.url("/a.png"), "clientURL = '" + (folder / "a.png") + "'"), "error");
    EXPECT_EQ(load(kinds[2], server.url("/a.txt")), "error");

    // These have no limit but the loader's own minute, which goes on in a pause.
    Asked plain = ask(request(server.url("/a.resbundle"), Type::Sceneobject_t));
    bool hasGivenUp = false;
    plain.plain()->onGiveUp = [&] { hasGivenUp = true; };
    Asked asset = ask<DorvoAssetLoader>(request(server.url("/a.resbundle"), Type::Sceneobject_t, "thing"));
    // At one frame a second, frames stand for seconds: 58 are still below the minute, and 4 more
    // make 62, which is past it.
    DorvoEngConfig::targetFrameRate = 1;
    frames(58);
    EXPECT_FALSE(hasGivenUp);
    frames(4);
    EXPECT_TRUE(hasGivenUp && plain.loader->isDispose);
    // Giving up is silent for the listeners of both loaders; only onGiveUp tells of it.
    EXPECT_EQ(*plain.heard + *asset.heard, "");
    // The loader of the named asset goes on for a second minute, 62 + 62 = 124 frames in all,
    // before it reports the error.
    frames(62);
    EXPECT_EQ(*asset.heard, "error");
}

// For this type the file at clientURL is the result, so a success has to mean that it lies there
// with the right checksum.
TEST_F(SourcesTest, AFileThatIsTheResultMustBeThereAndRight) {
    server.answer("/a.pkg", {"content"});
    const std::string crc = std::to_string(Tolvane::CRC32::GetCRC32({'c', 'o', 'n', 't', 'e', 'n', 't'}));
    auto download = [&](const std::string& place, const std::string& crc) {
        Ref<ResTempData> wanted = request(server.url("/a.pkg"), Type::Object_t);
        wanted->clientURL = folder / place;
        wanted->crc = crc;
        return ask(wanted);
    };
    EXPECT_EQ(download("a.pkg", "1").end(), "error");
    EXPECT_FALSE(Files::exists(folder / "a.pkg"));
    // With a file of that name in the way the folder can't be made. The checksum is right this
    // time, so it is the writing that has to fail.
    file("blocked", "a file, where a folder is needed");
    EXPECT_EQ(download("blocked/a.pkg", crc).end(), "error");

    // All three start before any is waited for. Two want the same place and one another, and both
    // places must have the whole file in the end.
    const Asked first = download("a.pkg", crc), same = download("a.pkg", crc), elsewhere = download("b.pkg", crc);
    for (const Asked& asked : {first, same, elsewhere}) EXPECT_EQ(asked.end(), "ok");
    EXPECT_EQ(Files::readText(folder / "a.pkg") + Files::readText(folder / "b.pkg"), "contentcontent");
    // Read without waiting: the file is in place and fits its checksum, so the answer comes at
    // once.
    EXPECT_EQ(*download("b.pkg", crc).heard, "ok");
    // Six downloads have been asked for up to here, but only four went to the server.
    EXPECT_EQ(server.questions().size(), 4u);
    // With the file gone, the registry alone must not answer, and the file has to be brought
    // again.
    Files::remove(folder / "b.pkg");
    EXPECT_EQ(download("b.pkg", crc).end(), "ok");
    EXPECT_TRUE(Files::exists(folder / "b.pkg"));
}

// A wrong password is an error that the next try with the right one must not inherit. Without
// unziptoCache the place decides what becomes of a local archive.
TEST_F(SourcesTest, AnArchiveIsUnzippedOrCopiedAndAnsweredOnce) {
    const std::string archive(view(packing::scriptArchive({{"ui/Login.lua", "return 1"}}, "word")));
    server.answer("/lua.zip", {archive});
    Ref<ResTempData> scripts = request(server.url("/lua.zip"), Type::Object_t);
    scripts->unziptoCache = true;
    scripts->Password = "wrong";
    EXPECT_EQ(ask(scripts).end(), "error");
    scripts->Password = "word";
    const Asked unzipped = ask(scripts);
    EXPECT_EQ(unzipped.end(), "ok");
    ASSERT_TRUE(unzipped.loader->resData()->data.as<Dictionary>());
    EXPECT_EQ(unzipped.loader->resData()->data.as<Dictionary>()->entries.size(), 1u);

    ZipWriter plain;
    plain.add("a.txt", "words");
    Ref<ResTempData> local = request(file("a.zip", std::string(view(plain.finish()))), Type::Object_t);
    // "out" has no ending, so it becomes a folder with the unpacked file; "copy.zip" receives the
    // archive byte for byte.
    for (const char* place : {"out", "copy.zip"}) {
        local->clientURL = folder / place;
        EXPECT_EQ(ask(local).end(), "ok") << place;
    }
    EXPECT_EQ(Files::list(folder / "out").size(), 1u);
    EXPECT_EQ(Files::read(folder / "copy.zip"), Files::read(folder / "a.zip"));
}

TEST_F(SourcesTest, CipheredAndCompressedTextsArriveReadable) {
    // The key has 8 characters because a DES key is 8 bytes long. The words hold characters of
    // several bytes, so a mistake between bytes and characters would show.
    const std::string words = "words 文字", key = "secret12";
    const std::string ciphered(view(DES(Bytes(key.begin(), key.end())).encrypt(Bytes(words.begin(), words.end()))));
    const std::string how = "isCompress4 = true, compgress4_key = '" + key + "'";
    server.answer("/ciphered.txt", {ciphered});
    EXPECT_EQ(load(kinds[2], server.url("/ciphered.txt"), how), words);
    EXPECT_EQ(load(kinds[2], file("ciphered.txt", ciphered), how), words);
    // Here the text is compressed inside its package, so it has to be unpacked twice: from the
    // package, and then by isCompress.
    const std::string packed = file("texts.resbundle", package({{"assets/thing.txt", DorvoLuaUtil::Compress(words)}}));
    EXPECT_EQ(load(kinds[2], packed, "assetId = 'thing', isCompress = true"), words);
}

// getSceneObjectFromBundle() gives its copy back within the call, with no events, so Lua can read
// the name directly.
TEST_F(SourcesTest, ATemplateIsCopiedAtOnceFromTheAppOrFromADownloadedPackage) {
    lua(R"(function copy(path)
               local made = DorvoLoader.New():getSceneObjectFromBundle(path)
               return made and made.name or "none"
           end)");
    EXPECT_EQ(lua("return copy('dressup/card') .. copy('no/such')"), "card(Clone)none");
    // The region's card.resbundle holds the template "thing" on purpose. The name of the copy then
    // tells the source: "card(Clone)" is the app's, "thing(Clone)" the one from the update.
    const Bytes update = packing::package(
        {{"/res/ui/gui/thing.resbundle", packed(kinds[3])}, {"/res/ui/tw/dressup/card.resbundle", packed(kinds[3])}});
    Platform::current = Platform::Kind::android;
    DorvoDebug::isEditor = false;
    UpdateVerControl::parserPath(file("1.pkg", std::string(view(update))), false, false, false);
    // The same path is copied twice in a row, so the second copy must also succeed after the
    // package has been used once.
    EXPECT_EQ(lua("return copy('gui/Thing') .. copy('gui/Thing') .. copy('no/such')"), "thing(Clone)thing(Clone)none");
    DorvoVer::res_v = "tw/";
    EXPECT_EQ(lua("return copy('dressup/card')"), "thing(Clone)") << "the region's own";
    Platform::current = Platform::Kind::windowsPlayer;  // which has only what is built in
    EXPECT_EQ(lua("return copy('dressup/card')"), "card(Clone)");
    Platform::current = Platform::Kind::windowsEditor;
}

// The field scene in more replaces the "ui" that ask() sets first, so the two pictures belong to
// different scenes and only one entry may go.
TEST_F(SourcesTest, AWindowsResourcesGoWithItAndNoOthers) {
    ResManager::registerScene("shop");
    EXPECT_EQ(load(kinds[0], file("mine.png", picture(7)), "scene = 'shop'"), "7");
    EXPECT_EQ(load(kinds[0], file("other.png", picture(8))), "8");
    const std::size_t before = entries();
    EXPECT_EQ(lua("DorvoGameCache.removeByPopup('shop', true)"), "");
    EXPECT_EQ(entries(), before - 1);
}

// With loadResoucesFromAB set, "icons/thing" is looked for in the package as
// assets/gui/resources/icons/thing.png. What the package lacks is an error, even though the app
// has it, unless the request sets forceUserResouces.
TEST_F(SourcesTest, APackageMayStandInForTheBuiltInResources) {
    const std::string all = package({{"assets/gui/resources/icons/thing.png", kinds[0].content},
                                     {"assets/gui/resources/gui/thing.template", kinds[3].content}});
    ResManager::setResoucesAB(AssetPackage::open(file("resources.resbundle", all)));
    DorvoCore::loadResoucesFromAB = true;
    EXPECT_EQ(load(kinds[0], "icons/thing", "userResourcesLoad = true"), kinds[0].shown);
    EXPECT_EQ(load(kinds[3], "gui/thing", "userResourcesLoad = true, async = false"), kinds[3].shown);
    EXPECT_EQ(load(kinds[3], "dressup/card", "userResourcesLoad = true"), "error");
    forget();
    EXPECT_EQ(load(kinds[3], "dressup/card", "userResourcesLoad = true, forceUserResouces = true"), "card(Clone)");
}

// Here the file was scrambled beforehand by DorvoLuaUtil, and the request gives no size for the
// picture.
TEST_F(SourcesTest, AScrambledPictureLoadsWhenTheRequestSaysSo) {
    Bytes bytes(kinds[0].content.begin(), kinds[0].content.end());
    const std::string path = file("scrambled.png", std::string(view(DorvoLuaUtil::compressBytes(bytes))));
    EXPECT_EQ(load(kinds[0], path), "error");
    EXPECT_EQ(load(kinds[0], path, "isCompress2 = true"), kinds[0].shown);
}

// A picture and a text are loaded into the same scene, and removing by type must take just the one
// entry of the text.
TEST_F(SourcesTest, OneTypeIsRemovedAndTheOthersStay) {
    for (const Kind& kind : {kinds[0], kinds[2]}) EXPECT_EQ(load(kind, file(kind.name, kind.content)), kind.shown);
    const std::size_t before = entries();
    EXPECT_EQ(lua("ResManager.removeByType(" + std::to_string(Type::TextAsset_t) + ") ResManager.disposeNow()"), "");
    EXPECT_EQ(entries(), before - 1);
}

}  // namespace
}  // namespace dorvo::testing
