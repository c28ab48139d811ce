/*
 * Tests how loaders share resources through one register: who is answered, with what, and when an
 * entry leaves the cache. Tests let loads proceed by running frames, and let countdowns pass by
 * calling resUpdate in a loop, so a wait of hundreds of steps costs no real time. A resource can
 * be held by several scenes and goes when the last of them has given it back. The closing test
 * mixes these cases at random and compares the living objects before and after.
 */
#include <gtest/gtest.h>

#include <random>

#include "LoadTest.h"
#include "core/GC.h"
#include "engine/assets/TextAsset.h"
#include "engine/files/File.h"
#include "resources/DorvoGameCache.h"
#include "resources/loading/BundleGroupLoaderTask.h"

namespace dorvo::testing {
namespace {

using RegistryTest = LoadTest;

std::string nameOf(const Ref<Object>& object) { return object ? as<SceneObject>(object)->name() : "none"; }

TEST_F(RegistryTest, AllWhoAskShareOneLoadAndTheNextTakesOverFromOneThatLeaves) {
    server.answer("/a.txt", {"words"});
    auto text = [&](const std::string& query = "") { return request(server.url("/a.txt" + query), Type::TextAsset_t); };
    Ref<ResTempData> fresh = text();
    fresh->noCache = true;
    // first starts the load and the others wait for it. The query in second doesn't make it
    // another resource, so it shares the load as well.
    const Asked first = ask(text()), gone = ask(text()), second = ask(text("?v=2")), joining = ask(fresh);
    // gone leaves before first does, so the load has to pass over it and go to second, the next
    // who still waits.
    gone.loader->unload();
    first.loader->unload();
    for (const Asked& asked : {second, joining}) {
        EXPECT_EQ(asked.end(), "ok");
        EXPECT_EQ(asked.plain()->getText(), "words");
    }
    // One who has unloaded hears nothing, neither a success nor an error.
    EXPECT_EQ(*first.heard + *gone.heard, "");
    EXPECT_EQ(*ask(text()).heard, "ok") << "before load returns";

    server.answer("/a.txt", {""});
    second.loader->load(fresh);  // the master itself, who must outlive what it replaces
    ASSERT_TRUE(framesUntil([&] { return *second.heard == "okok"; }));
    EXPECT_EQ(second.plain()->getText(), "");
    EXPECT_EQ(*ask(text()).heard, "ok") << "an empty text is a result too";
    ResManager::removeFromCache(text("?v=3"), true);
    EXPECT_EQ(entries(), 0u);
    EXPECT_TRUE(second.loader->isDispose);
}

TEST_F(RegistryTest, WhoTriesAgainInsideTheErrorGetsALoadOfItsOwn) {
    server.answerInTurn("/a.png", {{.status = 503}, {picture(5)}});
    const Asked master = ask(request(server.url("/a.png"), 2)), waiting = ask(request(server.url("/a.png"), 2));
    // The retry runs while the failure is still being told. If it joined the load that is just
    // failing, it would hear a second "error"; with a load of its own it gets the second answer,
    // the picture of width 5. The first asker's loader is left as it was.
    waiting.loader->addEventListener(DorvoEventEnum::onErrorEvent,
                                     [&](DorvoEvent&) { waiting.loader->load(request(server.url("/a.png"), 2)); });
    ASSERT_TRUE(framesUntil([&] { return *waiting.heard == "errorok"; }));
    EXPECT_EQ(waiting.plain()->getTexture()->width(), 5);
    EXPECT_EQ(*master.heard, "error");
    EXPECT_FALSE(master.loader->isDispose);
}

TEST_F(RegistryTest, WhoWantsItFreshGetsTheAnswerToItsOwnQuery) {
    // The server sends the query back as the text, so a mixed-up answer shows at once. Four
    // requests make three fetches a round, as the two for page=2 overlap and share one. The second
    // round fetches all three again, giving 6, because noCache doesn't settle for what is there.
    // The empty query gives an empty text, which still counts as "ok".
    const std::string pages[] = {"page=1", "page=2", "page=2", ""};
    server.answer("/list.json",
                  [](const HttpQuestion& asked) { return HttpAnswer{.body = asked.query, .delay = 0.05}; });
    for (int round = 0; round < 2; ++round) {
        std::vector<Asked> all;
        for (const std::string& page : pages) {
            Ref<ResTempData> fresh = request(server.url("/list.json?" + page), Type::TextAsset_t);
            fresh->noCache = true;
            all.push_back(ask(fresh));
        }
        for (std::size_t i = 0; i < all.size(); ++i) {
            EXPECT_EQ(all[i].end(), "ok");
            EXPECT_EQ(all[i].plain()->getText(), pages[i]);
        }
        EXPECT_EQ(server.questions().size(), 3u * (round + 1)) << "the same page is fetched once";
    }
}

TEST_F(RegistryTest, AllAreAnsweredWhateverTheFirstDoesToTheResource) {
    server.answer("/a.png", {picture(5)});
    const std::string path = file("a.resbundle", package({{"a.template", model("a")}}));
    for (bool isAsset : {false, true}) {
        std::vector<Asked> all;
        std::string order;
        for (int i = 0; i < 3; ++i) {
            all.push_back(isAsset ? ask<DorvoAssetLoader>(request(path, Type::Sceneobject_t, "a"))
                                  : ask(request(server.url("/a.png"), Type::Texture2D_t)));
            all[i].loader->addEventListener(DorvoEventEnum::onCompleteEvent, [&, i](DorvoEvent& event) {
                order += std::to_string(i);
                EXPECT_TRUE(isAsset ? bool(event.data.as<SceneObject>()) : bool(all[i].plain()->getTexture()));
                // The first to be answered throws the resource out while the other two still wait;
                // each must find it usable in its own event all the same.
                ResManager::removeFromCache(all[i].loader->resData(), true);
            });
        }
        EXPECT_TRUE(framesUntil([&] { return order.size() == 3; }, 10));
        EXPECT_EQ(order, "012");
        frames(3);
        EXPECT_EQ(entries(), 0u);
    }
}

TEST_F(RegistryTest, AnAssetThatIsTakenBesideAnotherDoesNotFailWithIt) {
    auto take = [](std::int32_t type) {
        Ref<ResTempData> wanted = request("dressup/cat", type, "cat");
        wanted->userResourcesLoad = true;
        return ask<DorvoAssetLoader>(wanted);
    };
    // Both ask for the same url at the same time, but as different types. The picture can't be had
    // as a scene object, and that failure must stay with the one who asked for it.
    const Asked wrong = take(Type::Sceneobject_t), right = take(Type::Texture2D_t);
    EXPECT_EQ(wrong.end() + " " + right.end(), "error ok");
}

TEST_F(RegistryTest, WhatOneSceneGivesBackStaysForTheOther) {
    const std::string path = file("a.resbundle", package({{"a.png", picture(3)}}));
    // Three ways for scene "one" to let go: through the loader, through the request, and by
    // dropping the whole scene. "two" holds the same entry throughout.
    const std::function<void(const Asked&)> ways[] = {
        [](const Asked& asked) { asked.plain()->disposeAndDelCache(false); },
        [](const Asked& asked) { DorvoGameCache::removeFromCache(asked.loader->resData(), false); },
        [](const Asked&) { DorvoGameCache::removeByPopup("one", true), ResManager::disposeNow(); }};
    for (const auto& giveBack : ways) {
        const Asked first = ask(request(path, Type::Texture2D_t, "", "one")),
                    other = ask(request(path, Type::Texture2D_t, "", "two"));
        ASSERT_EQ(first.end() + other.end(), "okok");
        giveBack(first);
        // More steps than the countdowns take, so an entry wrongly given up would be gone by the
        // check.
        for (int step = 0; step < 300; ++step) ResManager::resUpdate();
        ResManager::disposeNow();
        EXPECT_EQ(entries(), 1u);
        EXPECT_TRUE(other.plain()->getTexture());
        DorvoGameCache::removeFromCache(other.loader->resData(), true);
        EXPECT_EQ(entries(), 0u);
    }
}

TEST_F(RegistryTest, EachGetsItsOwnAssetOfAPackage) {
    // bigcard stands before card on purpose: a search that only compared the end of the name would
    // find it when asked for "card".
    const std::string content =
        package({{"ui/bigcard.template", model("bigcard")}, {"ui/card.template", model("card")}});
    for (bool async : {true, false}) {
        const std::string path = file(async ? "later.resbundle" : "now.assetbundle", content);
        auto asset = [&](const std::string& name, bool itself = false) {
            Ref<ResTempData> wanted = request(path, Type::Sceneobject_t, name);
            wanted->async = async;
            wanted->notInstantiate = itself;
            wanted->parent = &canvas->transform();
            return ask<DorvoAssetLoader>(wanted);
        };
        // The second round meets a package that has been loaded from before, and must give the
        // same answers as the first.
        for (int round = 0; round < 2; ++round) {
            // "hat" isn't in the package and fails for both who ask. With notInstantiate the asset
            // itself comes back, without "(Clone)" in its name; the others get copies, and the two
            // cards are different objects. "CARD" shows that case doesn't matter.
            const Asked all[] = {asset("hat"),     asset("hat"),  asset("bigcard", true),
                                 asset("bigcard"), asset("card"), asset("CARD")};
            std::string got;
            for (const Asked& asked : all)
                got += asked.end() == "ok" ? nameOf(asked.asset()) + " " : *asked.heard + " ";
            EXPECT_EQ(got, "error error bigcard bigcard(Clone) card(Clone) card(Clone) ");
            EXPECT_NE(all[4].asset(), all[5].asset());
            EXPECT_EQ(as<SceneObject>(all[4].asset())->transform().parent(), &canvas->transform());
        }
    }
}

TEST_F(RegistryTest, AnAssetThatCantBeReadFromAnOpenPackageIsAnErrorUntilItCanAgain) {
    // The ballast pushes hat past the 10,000 bytes that are left when the file is cut, while card,
    // which stands before it, stays readable.
    const std::string content =
        package({{"card.template", model("card")}, {"ballast.txt", noise(100'000)}, {"hat.template", model("hat")}});
    for (bool async : {true, false}) {
        const std::string path = file(async ? "later.resbundle" : "now.resbundle", content);
        auto load = [&](const std::string& name) {
            Ref<ResTempData> wanted = request(path, Type::Sceneobject_t, name);
            wanted->async = async;
            return ask<DorvoAssetLoader>(wanted).end();
        };
        EXPECT_EQ(load("card"), "ok");
        File(path, File::Mode::update).setSize(10'000);
        EXPECT_EQ(load("hat"), "error");
        EXPECT_EQ(load("card"), "ok");
        // With the content back, hat loads again: the earlier failure wasn't kept as its result.
        File(path, File::Mode::update).write(content);
        EXPECT_EQ(load("hat"), "ok");
    }
}

TEST_F(RegistryTest, ScriptsAreToldByTheirProxyId) {
    EXPECT_EQ(lua(R"(
        LuaDataProxy = LuaDataProxy or {}
        function LuaDataProxy.callFunc_dataCallback(...)
            local id, object, request = ...
            told = select("#", ...) .. " " .. id .. " " .. object.name .. " " .. request.assetId
        end
        local request = DorvoGameCacheData.New()
        request.scene, request.assetId, request.dataProxyId = "ui", "dressup/card", 12
        DorvoGameCache.createFromRes(request))"),
              "");
    EXPECT_TRUE(framesUntil([&] { return lua("return told") == "3 12 card(Clone) dressup/card"; }))
        << lua("return told");
}

TEST_F(RegistryTest, ScriptsGetACopyOfWhatIsLoaded) {
    const std::string path = file("cards.resbundle", package({{"ui/card.template", model("card")}}));
    Ref<ResTempData> wanted = request(path, Type::Sceneobject_t, "card");
    give("wanted", wanted);
    // Nothing is loaded yet, so the script gets nothing; getBundle doesn't wait for a load.
    EXPECT_EQ(lua("return DorvoLuaIO.getBundle(wanted)"), "");
    EXPECT_EQ(ask<DorvoAssetLoader>(wanted).end(), "ok");
    // The two literals join as ")return", which Lua accepts. The comparison is false because each
    // call makes a copy of its own.
    EXPECT_EQ(lua("local a, b = DorvoLuaIO.getBundle(wanted), DorvoLuaIO.getBundle(wanted)"
                  "return a.name .. tostring(a == b)"),
              "card(Clone)false");
}

TEST_F(RegistryTest, WhatALeftSceneHeldGoesAfterItsCountdownUnlessAnotherHoldsIt) {
    auto hold = [&](const std::string& url, const std::string& scene) {
        Ref<ResTempData> wanted = request(url, Type::Texture2D_t, "", scene);
        wanted->userResourcesLoad = true;
        EXPECT_EQ(ask(wanted).end(), "ok");
        return ResManager::getResLoad(wanted);
    };
    const std::string own = file("own.resbundle", package({{"a.png", picture(3)}}));
    const std::string shared = file("shared.resbundle", package({{"a.png", picture(4)}}));
    const Ref<ResLoadBundle> builtIn = hold("dressup/cat", "town"), packed = hold(own, "town"),
                             kept = hold(shared, "town");
    hold(shared, "field");
    const Ref<Texture2D> texture = packed->assetData->assetTexure;

    ResManager::laterDisposeResBool = true;
    DorvoGameCache::removeByScene("town", "field", false);
    // try_emplace keeps the first step at which something was found gone. Whatever never went
    // reads as 0 later and fails the checks on its range.
    std::map<std::string, int> gone;
    for (int step = 1; step <= 300; ++step) {
        ResManager::resUpdate();
        if (builtIn->isDispose) gone.try_emplace("built in", step);
        if (packed->isDispose) gone.try_emplace("entry", step);
        if (!texture) gone.try_emplace("package", step);
    }
    EXPECT_EQ(gone["built in"], 122);
    EXPECT_EQ(gone["entry"], packed->dispose_total + 1);
    EXPECT_TRUE(gone["entry"] >= 121 && gone["entry"] <= 180) << gone["entry"];
    // The package starts its own countdown after the entry has gone: an entry that leaves at step
    // 150 takes its texture with it between 211 and 240.
    EXPECT_TRUE(gone["package"] - gone["entry"] >= 61 && gone["package"] - gone["entry"] <= 90) << gone["package"];
    // "field" still holds this one, so the 300 steps have left it alone although "town" gave it
    // up.
    EXPECT_EQ(kept->assetData->assetTexure->width(), 4);

    GC::gc_enabled = false;
    DorvoGameCache::removeDomain("field");
    // 200 steps are more than the longest countdown of an entry, yet nothing goes while gc_enabled
    // is off. The countdown itself has run on, since one step after switching it on is enough.
    for (int step = 0; step < 200; ++step) ResManager::resUpdate();
    EXPECT_FALSE(kept->isDispose);
    GC::gc_enabled = true;
    ResManager::resUpdate();
    EXPECT_TRUE(kept->isDispose);
}

// Counts of zero are left out, so a class whose objects have all gone compares equal to one that
// was never used. A name that holds several of the parts sets the same count again and doesn't add
// to it.
std::map<std::string, std::size_t> living() {
    std::map<std::string, std::size_t> counts;
    for (const LivingCount& count : livingObjects())
        for (const char* part : {"Res", "Load", "Texture2D", "Package", "Request", "Download", "TextAsset", "Task"})
            if (count.count > 0 && count.className.find(part) != std::string::npos)
                counts[count.className] = count.count;
    return counts;
}

TEST_F(RegistryTest, WithABadServerEverybodyIsAnsweredOnceOrDisposedAndNothingStays) {
    // With the flag left at 0 the rolls are the same in each run; another seed gives another
    // mixture.
    std::mt19937 chance(16 + GTEST_FLAG_GET(random_seed));
    const std::string endings[] = {".png", ".txt", ".resbundle"};
    // The remainder by 3 decides the kind throughout this test: 0 is a picture, 1 a text, 2 a
    // package. So 7 becomes "/7.txt".
    auto pathOf = [&](int n) { return "/" + std::to_string(n) + endings[n % 3]; };
    for (int n = 0; n < 50; ++n) {
        // The content tells its number: picture n is n + 1 wide, so that 0 has a width too. A path
        // gives three rolled answers and then a good one. The login page has to count as a
        // failure, or a text would differ from its number and raise wrong.
        const std::string name = std::to_string(n);
        const std::string body = n % 3 == 0   ? picture(n + 1)
                                 : n % 3 == 1 ? name
                                              : package({{"a.txt", name}, {"b.txt", "b"}});
        const HttpAnswer kinds[] = {
            {body}, {.body = body, .delay = 0.05}, {.body = body, .breakAfter = 0}, {loginPage}, {.status = 500}};
        server.answerInTurn(pathOf(n), {kinds[chance() % 5], kinds[chance() % 5], kinds[chance() % 5], {body}});
    }
    auto everythingGoes = [&] {
        for (const char* scene : {"one", "two"}) DorvoGameCache::removeDomain(scene);
        for (int step = 0; step < 300; ++step) ResManager::resUpdate();
        frames(3);
    };
    for (const char* scene : {"one", "two"}) ask(request(folder / "none.txt", 5, "", scene));  // a scene stays for good
    everythingGoes();
    // Taken after one round of loading and clearing, so that what stays for each scene is in both
    // counts.
    const auto before = living();

    std::vector<Asked> all;
    int wrong = 0, answered = 0;
    for (int i = 0; i < 500; ++i) {
        const int n = chance() % 50;
        const bool isOther = chance() % 2;
        Ref<ResTempData> wanted = request(server.url(pathOf(n)), n % 3 == 0 ? 2 : 5, "", chance() % 2 ? "one" : "two");
        if (n % 3 == 2)
            wanted->assetId = isOther ? "b" : "a";
        else if (n % 2)
            wanted->clientURL = folder / pathOf(n);
        const Asked asked = all.emplace_back(n % 3 == 2 ? ask<DorvoAssetLoader>(wanted) : ask(wanted));
        // n and isOther are copied because the event may come when this turn of the loop is over.
        // The loader is a plain pointer, since a Ref kept in its own listener could hold it alive
        // and spoil the final count.
        auto check = [&, n, isOther, loader = asked.loader.get()] {
            ++answered;
            if (n % 3 == 0)
                wrong += as<DorvoLoader>(Ref(loader))->getTexture()->width() != n + 1;
            else if (n % 3 == 1)
                wrong += as<DorvoLoader>(Ref(loader))->getText() != std::to_string(n);
            else
                wrong += as<DorvoAssetLoader>(Ref(loader))->getText() != (isOther ? "b" : std::to_string(n));
            // Now and then a loader is disposed in the middle of an event, possibly the one that
            // is reporting.
            if (chance() % 8 == 0) all[chance() % all.size()].loader->Dispose();
        };
        // An answer that came inside ask was given before this listener could be added, so the
        // check is run by hand.
        if (*asked.heard == "ok")
            check();
        else
            asked.loader->addEventListener(DorvoEventEnum::onCompleteEvent, [check](DorvoEvent&) { check(); });
        // Picks among the last 20 asked, as older ones are more likely to have ended already.
        if (chance() % 5 == 0) all[all.size() - 1 - chance() % std::min<std::size_t>(all.size(), 20)].loader->Dispose();
        if (chance() % 12 == 0) frames(1);
    }
    auto hasEnded = [](const Asked& asked) { return asked.loader->isDispose || !asked.heard->empty(); };
    EXPECT_TRUE(framesUntil([&] { return std::ranges::all_of(all, hasEnded); }, 60));
    frames(5);
    // Two answers would read as "okok" or "okerror" and fail; an empty text belongs to a loader
    // disposed before its answer.
    for (const Asked& asked : all) EXPECT_TRUE(*asked.heard == "ok" || *asked.heard == "error" || *asked.heard == "");
    EXPECT_EQ(wrong, 0);
    // Keeps the test from passing just because hardly any result was checked.
    EXPECT_GT(answered, 100);

    // The list holds the loaders, which would otherwise still be counted among the living.
    all.clear();
    everythingGoes();
    framesUntil([&] { return living() == before; }, 15);  // a download that nobody waits for runs to its end
    EXPECT_EQ(living(), before);
    EXPECT_EQ(entries(), 0u);
    EXPECT_EQ(BundleGroupLoaderTask::logs(), std::vector<std::string>{"count:0"});
}

}  // namespace
}  // namespace dorvo::testing
