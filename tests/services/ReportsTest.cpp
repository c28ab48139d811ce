/*
 * Checks that reports and log uploads leave without holding up the caller, and that they carry the
 * values in force at the time of the call. The fixture fills in the version data and device name
 * from which the file names are built, then each test points an address at a local HTTP server and
 * reads the fields that arrive.
 */
#include <gtest/gtest.h>

#include <chrono>

#include "../../tools/serving/HttpServer.h"
#include "config/CacheFolder.h"
#include "config/DorvoCore.h"
#include "config/DorvoVer.h"
#include "engine/data/Compression.h"
#include "engine/files/Files.h"
#include "engine/platform/NativeSide.h"
#include "engine/scene/SceneObject.h"
#include "sdk/SDK.h"
#include "sdk/SDKProxyManager.h"
#include "services/DorvoLuaIO.h"
#include "services/NetUtils.h"
#include "support/Frames.h"
#include "support/Paths.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

using testing::framesUntil;
using testing::HttpQuestion;
using testing::HttpServer;

class ReportsTest : public ::testing::Test {
protected:
    // The folder and server members are declared further down but are constructed before this body
    // runs, so their use here is valid.
    ReportsTest() {
        DorvoCore::packclientVersion->APPVERSION = "1.2.3";
        DorvoCore::packclientVersion->PC = "win";
        DorvoCore::packclientVersion->PRODUCTID = "30";
        CacheFolder::path = folder.path();
        Tolvane::SDKProxyManager::Initialize();
        NativeSide::set("DeviceID", "device9");
        SceneObject::make("sdk")->add<SDK>();
    }

    testing::TemporaryFolder folder;
    HttpServer server;
};

TEST_F(ReportsTest, WithoutAServerNothingWaitsAndLaterReportsLeave) {
    // Nothing is expected to listen on this port, so the first report cannot be delivered.
    DorvoCore::httpVersion->crash_domain = "http://127.0.0.1:1";
    auto start = std::chrono::steady_clock::now();
    DorvoLuaIO::report("s1", "r2", "lost", "town", "3", "4");
    DorvoCore::httpVersion->crash_domain = server.url("");
    DorvoLuaIO::report("s1", "r2", "shop", "town", "3", "4");
    // Both calls together must take under a second: report() may not wait for the connection.
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(1));
    ASSERT_TRUE(server.waitFor(1));
    // Field 4 is the location, after m, productId, serverId and roleId. Finding shop first also
    // shows that the earlier report was not redirected to the new address.
    EXPECT_EQ(server.questions()[0].fields().at(4).value, "shop");
}

TEST_F(ReportsTest, TheLogIsUploadedCompressedUnderTheNameOfDeviceAndPlayer) {
    server.answer("/log", {"ok"});
    DorvoVer::setUpdatelog_url(server.url("/log"));
    // With no log file nothing is sent; the wait below would never see exactly one question
    // otherwise.
    NetUtils::uploadLog(false);  // there is none
    std::string log(100'000, 'x');
    Files::write(folder / "outLog.txt", log);
    DorvoLuaIO::playerName = "Ann";
    std::vector<float> progress;
    NetUtils::mCachedCallback = [&](float share) { progress.push_back(share); };
    NetUtils::uploadLog(false);
    DorvoLuaIO::playerName = "Bob";  // the next one, who has no part in it
    // The request can arrive before the sender has heard of its end, so both the question and a
    // final progress of 1 are awaited.
    ASSERT_TRUE(
        framesUntil([&] { return server.questions().size() == 1 && !progress.empty() && progress.back() == 1; }));

    auto fields = server.questions()[0].fields();
    ASSERT_EQ(fields.size(), 5u);
    // The name joins version, PC, player and device. Ann must appear, since the player's name is
    // taken when the upload starts.
    EXPECT_EQ(fields[0], (HttpQuestion::Field{"file_name", "1.2.3_win_Ann_device9.zip"}));
    EXPECT_EQ(fields[1].name + " " + fields[1].fileName, "data outLog.txt");
    Bytes sent = compression::gunzip(fields[1].value);
    // Compared inside EXPECT_TRUE so that a failure does not print 100,000 characters.
    EXPECT_TRUE(std::string(sent.begin(), sent.end()) == log);
    EXPECT_EQ(fields[2], (HttpQuestion::Field{"project_name", "KVRT_tw_tw"}));
    EXPECT_EQ(fields[3], (HttpQuestion::Field{"device_num", "1.2.3_win_Ann_device9"}));
    EXPECT_EQ(fields[4], (HttpQuestion::Field{"local", "tw"}));
    // The callback refers to the local vector and must not outlive it.
    NetUtils::mCachedCallback = nullptr;
}

}  // namespace
}  // namespace dorvo
