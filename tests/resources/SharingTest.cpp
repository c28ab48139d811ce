/*
 * Checks that requests for the same url don't spoil each other's results when they differ in type,
 * in caching, in unpacking or in whether they want bytes or text. ask() starts a load and end()
 * waits for its answer, so two calls of ask() before the first end() make both requests wait on
 * one load, while an end() in between lets the second meet a finished entry. Reading heard without
 * end() shows what was answered at once. Where rounds use the same url again, the scene is usually
 * emptied between them, so that each begins with a load.
 */
#include <gtest/gtest.h>

#include "../../tools/packing/Writers.h"
#include "LoadTest.h"
#include "base/Crc32.h"
#include "engine/assets/TextAsset.h"
#include "engine/data/Zip.h"
#include "engine/platform/Platform.h"

namespace dorvo::testing {
namespace {

/// Requests that meet in one entry of the registry, but don't want the same of it.
class SharingTest : public LoadTest {
protected:
    // moveToPhone() is called in the middle of tests, and a failed assertion may end one early, so
    // the platform is put back here and not in the tests.
    ~SharingTest() override { Platform::current = Platform::Kind::windowsEditor; }
    static void moveToPhone() {
        Platform::current = Platform::Kind::android;
        DorvoDebug::isEditor = false;
    }
    // Requests made without a scene are booked under "ui", so this removes them.
    static void forget() { ResManager::removeByScene("ui"); }
};

TEST_F(SharingTest, ATextThatStaysBytesReachesEverybodyAsItCame) {
    // The length is given because the text has a zero byte in it: 3 bytes of byte order mark, 5
    // letters, the zero and 0xFF make 10. The last byte is not valid UTF-8, so any pass through a
    // text conversion could show.
    const std::string raw("\xEF\xBB\xBFwords\0\xFF", 10);
    for (const char* path : {"/a.txt", "/a.lua", "/kept.txt"}) server.answer(path, {raw});
    for (bool isOnPhone : {false, true}) {
        if (isOnPhone) moveToPhone();
        for (const std::string& url :
             {file("a.txt", raw), server.url("/a.txt"), server.url("/a.lua"), server.url("/kept.txt")}) {
            SCOPED_TRACE(url);
            Ref<ResTempData> wanted = request(url, Type::TextAsset_t);
            if (url.ends_with("kept.txt")) wanted->clientURL = folder / "kept.txt";
            wanted->isCompress3 = true;
            // All three wait together. The request that is made in the loop below comes when the
            // load is done, so it is answered by the finished entry.
            const Asked first = ask(wanted), second = ask(wanted), named = ask<DorvoAssetLoader>(wanted);
            ASSERT_EQ(first.end() + second.end() + named.end(), "okokok");
            for (const Asked& asked : {first, second, ask(wanted)}) EXPECT_EQ(view(asked.plain()->getBytes()), raw);
            EXPECT_EQ(view(as<TextAsset>(named.asset())->bytes()), raw);

            // The same url is now wanted as text. The entry that kept bytes must give it without
            // the byte order mark, or the text would not start with "words".
            wanted->isCompress3 = false;
            const Asked text = ask(wanted);
            EXPECT_EQ(text.end(), "ok");
            EXPECT_TRUE(text.plain()->getText().starts_with("words"));
            forget();
        }
    }
}

// The server gives a picture of width 3 first and one of width 4 next, so the width tells which
// download an answer came from.
TEST_F(SharingTest, WhatIsNotCachedGoesToThoseWhoWaitAndIsTheirsToKeep) {
    server.answerInTurn("/a.png", {{picture(3)}, {picture(4)}});
    Ref<ResTempData> wanted = request(server.url("/a.png"), Type::Texture2D_t);
    wanted->isCache = false;
    // Both ask before there is an answer, so they share the first download. With one of its own,
    // the second would get a width of 4.
    const Asked first = ask(wanted), waiting = ask(wanted);
    ASSERT_EQ(first.end() + waiting.end(), "okok");
    EXPECT_EQ(waiting.plain()->getTexture()->width(), 3);
    const Asked later = ask(wanted);
    ASSERT_EQ(later.end(), "ok");
    const Ref<Texture2D> kept = later.plain()->getTexture();
    // The texture was never the registry's, so removing the scene must not destroy it.
    forget();
    ASSERT_TRUE(kept);
    EXPECT_EQ(kept->width(), 4);

    for (bool async : {true, false}) {
        const std::string content = package({{"a.template", model("a")}, {"b.template", model("b")}});
        wanted = request(file(async ? "later.resbundle" : "now.resbundle", content), Type::Sceneobject_t);
        wanted->isCache = false;
        wanted->async = async;
        // Both names are taken from the same file. As nothing is cached, the second name needs the
        // package to open again after the first has finished with it.
        for (const std::string name : {"a", "b"}) {
            wanted->assetId = name;
            // The list is built before the loop runs, so both loaders have started when the first
            // is waited for.
            for (const Asked& asked : {ask<DorvoAssetLoader>(wanted), ask<DorvoAssetLoader>(wanted)}) {
                ASSERT_EQ(asked.end(), "ok");
                EXPECT_EQ(as<SceneObject>(asked.asset())->name(), name + "(Clone)");
            }
        }
    }
    forget();
    EXPECT_EQ(entries(), 0u);
}

// The same pairs are tried with the second request joining the load and with it coming afterwards,
// and the results must be the same both ways.
TEST_F(SharingTest, EachGetsWhatItWouldHaveGotAlone) {
    const std::string mixed = file("mixed.resbundle", package({{"a.template", model("a")},
                                                               {"b.txt", "words"},
                                                               {"c.png", picture(5)},
                                                               {"d.mat", R"({"shader": "Painter/RT"})"}}));
    server.answer("/mixed.resbundle", {Files::readText(mixed)});
    server.answer("/story", {"words"});
    // Puts an answer into a word: what was heard if it isn't "ok", the words of a text, or the
    // class name of the object. "none" stands for a success that brought nothing of the wanted
    // type.
    auto resultOf = [](const Asked& asked) -> std::string {
        if (asked.end() != "ok") return *asked.heard;
        const ResTempData& got = *asked.loader->resData();
        if (got.type == Type::TextAsset_t) return got.assetText.value_or("none");
        const Ref<Object> object = got.type == Type::Texture2D_t ? Ref<Object>(got.assetTexure) : got.gameObj;
        return object ? object->classInfo().name : "none";
    };
    // The results are those of the first and of the second request. "error words" means that the
    // package has no sound, yet the text in it still reaches the one who asked for a text.
    const struct {
        std::string url;
        std::int32_t firstType, secondType;
        std::string results;
    } cases[] = {{"dressup/cat", Type::Texture2D_t, Type::Sceneobject_t, "Texture2D error"},
                 {"dressup/cat", Type::Sceneobject_t, Type::Texture2D_t, "error Texture2D"},
                 {server.url("/story"), Type::Sceneobject_t, Type::TextAsset_t, "none words"},
                 {server.url("/mixed.resbundle"), Type::Sceneobject_t, Type::TextAsset_t, "SceneObject words"},
                 {mixed, Type::Texture2D_t, Type::Material_t, "Texture2D Material"},
                 {mixed, Type::Material_t, Type::Sceneobject_t, "Material SceneObject"},
                 {mixed, Type::TextAsset_t, Type::AudioClip_t, "words error"},
                 {mixed, Type::AudioClip_t, Type::TextAsset_t, "error words"}};
    for (const auto& one : cases) {
        for (bool together : {true, false}) {
            const Asked first = ask(request(one.url, one.firstType));
            // With this wait the second request finds a finished entry, without it a load under
            // way.
            if (!together) first.end();
            const Asked second = ask(request(one.url, one.secondType));
            const std::string firstResult = resultOf(first);
            EXPECT_EQ(firstResult + " " + resultOf(second), one.results) << one.url << " " << together;
            forget();
        }
    }
}

// The first request takes the archive as it is. Its finished entry holds no scripts, so it must
// not answer the two that want them unzipped.
TEST_F(SharingTest, AnArchiveIsUnzippedForAllWhoAskForThat) {
    server.answer("/lua.zip", {std::string(view(packing::scriptArchive({{"ui/Login.lua", "return 1"}}, "word")))});
    Ref<ResTempData> scripts = request(server.url("/lua.zip"), Type::Object_t);
    ASSERT_EQ(ask(scripts).end(), "ok");
    scripts->unziptoCache = true;
    scripts->Password = "word";
    for (const Asked& asked : {ask(scripts), ask(scripts)}) {
        EXPECT_EQ(asked.end(), "ok");
        EXPECT_TRUE(asked.loader->resData()->data.as<Dictionary>());
    }

    ZipWriter archive;
    archive.add("a.txt", "words");
    Ref<ResTempData> local = request(file("a.zip", std::string(view(archive.finish()))), Type::Object_t);
    local->clientURL = folder / "out";
    for (int round = 0; round < 2; ++round) {
        EXPECT_EQ(ask(local).end(), "ok");
        const auto unpacked = Files::list(folder / "out");
        ASSERT_EQ(unpacked.size(), 1u) << round;
        // The folder is emptied after each round, so the second one passes only if the archive is
        // unpacked again and not merely answered from the registry.
        Files::remove(folder / "out"), Files::createFolder(folder / "out");
    }
}

// Both rounds use the same url and the same place on the disk. In the second the file still says
// "old", which doesn't fit the checksum of "new", so it has to be replaced.
TEST_F(SharingTest, AnOldFileDoesNotPassForOneWithAnotherChecksum) {
    DorvoLoader::delBefDown_flag = false;
    for (const std::string content : {"old", "new"}) {
        server.answer("/a.pkg", {content});
        Ref<ResTempData> wanted = request(server.url("/a.pkg"), Type::Object_t);
        wanted->clientURL = folder / "a.pkg";
        wanted->crc = std::to_string(Tolvane::CRC32::GetCRC32(Bytes(content.begin(), content.end())));
        EXPECT_EQ(ask(wanted).end(), "ok");
        EXPECT_EQ(Files::readText(folder / "a.pkg"), content);
    }
}

// One loader is still taking its template from a loaded package when another asks for the same url
// with noCache. The new load must neither dispose of the first loader nor keep it from its answer.
TEST_F(SharingTest, AFreshLoadDoesNotEndTheTakingOfAnAsset) {
    server.answer("/a.resbundle", {package({{"a.template", model("a")}})});
    Ref<ResTempData> wanted = request(server.url("/a.resbundle"), Type::Sceneobject_t, "a");
    ASSERT_EQ(ask(wanted).end(), "ok");
    const Asked taking = ask<DorvoAssetLoader>(wanted);
    wanted->noCache = true;
    EXPECT_EQ(ask(wanted).end(), "ok");
    ASSERT_FALSE(taking.loader->isDispose);
    EXPECT_EQ(taking.end(), "ok");
}

// After the first load the url is changed to one that has no package, so only the name of the
// atlas can lead to it. heard is read without end(), so the answer has to come within the call.
TEST_F(SharingTest, OnAPhoneTooAnAtlasThatIsHeldNeedsNoLoad) {
    const std::string atlas = R"({"name": "bagatlas", "UIAtlas": {"atlasName": "bagatlas"}})";
    Ref<ResTempData> wanted = request(file("bag.resbundle", package({{"bag.template", atlas}})), Type::Sceneobject_t);
    wanted->setAtlas("bagatlas");
    ASSERT_EQ(ask(wanted).end(), "ok");
    moveToPhone();
    wanted->url = "atlases/BagAtlas";
    EXPECT_EQ(*ask(wanted).heard, "ok");
    EXPECT_EQ(*ask<DorvoAssetLoader>(wanted).heard, "ok");
}

}  // namespace
}  // namespace dorvo::testing
