/*
 * Downloads from a local HTTP server, from files and from packaged assets, and checks what the
 * handle offers once it is done: text, texture, asset package or error. A download advances while
 * frames run, so each test starts a handle and runs frames until isDone(), and only then looks at
 * the result. The folders and the limits are static settings that have to be in place before a
 * download starts.
 */
#include <gtest/gtest.h>

#include "../../tools/serving/HttpServer.h"
#include "engine/assets/AssetPackage.h"
#include "engine/drawing/Texture2D.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/net/DownloadHandle.h"
#include "engine/object/ClassOf.h"
#include "support/Frames.h"
#include "support/Paths.h"

namespace dorvo {
namespace {

using testing::HttpServer;

TEST(DownloadHandleTest, FetchesPagesFilesAndPackagedAssets) {
    testing::TemporaryFolder folder;
    Folders::set({.data = folder.path(),
                  .persistentData = folder.path(),
                  .packagedAssets = folder / "assets",
                  .settings = folder.path()});
    // The space and the "%20" belong to the file's real name; the address must be taken literally,
    // not decoded.
    Files::write(folder / "a b%20.txt", "file");
    Files::write(folder / "assets/res/a.txt", "packaged");
    Bytes png = Texture2D(30, 20).toPng();
    Files::write(folder / "a.png", png);
    HttpServer server;
    server.answer("/a.txt", {"page"});
    server.answer("/a.png", {std::string(png.begin(), png.end())});

    // A width of 0 stands for no texture, and an empty text means that the text isn't compared.
    // The second jar: address would lead to a.png, which does exist, so it has to fail for leaving
    // the assets folder and not for a missing file.
    struct {
        std::string url, text;
        int width;
        bool fails;
    } cases[] = {
        {server.url("/a.txt"), "page", 0, false},
        {server.url("/a.png"), "", 30, false},
        {server.url("/none"), "", 0, true},
        {"file:///" + (folder / "a b%20.txt"), "file", 0, false},
        {"file:///" + (folder / "a.png"), "", 30, false},
        {"file:///" + (folder / "none"), "", 0, true},
        {"jar:file:///data/app/base.apk!/assets/res/a.txt", "packaged", 0, false},
        {"jar:file:///data/app/base.apk!/assets/res/../../a.png", "", 0, true},
        {"file:///dev/null", "", 0, true},  // a device, as "/dev/zero", which has no end
    };
    for (auto& one : cases) {
        Ref<DownloadHandle> handle = DownloadHandle::start(one.url);
        ASSERT_TRUE(testing::framesUntil([&] { return handle->isDone(); })) << one.url;
        EXPECT_EQ(!handle->error().empty(), one.fails) << one.url << " " << handle->error();
        if (!one.text.empty()) {
            EXPECT_EQ(handle->text(), one.text) << one.url;
        }
        EXPECT_EQ(handle->texture() ? handle->texture()->width() : 0, one.width) << one.url;
        EXPECT_FALSE(handle->audioClip()) << one.url;
    }

    Files::write(folder / "a.assetbundle", AssetPackage::pack({{"a.txt", "inside"}}));
    Ref<DownloadHandle> package = DownloadHandle::start("file://" + (folder / "a.assetbundle"));
    ASSERT_TRUE(testing::framesUntil([&] { return package->isDone(); }));
    ASSERT_TRUE(package->assetBundle());
    EXPECT_EQ(package->assetBundle()->names(), std::vector<std::string>{"a.txt"});
}

TEST(DownloadHandleTest, CallsNothingCompleteThatIsNot) {
    HttpServer server;
    // The first path, /silent, starts under this short limit; the loop raises it right after the
    // start, so the later ones begin with 30. The order of the paths matters.
    DownloadHandle::longestSilence = 1;
    // This is 3 MiB, while /endless sends 1 MiB again and again, so the download must give up by
    // itself.
    DownloadHandle::memoryLimit = 3 << 20;
    server.answer("/silent", {.body = "0123456789", .pauseAfter = 5, .pause = 60});
    server.answer("/cut", {.body = "0123456789", .breakAfter = 5});
    server.answer("/endless", {.body = std::string(1 << 20, 'x'), .endless = true});
    server.answer("/good", {"page"});
    for (std::string path : {"/silent", "/cut", "/endless", "/good"}) {
        Ref<DownloadHandle> handle = DownloadHandle::start(server.url(path));
        DownloadHandle::longestSilence = 30;
        ASSERT_TRUE(testing::framesUntil([&] { return handle->isDone(); }, 50)) << path;
        EXPECT_EQ(handle->error().empty(), path == "/good") << path << " " << handle->error();
        // Five bytes of /silent and /cut do arrive, but a failed download must not pass them off
        // as its text.
        EXPECT_EQ(handle->text(), path == "/good" ? "page" : "") << path;
    }
}

}  // namespace
}  // namespace dorvo
