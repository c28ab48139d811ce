/*
 * Builds small packages on disk, mounts them in the store and checks which copy of an entry is
 * found, when its bytes leave memory and how broken packages are refused. UpdateVerControl keeps
 * the mounted entries and open files in static state, so a test that mounts the same path twice
 * has to remove the package in between. Later tests resolve interface requests to mounted entries,
 * then run the frame-by-frame and the worker CRC checks over the same folders and compare their
 * verdicts.
 */
#include "config/PackConfig.h"
#include "engine/data/Compression.h"
#include "engine/platform/Platform.h"
#include "engine/scene/World.h"
#include "resources/IDorvoLoader.h"
#include "support/Script.h"
#include "update/PatchesVO.h"
#include "update/PkgCrcQueue.h"
#include "update/PkgCrcQueueItem.h"
#include "update/PkgCrcThread.h"
#include "update/UpdateTest.h"
#include "update/UpdateVerControl.h"
#include "update/UpdateVerOpenFile.h"
#include "update/VersionControl.h"

namespace dorvo {
namespace {

using PackageStoreTest = testing::UpdateTest;
using Store = UpdateVerControl;
using namespace std::string_literals;

// Leaves the expansion argument false, so tests of expansions call parserPath themselves. With
// isSubPkg true the index is read as plain text, otherwise it has to be compressed.
std::int32_t mount(const std::string& path, bool isSubPkg = false) {
    return Store::parserPath(path, false, isSubPkg, false);
}
std::string contentOf(const std::string& path) { return std::string(view(Store::getFile(path)->read())); }

// Entries are found whatever their case and with a leading slash: "/B" is the package's "b". Its
// index is 2 because counting starts at one.
TEST_F(PackageStoreTest, TheNewestCopyWinsAndWhoHoldsAnOlderOneStillReadsIt) {
    const std::string first = package("0_1.pkg", {{"a", "one"}, {"b", "12345"}, {"x.lua", "return 1"}, {"Y.lua", ""}});
    ASSERT_EQ(mount(first), Store::done);
    EXPECT_EQ(mount(first), Store::alreadyRead);
    EXPECT_EQ(mount(first + ".not"), Store::noFile);
    const Ref<UpdateVerFile> old = Store::getFile("/B");
    EXPECT_EQ(old->index, 2);
    // start and end are offsets into the package file with end exclusive, so end minus start is 5
    // here, the length of "12345".
    EXPECT_EQ(view(Files::read(first, old->start, old->end - old->start)), "12345");
    EXPECT_EQ(contentOf("/x.lua"), "return 1");
    EXPECT_FALSE(Store::checkIsExist("/Y.lua"));

    ASSERT_EQ(mount(package("2.pkg", {{"b", "new"}})), Store::done);
    // A normal package replaces older entries, but a sub-package only adds names that are new.
    // Hence "a" stays "one" although sub.pkg brings "sub", "b" becomes "new", and "c" comes from
    // sub.pkg.
    ASSERT_EQ(mount(package("sub.pkg", {{"a", "sub"}, {"c", "three"}}, {.isSubPkg = true}), true), Store::done);
    EXPECT_EQ(contentOf("/a") + contentOf("/b") + contentOf("/c"), "onenewthree");

    // An entry outlives both its open file and its package. After closeAll it can still be read,
    // and after removePkg it reads by itself without leaving this file object open.
    const auto file = Store::openFiles->get(first).as<UpdateVerOpenFile>();
    Store::closeAll();
    EXPECT_FALSE(file->isOpen());
    EXPECT_EQ(view(old->read()), "12345");
    Store::removePkg(first);
    EXPECT_FALSE(Store::getReader(first));
    EXPECT_EQ(view(old->read()), "12345");
    EXPECT_FALSE(file->isOpen());
    // The package now has three bytes, so the entry's range lies past its end. read2 reports that
    // by leaving fileBy empty, whereas read throws, and callers must handle the one they use.
    Files::write(first, "cut");
    old->read2();
    EXPECT_FALSE(old->fileBy());
    EXPECT_THROW(old->read(), FormatError);
}

TEST_F(PackageStoreTest, LengthsThatLieAreRefused) {
    // Lays out a sub-package: a four-byte length with the lowest byte first, the index, then five
    // bytes of content. One char holds the length only because these indexes are short, and the s
    // suffix keeps the three zero bytes that a plain literal would end at.
    auto with = [](const std::string& index) { return char(index.size()) + "\0\0\0"s + index + "abcde"; };
    // Entries before the faulty one stay listed. In "a,2|b,4" the first takes 2 of the 5 bytes and
    // the second would need 4 of the remaining 3, so the result is badIndex with one entry. The
    // last two cases claim index lengths of 2147483647 and, read as signed, -1. Their literals are
    // split because "a" is a hex digit and would join the escape.
    struct {
        std::string content;
        std::int32_t result;
        std::size_t entries;
    } cases[] = {{with("a,2|b,3|"), Store::done, 2},
                 {with("a,2|b"), Store::badIndex, 1},
                 {with("a,2|b,4"), Store::badIndex, 1},
                 {with("a,-1|b,1"), Store::badIndex, 0},
                 {with("a,2147483647"), Store::badIndex, 0},
                 {with(""), Store::emptyIndex, 0},
                 {"\xff\xff\xff\x7f"
                  "a,1",
                  Store::badIndex, 0},
                 {"\xff\xff\xff\xff"
                  "a,1",
                  Store::badIndex, 0}};
    const std::string path = folder / "1.pkg";
    for (auto& one : cases) {
        Files::write(path, one.content);
        EXPECT_EQ(mount(path, true), one.result) << one.content;
        EXPECT_EQ(Store::lst_path->entries.size(), one.entries) << one.content;
        // Both steps are needed before the next case: the entries would otherwise add to its
        // count, and a path that was mounted successfully would answer alreadyRead.
        Store::lst_path->entries.clear();
        Store::removePkg(path);
    }
    // Two bytes can't hold the four-byte length, which throws instead of returning a result. The
    // path must not count as read afterwards, or the next mount would answer alreadyRead.
    Files::write(path, "\1\0"s);
    EXPECT_THROW(mount(path), FormatError);
    Files::write(path, with("a,2"));
    EXPECT_EQ(mount(path), Store::badIndex) << "its index isn't compressed, and the failure before it was no reading";

    // Three MiB of separators shrink to roughly 3 KB, so two bytes are enough for the length: a
    // size of 3100 would be written as 28 and 12, since 12 * 256 + 28 = 3100.
    const Bytes bomb = compression::gzip(std::string(3 << 20, '|'));
    Files::write(folder / "2.pkg", std::string{char(bomb.size()), char(bomb.size() >> 8), 0, 0}.append(view(bomb)));
    EXPECT_EQ(mount(folder / "2.pkg"), Store::badIndex) << "a thousand times the package's size";
}

TEST_F(PackageStoreTest, AnExpansionBringsItsScriptArchive) {
    PackConfig::GetInstance()->Read_Lua_From_Exp = true;
    Files::write(cache + "/lua.zip", "old");
    Files::write(cache + "/lua/stale.lua", "");
    // The claimed index length is far beyond the file. The refusal has to come before the cached
    // script archive is touched, so lua.zip still says "old".
    Files::write(folder / "bad.pkg", "\xff\xff\xff\x7f");
    EXPECT_EQ(Store::parserPath(folder / "bad.pkg", true, false, false), Store::badIndex);
    EXPECT_EQ(Files::readText(cache + "/lua.zip"), "old");

    const std::string path = package("exp.pkg", {{"a", "body"}}, {.scriptArchive = {'z', 'i', 'p'}});
    ASSERT_EQ(Store::parserPath(path, true, false, false), Store::done);
    EXPECT_EQ(Files::readText(cache + "/lua.zip"), "zip");
    // The unpacked folder goes together with the old archive, otherwise stale.lua would survive
    // beside the new scripts.
    EXPECT_FALSE(Files::exists(cache + "/lua"));
    EXPECT_EQ(contentOf("/a"), "body");
}

TEST_F(PackageStoreTest, BytesThatNobodyAsksForGoAfterTenSeconds) {
    mount(package("1.pkg", {{"used", "1"}, {"idle", "2"}}));
    const Ref<UpdateVerFile> used = Store::getFile("/used"), idle = Store::getFile("/idle");
    // Four frames count as one second. In each one "used" is read before the frame and the store's
    // update, so its idle time never builds up.
    auto pass = [&](int seconds) {
        for (int i = 0; i < seconds * 4; ++i) used->read2(), World::frame(), Store::Update();
    };
    idle->read2();
    // A second reference to the bytes, which shows at the end that the store drops only its own
    // and doesn't pull them from under a reader.
    const auto held = idle->fileBy();
    pass(12);
    EXPECT_TRUE(idle->fileBy()) << "the switch is off";
    // Number 73 turns the release on. Each round then reads "idle" afresh, finds it after 9
    // seconds and misses it after 11; the second round proves that released bytes are loaded again
    // and timed anew.
    DorvoCore::httpVersion->func_open = "73";
    for (int round = 0; round < 2; ++round) {
        idle->read2();
        pass(9);
        EXPECT_TRUE(idle->fileBy());
        pass(2);
        EXPECT_FALSE(idle->fileBy());
        EXPECT_TRUE(used->fileBy());
    }
    EXPECT_EQ(view(*held), "2");
}

// A loader that loads nothing and only notes the path of the entry it is given. bound stays empty
// when no entry was found.
struct Loader : Object, IDorvoLoader {
    static void describe(ClassOf<Loader>& it) { it.extends<Object>(); }
    void setVerFile(const Ref<UpdateVerFile>& entry) override { bound = entry->fullPath; }
    void startLoad(bool) override {}
    std::string resId() const override { return ""; }
    std::string bound;
};

TEST_F(PackageStoreTest, ARequestFindsItsEntryOnEveryPlatform) {
    mount(package("1.pkg", {{"res/ui/gui/bag.resbundle", ""}, {"ui/login.assetbundle", ""}}));
    DorvoCore::httpVersion->res_url = "http://cdn/res";
    const std::string bag = "/res/ui/gui/bag.resbundle";
    // The list is built once before the loop, so its first element remains the platform the test
    // began with although the body overwrites Platform::current.
    for (auto platform : {Platform::current, Platform::Kind::android, Platform::Kind::iphone}) {
        Platform::current = platform;
        // Emptied before init so that no address of the previous platform is carried into this
        // round.
        DorvoServices::PathURL.clear();
        DorvoServices::init();
        const std::pair<std::string, std::string> cases[] = {
            {"gui/bag", bag},
            {"gui/bag.png", bag},
            {DorvoServices::ui + "/gui/bag.resbundle", bag},
            {cache + "/res/ui/gui/bag.assetbundle", bag},
            {"http://cdn/res/gui/bag.png", bag},
            {DorvoServices::getGamePathURL() + "ui/login.resbundle", "/ui/login.assetbundle"},
            {"gui/other.png", ""}};
        // The extension asked for doesn't decide: .png, .assetbundle or none at all finds the
        // .resbundle, and a .resbundle request finds an .assetbundle. A request without an entry
        // comes back unchanged, with found false and the loader untouched.
        for (auto& [asked, entry] : cases) {
            const Ref<Loader> loader = create<Loader>();
            bool found = false;
            EXPECT_EQ(VersionControl::checkNewUIFile(asked, loader, found), entry.empty() ? asked : entry);
            EXPECT_EQ(found, !entry.empty()) << asked;
            EXPECT_EQ(loader->bound, entry);
        }
    }
    testing::Script script;
    Files::write(cache + "/external/a.mp4", "");
    // In Lua the output parameter becomes an extra result: the path and then found here, but found
    // and then the path for checkExternalFile below.
    EXPECT_EQ(script("local path, found = VersionControl.checkNewUIFile('gui/bag', nil, false) "
                     "return path .. tostring(found)"),
              bag + "true");
    EXPECT_EQ(script("local found, path = VersionControl.checkExternalFile(DorvoServices.getPathURL() .. 'a.mp4') "
                     "return found and path"),
              cache + "/external/a.mp4");
    // In the Windows editor the mounted package is passed over and the request returned as asked.
    Platform::current = Platform::Kind::windowsEditor;
    bool found = false;
    EXPECT_EQ(VersionControl::checkNewUIFile("gui/bag", nullptr, found), "gui/bag");
}

TEST_F(PackageStoreTest, BothChecksFindADamagedPackage) {
    // Dropping the first byte and appending one keeps the length at 2,500,000, so only the
    // checksum can reveal the damage.
    const std::string large = testing::noise(2'500'000), damaged = large.substr(1) + "x";
    DorvoCore::patches = create<PatchesVO>();
    DorvoCore::patches->parser(
        packing::patchList({packing::ListedPackage::of("0_3.pkg", large), packing::ListedPackage::of("4.pkg", "4")}));
    // The two checks agree except on 9.pkg, which the patch list doesn't name: the frame check
    // reports 5, the worker 0. Listed packages that are absent from the start are no error, and
    // "4.pkg.bak" and "4.PKG" are ignored.
    struct {
        packing::NamedFiles files;
        std::int32_t inFrames, onWorker;
    } cases[] = {{{}, 0, 0},
                 {{{"0_3.pkg", large}, {"4.pkg", "4"}, {"4.pkg.bak", "x"}, {"4.PKG", "x"}}, 0, 0},
                 {{{"0_3.pkg", damaged}, {"4.pkg", "4"}}, 5, 1},
                 {{{"4.pkg", ""}}, 5, 1},
                 {{{"4.pkg", "unreadable"}}, 5, 1},
                 {{{"9.pkg", "9"}}, 5, 0}};
    for (auto& one : cases) {
        Files::remove(packages);
        for (auto& file : one.files) {
            const std::string path = packages + "/" + file.name;
            Files::write(path, file.content);
            // The content "unreadable" is a marker: such a file is replaced by a link that can't
            // be read.
            if (file.content != "unreadable") continue;
            Files::remove(path);
            std::filesystem::create_symlink("/proc/sys/vm/drop_caches", path);  // not even root may read it
        }
        PkgCrcQueue::check(packages);
        ASSERT_TRUE(testing::framesUntil([] { return PkgCrcQueue::pkgs.empty(); }, 60));
        EXPECT_EQ(PkgCrcQueue::errorCode, one.inFrames);

        // -1 means that no message has come yet. The worker answers through the queue, so the wait
        // has to pump it before looking at result.
        std::int32_t result = -1;
        const auto queue = create<RequestMessageQueue>("", [&](auto&, const Value& data) { result = data.int32(); });
        const Ref<PkgCrcThread> worker = create<PkgCrcThread>();
        worker->completeCall = queue;
        worker->run("1.0.0");
        ASSERT_TRUE(testing::framesUntil([&] { return queue->pump(), result >= 0; }, 60));
        EXPECT_EQ(result, one.onWorker);
    }

    // The folder still holds 9.pkg from the last case, which would give 5. Starting the second
    // check at once must discard that work and its error.
    PkgCrcQueue::check(packages);
    Files::write(folder / "good/4.pkg", "4");
    PkgCrcQueue::check(folder / "good");
    ASSERT_TRUE(testing::framesUntil([] { return PkgCrcQueue::pkgs.empty(); }, 60));
    EXPECT_EQ(PkgCrcQueue::errorCode, 0) << "the check before it was stopped";
    // The names are collected when check is called, so a file deleted before the next frame is
    // reported as missing and not skipped.
    PkgCrcQueue::check(folder / "good");
    Files::remove(folder / "good/4.pkg");
    ASSERT_TRUE(testing::framesUntil([] { return PkgCrcQueue::pkgs.empty(); }, 60));
    EXPECT_EQ(PkgCrcQueue::errorCode, PkgCrcQueue::missing);
}

}  // namespace
}  // namespace dorvo
