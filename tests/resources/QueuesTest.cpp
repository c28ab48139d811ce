/*
 * Runs the loaders that work through a list, and the shared stores beside them, on real files, a
 * local server and running frames. Events and turns are written into strings, so that one
 * comparison covers both the order and the outcome of the entries. Reading such a string with
 * std::exchange empties it for the next round. The image, package and text queues are reached
 * through static calls and so are shared by everything in the process.
 */
#include <gtest/gtest.h>

#include "LoadTest.h"
#include "engine/assets/Scenes.h"
#include "engine/drawing/Shader.h"
#include "engine/files/Folders.h"
#include "engine/platform/Platform.h"
#include "resources/BundleLoadQueue.h"
#include "resources/DorvoObjectPool.h"
#include "resources/DorvoSceneLoader.h"
#include "resources/ImageLoadQueue.h"
#include "resources/ShaderManager.h"
#include "resources/holders/LaterDisposeComp.h"
#include "resources/holders/ResOffset.h"
#include "resources/queues/DorvoAssetLoadQueue.h"
#include "resources/queues/DorvoLoadQueue.h"
#include "resources/queues/DorvoRenderLoader.h"
#include "resources/queues/ResLoadQueue.h"
#include "ui/DorvoComponent.h"

namespace dorvo::testing {
namespace {

std::string turns;

// An image that loads nothing: a start by either way just adds its object's name to turns. It
// doesn't finish by itself; the complete event comes from its removal or from the test.
class Portrait : public DorvoComponent, public IQueuedImage {
public:
    static void describe(ClassOf<Portrait>& it) { it.extends<DorvoComponent>(); }
    void loadImgInQueue() override { turns += sceneObject().name(); }
    std::string queuedSource() const override { return "portrait"; }
    void startLoadInQueue() override { loadImgInQueue(); }
    void stopLoadInQueue() override {}
    void removeLoadInQueue() override { dispatchEvent(DorvoEventEnum::onCompleteEvent); }
};

class QueuesTest : public LoadTest {
protected:
    // A complete event without a target is written as "late", which is how a queue passes over an
    // entry that took too long. The closing "all" is what end() waits for.
    void listen(DorvoDyBehaviour& queue) {
        queue.addEventListener(DorvoEventEnum::onCompleteEvent,
                               [this](DorvoEvent& event) { heard += event.target.isNone() ? "late " : "ok "; });
        queue.addEventListener(DorvoEventEnum::onErrorEvent, [this](DorvoEvent&) { heard += "error "; });
        queue.addEventListener(DorvoEventEnum::onAllCompleteEvent, [this](DorvoEvent&) { heard += "all"; });
    }
    std::string end() {
        return framesUntil([&] { return heard.ends_with("all"); }, 30), std::exchange(heard, "");
    }
    static Ref<DorvoLoadQueueData> entry(const std::string& url, std::int32_t type = 5, const std::string& name = "") {
        return request<DorvoLoadQueueData>(url, type, name);
    }

    std::string heard;
};

TEST_F(QueuesTest, AQueueGoesOnAfterFailuresAndEqualUrlsAndStartsAgain) {
    const Ref<DorvoLoadQueue> files = create<DorvoLoadQueue>();
    listen(*files);
    const std::string a = file("a.txt", "a"), b = file("b.png", picture(2));
    files->load({entry(a), entry(folder / "none.txt"), entry(a), entry(""), entry(b, 2)});
    EXPECT_EQ(end(), "ok error ok error ok all");
    ResManager::removeByScene("ui");  // which ends its loader
    files->load();
    EXPECT_EQ(end(), "ok error ok error ok all");

    const Ref<DorvoAssetLoadQueue> assets = create<DorvoAssetLoadQueue>();
    listen(*assets);
    assets->loadStep = 0.1f;
    assets->load({entry("", 1, "dressup/card"), entry("", 1, "no/such"), entry("", 1, "dressup/card")});
    EXPECT_EQ(end(), "ok error ok all");
    // An empty list is reported as complete inside load itself, since no frame runs before the
    // check.
    assets->load({});
    EXPECT_EQ(heard, "all");
    errors.clear();  // the entry without a url
}

TEST_F(QueuesTest, AnEntryThatTakesTooLongIsPassedOver) {
    server.answer("/slow.txt", {.body = "slow", .delay = 60});
    const Ref<DorvoLoadQueue> queue = create<DorvoLoadQueue>();
    listen(*queue);
    std::string progress;
    queue->addEventListener(DorvoEventEnum::onProgressEvent, [&](DorvoEvent& event) { progress = event.data.text(); });
    queue->overtime = 0.5f;
    queue->load({entry(file("a.txt", "a")), entry(server.url("/slow.txt")), entry(folder / "a.txt")});
    EXPECT_EQ(end(), "ok late ok all");
    // The percentage is one entry behind the brackets: 33.33% is one of three, while the 2 is the
    // place in the list.
    EXPECT_EQ(progress, "33.33%(2/3)");
}

TEST_F(QueuesTest, PackagesThatBlockOpenOneInAFrame) {
    std::vector<Asked> all;
    for (const char* name : {"a", "b", "c", "d"}) {
        Ref<ResTempData> wanted = request(file(name + std::string(".resbundle"), package({{"a.txt", name}})), 5);
        wanted->async = false;
        // True for d alone, because three loaders are in the list by then; d is opened inside ask
        // and doesn't wait for a frame.
        BundleLoadQueue::immCall = all.size() == 3;
        all.push_back(ask(wanted));
    }
    all[1].loader->unload();
    // Without a frame just d is open, then one more package follows in each frame. The second
    // frame brings c, because b was unloaded and costs no turn.
    for (const char* expected : {"d", "ad", "acd"}) {
        std::string texts;
        for (const Asked& asked : all) texts += asked.plain()->getText();
        EXPECT_EQ(texts, expected);
        frames(1);
    }
}

TEST_F(QueuesTest, ImagesStartTenInAFrameOrOneAfterAnother) {
    std::vector<Ref<Portrait>> portraits;
    for (char name = 'a'; name <= 'l'; ++name)
        portraits.push_back(box(std::string(1, name), {0, 0, 1, 1})->add<Portrait>());
    for (const Ref<Portrait>& portrait : portraits) ImageLoadQueue::addImage(portrait);
    ImageLoadQueue::addImage(portraits[0]);
    portraits[1]->sceneObject().destroyNow();
    frames(1);
    // Adding a again moved it to the end, so the line is b to l and then a. The first frame takes
    // ten, b to k, and b, though destroyed, still uses up its place; l and a are left for the
    // second.
    EXPECT_EQ(std::exchange(turns, ""), "cdefghijk");
    frames(1);
    EXPECT_EQ(std::exchange(turns, ""), "la");

    const Ref<DorvoRenderLoader> group = create<DorvoRenderLoader>();
    // The group is set before the image is added. Indexes 2, 4 and 5 are c, e and f of "faces"; d
    // has no group and gets no turn here. Removing c sends its complete event, which lets e start,
    // and the end of e starts f.
    for (int i : {2, 3, 4, 5}) portraits[i]->loadGroup = i == 3 ? "" : "faces", group->add(portraits[i]);
    group->start();
    EXPECT_EQ(turns, "c");
    group->remove(portraits[2]);
    EXPECT_EQ(turns, "ce");
    portraits[4]->dispatchEvent(DorvoEventEnum::onCompleteEvent);
    EXPECT_EQ(turns, "cef");
}

TEST_F(QueuesTest, TheLineOfTheTextsPassesItsTurnInTheNextFrame) {
    const Ref<ResTempData> first = request("a", 5, "", "xml"), second = request("b", 5, "", "xml");
    for (const Ref<ResTempData>& waiting : {first, second})
        waiting->resAdds = "1", ResLoadQueue::loader(waiting, false);
    const Ref<ResLoadQueueItem> line = ResLoadQueue::queueOf("xml");
    EXPECT_FALSE(line->isrunning);
    frames(1);
    EXPECT_TRUE(line->isrunning);
    ResLoadQueue::loaderComplete(first);
    EXPECT_EQ(line->haveRes(second->resIdNoScene2()), 0);
    ResManager::removeByScene("xml");
    frames(2);
    EXPECT_TRUE(line->loadLs.empty() && !line->isrunning);
}

TEST_F(QueuesTest, ASceneIsCompleteBeforeTheEngineSwitches) {
    const Ref<DorvoSceneLoader> loader = create<DorvoSceneLoader>();
    // Progress replaces the text and completion adds to it, so just the last progress is left,
    // followed by the scene that was current at completion: still the old one.
    loader->addEventListener(DorvoEventEnum::onProgressEvent, [&](DorvoEvent& event) { heard = event.data2.text(); });
    loader->addEventListener(DorvoEventEnum::onCompleteEvent,
                             [&](DorvoEvent&) { heard += " in " + Scenes::current(); });
    loader->load(request("controls", 1));
    ASSERT_TRUE(framesUntil([] { return Scenes::current() == "controls"; }, 30));
    EXPECT_EQ(heard, "100% in main");
}

TEST_F(QueuesTest, SharedThingsLiveAsLongAsTheyAreMeantTo) {
    const Ref<SceneObject> pooled = box("item", {0, 0, 1, 1}), brief = box("brief", {0, 0, 1, 1});
    DorvoObjectPool::addPool("item", pooled, "bag");
    DorvoObjectPool::addPool("item", brief, "bag");
    EXPECT_EQ(DorvoObjectPool::getPoolObj("item", "shop"), nullptr);
    EXPECT_EQ(DorvoObjectPool::getPoolObj("item", "bag"), pooled);
    brief->add<LaterDisposeComp>()->time = 0.5f;
    // pooled is checked before each release: it outlives two removePool calls and is gone after
    // the third. A Ref tests false once its object is destroyed, though the variable itself hasn't
    // changed.
    for (int user = 0; user < 3; ++user) {
        frames(4);
        EXPECT_TRUE(pooled && brief);
        DorvoObjectPool::removePool("item", nullptr, "bag");
    }
    frames(6);
    EXPECT_FALSE(pooled || brief);

    // Both searches run, because the first gives null, yet they leave just one line in errors: a
    // missing shader is reported once.
    EXPECT_FALSE(ShaderManager::Find("none") || ShaderManager::Find("none"));
    EXPECT_EQ(std::ranges::count(std::exchange(errors, ""), '\n'), 1);
}

TEST_F(QueuesTest, OffsetsAreFoundByNameInReleaseBuilds) {
    const std::string data = R"({"class": "ResOffset",
                                 "fields": {"list": [{"path": "/res/ui/bag.resbundle", "offset": 77}]}})";
    const Ref<ResOffset> table =
        AssetPackage::open(AssetPackage::pack({{"resOffset.data", data}}))->load<ResOffset>("resOffset");
    ASSERT_TRUE(table);
    table->init();
    // The table already holds 77 for bag, but the answer is 0 until the platform is a release
    // player. After that the bare name and a full path with another ending find the same entry,
    // and an unknown name gives 0.
    EXPECT_EQ(table->getOffset("bag"), 0);
    Platform::current = Platform::Kind::windowsPlayer;
    EXPECT_EQ(table->getOffset("bag"), 77);
    EXPECT_EQ(table->getOffset(Folders::packagedAssets() + "/res/ui/bag.png"), 77);
    EXPECT_EQ(table->getOffset("shop"), 0);
}

}  // namespace
}  // namespace dorvo::testing
