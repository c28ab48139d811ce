/*
 * Feeds the launch's records with small XML and JSON texts and checks what they set: the packaged
 * configuration, the remote one, the patch list and the external list. Reading a remote
 * configuration reaches far beyond its record, into service addresses, static switches of many
 * classes and saved data. Tests therefore set the state it depends on first, then call remote and
 * look at those globals.
 */
#include "app/DorvoGame.h"
#include "base/GameSaveData.h"
#include "base/StringConcat.h"
#include "base/StringUtils.h"
#include "config/DorvoVer.h"
#include "config/PackConfig.h"
#include "core/TimeManager.h"
#include "effects/EffectInfoEditor.h"
#include "engine/data/Json.h"
#include "engine/object/Text.h"
#include "engine/platform/NativeSide.h"
#include "engine/platform/Platform.h"
#include "engine/scene/SceneObject.h"
#include "launch/Loading.h"
#include "media/DorvoVideo.h"
#include "resources/DorvoLoader.h"
#include "resources/loading/BundleGroupLoader.h"
#include "script/DorvoLuaBinder.h"
#include "sdk/CollectionManager.h"
#include "sdk/GameReport.h"
#include "sdk/SDK.h"
#include "sdk/SDKProxyManager.h"
#include "support/Game.h"
#include "support/Script.h"
#include "ui/widgets/images/DorvoImage.h"
#include "ui/widgets/lists/ItemTemplate.h"
#include "ui/widgets/lists/scrolling/DorvoScrollContainerBase.h"
#include "update/ExternalJSON.h"
#include "update/PatchesVO.h"
#include "update/UpdateTest.h"
#include "update/UpdateVerControl.h"
#include "update/VersionControl.h"
#include "update/download/DorvoLoadPKGManager.h"

namespace dorvo {
namespace {

using RecordsTest = testing::UpdateTest;

// Holds the attributes the tests rely on, such as version 1.2.3, SSF 7 and the product code
// "code". The text in more is added as further attributes and inside as child elements.
std::string appConfig(const std::string& more, const std::string& inside = "") {
    return R"(<AppConfig PC="pc" OPR="o" SSF="7" INNER="0" PRODUCTCODE="code" PRODUCTID="30" PLUGIN="p" )"
           R"(APPVERSION="1.2.3" CLIENTCONF="a,b" )" +
           more + ">" + inside + "</AppConfig>";
}

/// Reads a remote configuration as the launch does.
Ref<VersionListVO> remote(const std::string& more) {
    // The record becomes the global one before it is parsed. The fixed text ends with a comma, so
    // more must hold at least one member and no trailing comma.
    DorvoCore::httpVersion = create<VersionListVO>(false);
    EXPECT_TRUE(DorvoCore::httpVersion->parserJson(R"({"app_version": "1.2.3", "toolbar_type": 2, )" + more + "}"));
    return DorvoCore::httpVersion.get();
}

TEST_F(RecordsTest, AnAppConfigIsReadWithItsDefaultsOrRefused) {
    Ref<VersionListVO> record = create<VersionListVO>(false);
    // An empty res_v means -1, while text that is no number is refused further down. 4294967295 is
    // the largest checksum that fits 32 bits, and the size of 5,000,000,000 needs more than 32.
    ASSERT_TRUE(record->parser(appConfig(R"(res_v="" log="1" pkgCrcs="1|22|4294967295" downRes="4" )"
                                         R"(pkgByteSize_obb_patch="5000000000" pkgCrc_obb_main="9")")));
    EXPECT_EQ(record->res_v, -1);
    EXPECT_TRUE(record->forceLog);
    EXPECT_EQ(record->pkgCrcs, (std::vector<std::uint32_t>{1, 22, 4294967295}));
    // An absent list stays unset, which is different from an empty one.
    EXPECT_FALSE(record->pkgCrcs_obb_main);
    EXPECT_EQ(record->pkgByteSize_obb_patch, 5'000'000'000);
    // Joining the three shows at once that the one given is "9" and the other two are empty.
    EXPECT_EQ(record->pkgCrc_obb_main + record->pkgCrc_obb_patch + record->pkgCrc, "9");
    EXPECT_EQ(record->downRes_version, 4);
    EXPECT_EQ(record->clientConf_a, (std::vector<std::string>{"a", "b"}));
    EXPECT_EQ(DorvoVer::reportVersion(), "1.2.3");

    // Each text breaks one rule: nothing at all, cut off within the tag, another root, a required
    // attribute renamed, a word for a number, a negative checksum, and 4294967296, one more than
    // 32 bits hold. parser answers false to them and doesn't throw.
    for (const std::string& bad : {std::string(), appConfig("").substr(0, 60), std::string("<Other/>"),
                                   text::replace(appConfig(""), "PLUGIN", "X"), appConfig(R"(res_v="x")"),
                                   appConfig(R"(pkgCrcs="1|-2")"), appConfig(R"(myv="4294967296")")})
        EXPECT_FALSE(create<VersionListVO>(false)->parser(bad)) << bad;
}

TEST_F(RecordsTest, OnlyThePackagedRecordOfARealBuildTakesTheDevicesVersion) {
    Platform::current = Platform::Kind::android;
    // The device's answers come from a file, so it has to be loaded again after each change.
    auto deviceSays = [&](const std::string& version) {
        Files::write(folder / "sdk.json", R"({"values": {"VersionName": ")" + version + "\"}}");
        NativeSide::load(folder / "sdk.json");
    };
    deviceSays("");
    Tolvane::SDKProxyManager::Initialize();
    SceneObject::make("sdk")->add<SDK>();
    auto versionOf = [](bool packaged) {
        Ref<VersionListVO> record = create<VersionListVO>(packaged);
        record->parser(appConfig(""));
        return record->APPVERSION;
    };
    // An empty answer from the device leaves the version in the record. Once it says 4.5.6, that
    // wins only for a packaged record outside the test environment.
    EXPECT_EQ(versionOf(true), "1.2.3");
    deviceSays("4.5.6");
    EXPECT_EQ(versionOf(true), "4.5.6");
    EXPECT_EQ(versionOf(false), "1.2.3");
    PackConfig::GetInstance()->is_Test_Environment = true;
    EXPECT_EQ(versionOf(true), "1.2.3");
}

TEST_F(RecordsTest, WritingBackChangesWhatAnUpdateChangesAndSaysWhetherItWorked) {
    // These attributes are present but empty or zero because writing back expects to find them.
    // The foreign attribute and the child element show that everything else is kept.
    const std::string own = R"(own="x" res_v="0" res_version="" server_list_version="" sound_version="")";
    Ref<VersionListVO> record = create<VersionListVO>(false);
    ASSERT_TRUE(record->parser(appConfig(own, "<child/>")));
    DorvoCore::patches = create<PatchesVO>();
    DorvoCore::patches->MaxVersion = 9;
    auto cached = [] { return Files::readText(VersionControl::getXMLPath()); };
    // Zero stands for the patch list's MaxVersion, 9 here, unless force is set, when it is written
    // as it is. Any other number is written directly, as 5 is.
    for (auto [n, force, written] : {std::tuple{0, false, "9"}, {0, true, "0"}, {5, false, "5"}}) {
        ASSERT_TRUE(record->writeToCacheAfterUpdate(n, force));
        EXPECT_NE(cached().find(std::string("res_v=\"") + written + "\""), std::string::npos) << cached();
    }
    remote(R"("res_version": "r", "server_list_version": "s", "voicepkg_version": "v", "respkg_version": "3")");
    // The chain stops at the first write that fails, so the text compared below is complete only
    // if all five succeed.
    EXPECT_TRUE(record->writeToCacheAfterUpdate2() && record->writeToCacheAfterUpdate3() &&
                record->writeToCacheAfterUpdate4() && record->writeSoundPkgVersion() &&
                record->writeDownResPkgVersion());
    // Existing attributes keep their place and res_v is still 5 from the loop's last round.
    // downRes and exp_crc_checked weren't in the source and are appended at the end.
    EXPECT_NE(cached().find(R"(CLIENTCONF="a,b" own="x" res_v="5" res_version="r" server_list_version="s" )"
                            "sound_version=\"v\" downRes=\"3\" exp_crc_checked=\"1\">\n  <child />"),
              std::string::npos)
        << cached();

    Files::remove(cache + "/config");
    // A plain file takes the place of the folder, so the write can't succeed, and the caller
    // learns it from the result.
    Files::write(cache + "/config", "in the way");
    EXPECT_FALSE(record->writeToCacheAfterUpdate(6, false));
    Files::remove(cache + "/config");
    // This configuration has none of the version attributes. The write is refused before any file
    // is created, so no incomplete cache is left to be read at the next start.
    ASSERT_TRUE(record->parser(appConfig("")));
    EXPECT_FALSE(record->writeToCacheAfterUpdate(6, false)) << "it lacks the attributes";
    EXPECT_FALSE(Files::exists(VersionControl::getXMLPath()));
}

// True means that the client is older, and for equal versions the third argument is the answer.
// The parts are weighed into one number, so 1.10.0 isn't older than 2.0.0: its 10 weighs at least
// as much as one step of the first part. 1.9.9 still ranks below 2.0.0.
TEST_F(RecordsTest, VersionsCompareByTheirWeight) {
    for (auto [client, server, same, older] : {std::tuple{"1.2.3", "1.2.4", false, true},
                                               {"1.2.3", "1.2.3", false, false},
                                               {"1.2.3", "1.2.3", true, true},
                                               {"1.10.0", "2.0.0", false, false},
                                               {"2.0.0", "1.9.9", true, false}})
        EXPECT_EQ(VersionListVO::checkVer(client, server, same), older) << client << " " << server;
    for (const char* bad : {"1.2", "1.x.3", ""}) EXPECT_THROW(VersionListVO::getVersionNumber(bad), FormatError);
}

TEST_F(RecordsTest, TheRemoteConfigurationNamesTheAddressesOfThisStart) {
    // The packaged record and clientConfURL have to be set before the remote text is read, because
    // the addresses are put together during that reading: "code", "pc" and 7 come from here.
    DorvoCore::packclientVersion->parser(appConfig(""));
    DorvoServices::clientConfURL = "http://mirror";
    Ref<VersionListVO> record =
        remote(R"("open_https": 1, "res_url": "http://r/p", "serverlist_group": "g", )"
               R"("domain_proxy": "login", "cdn_list": "a$http://c1,none,b$c2", "log_rec": "2", )"
               R"("age_version": "", "log_upload_url": "up", "share_video_url": "video")");
    EXPECT_EQ(record->res_url + " " + record->cache_res_url, "https://r/p http://r/p");
    // Commas separate the entries and the address follows the "$". "none" has no "$" and gives an
    // empty address but keeps its position, so indexes still match the list; "c2" has no scheme to
    // change. Indexes outside 0 to 2 give an empty string.
    EXPECT_EQ(record->getAllCDN(), (std::vector<std::string>{"https://c1", "", "c2"}));
    EXPECT_EQ(record->getCDN(-1) + record->getCDN(3), "");
    EXPECT_EQ(DorvoServices::serverListURL, "https://mirror/version/code/client/g/7/server_list.zip");
    EXPECT_EQ(DorvoServices::loginURL, "https://login/code/pc/login.do");
    EXPECT_EQ(DorvoServices::serverdynDataURL, "https://mirror/dynData/");
    // An empty age_version and an absent applyidfa_status both read as "0", hence "00" before
    // "video".
    EXPECT_EQ(record->age_version + record->applyidfa_status + record->shareVideoUrl, "00video");
    EXPECT_EQ(DorvoVer::logRec, 2);
    EXPECT_EQ(DorvoVer::updatelog_url(), "up");

    DorvoCore::clientVersion->APPVERSION = "1.2.3";
    // The review addresses apply only on an iPhone whose version is listed as a whole: "1.2.30"
    // contains "1.2.3" but doesn't match it, and Android ignores the list.
    for (auto [platform, reviewed, expected] : {std::tuple{Platform::Kind::iphone, "1.0.0,1.2.3", "rr rc rp"},
                                                {Platform::Kind::iphone, "1.2.30", "r c p"},
                                                {Platform::Kind::android, "1.2.3", "r c p"}}) {
        Platform::current = platform;
        record = remote(R"("res_url": "r", "cdn_list": "$c", "domain_proxy": "p", "review_open_state": "1", )"
                        R"("review_res_url": "rr", "review_cdn_list": "$rc", "review_domain_proxy": "rp", )"
                        R"("sh_version_list": ")" +
                        std::string(reviewed) + "\"");
        EXPECT_EQ(record->res_url + " " + record->getCDN(0) + " " + record->domain_proxy, expected);
    }
}

TEST_F(RecordsTest, EachSwitchFollowsItsOwnNumber) {
    // Each row gives the number in func_open, the flag it drives and the flag's value when listed.
    // False in the last column marks a flag that is on by default and that its number turns off.
    const std::tuple<int, bool*, bool> switches[] = {
        {74, &GameReport::toggle_1, false},
        {75, &TimeManager::flag2, true},
        {83, &EffectInfoEditor::flag, false},
        {84, &DorvoLoadPKGManager::userCURL, true},
        {85, &StringUtils::flag2, true},
        {86, &StringUtils::flag3, true},
        {91, &StringConcat::flag3, false},
        {93, &UpdateVerControl::flag3, true},
        {94, &BundleGroupLoader::flag1, false},
        {97, &UpdateVerControl::flag5, false},
        {98, &DorvoLoader::load_flag3, false},
        {99, &DorvoVideo::flag11, true},
        {105, &DorvoImage::downloadNeedCompress, true},
        {107, &SDK::flag33, true},
        {112, &DorvoScrollContainerBase::flag12, true},
        {116, &BundleGroupLoader::flag2, false},
        {117, &DorvoLuaBinder::flag1, true},
        {121, &SDK::flag6, true},
        {124, &ItemTemplate::pooling, false},
        {1000, &DorvoVer::bIsSkipDownloadPatches, true},
        {1001, &DorvoVer::bIsDelayInitSDK, true},
    };
    // Each reading lists one number and all flags are compared, so a number that moves a second
    // flag, or a flag not reset from the round before, is caught. For 74, listed gives true ==
    // false, so toggle_1 must be off; unlisted gives false == false, so it must be on.
    for (const auto& listed : switches) {
        remote(R"("func_open": "0,-3,)" + std::to_string(std::get<0>(listed)) + "\"");
        for (auto [number, flag, onWhenListed] : switches)
            EXPECT_EQ(*flag, (number == std::get<0>(listed)) == onWhenListed) << number;
    }
    EXPECT_FALSE(DorvoCore::httpVersion->isOpen(0));
    testing::Script script;
    EXPECT_EQ(script("return tostring(DorvoComponent.flag_11)"), "true");
    // 66 beside 110 selects the new loader, 66 beside 122 doesn't, and in the Windows editor it is
    // selected even with an empty list.
    EXPECT_TRUE(remote(R"("func_open": "66,110")")->new_lua_loader);
    EXPECT_EQ(script("return tostring(DorvoComponent.flag_11)"), "false");
    EXPECT_FALSE(remote(R"("func_open": "66,122")")->new_lua_loader);
    Platform::current = Platform::Kind::windowsEditor;
    EXPECT_TRUE(remote(R"("func_open": "")")->new_lua_loader);
}

TEST_F(RecordsTest, TheServerCanHaveAFirstInstallForgetWhoPlayedBefore) {
    // Only 80 together with a first install clears the uid. Both values are set before the
    // reading, since that is when the uid is cleared.
    for (auto [switches, isFirstInstall, left] : {std::tuple{"", true, "7"}, {"80", false, "7"}, {"80", true, ""}}) {
        GameSaveData::uid = "7";
        Loading::isFirstInstall = isFirstInstall;
        remote(R"("func_open": ")" + std::string(switches) + "\"");
        EXPECT_EQ(GameSaveData::uid, left) << switches << isFirstInstall;
    }
}

TEST_F(RecordsTest, TheStartReportFollowsOneLaunchLaterThanTheOthers) {
    using Tolvane::CollectionManager;
    remote(R"("report_start": "0", "report_patch": "1")");
    // report_start was just read as "0", yet this collection is still on: the value counts from
    // the next launch. The patch switch follows its field at once.
    EXPECT_TRUE(CollectionManager::StartupCollection().bSwitch);
    EXPECT_TRUE(CollectionManager::PatchCollection().bSwitch);
    EXPECT_TRUE(CollectionManager::pageCollection().bSwitch);
    // With 103 listed and no report fields, the patch and page collections are both off right
    // after this reading.
    remote(R"("func_open": "103")");
    EXPECT_FALSE(CollectionManager::PatchCollection().bSwitch);
    EXPECT_FALSE(CollectionManager::pageCollection().bSwitch);
}

TEST_F(RecordsTest, FlagsSwitchAsTheirAuthorMeansAndAListCostsNoOtherField) {
    // JSON true and false count like "1" and "0". The list given for log_rec is passed over, and
    // domain_gam after it is still read and moved to https.
    Ref<VersionListVO> record = remote(R"("open_https": true, "report_patch": true, "report_start": false,
                                          "log_rec": [1], "domain_gam": "http://gam")");
    EXPECT_EQ(record->domain_gam, "https://gam");
    EXPECT_EQ(record->report_start, "0");
    EXPECT_TRUE(Tolvane::CollectionManager::PatchCollection().bSwitch);
}

TEST(RemoteRecordTest, TheAppHearsOfAReadingWhenAllIsSet) {
    testing::Game game;
    game.frames(10);
    std::string heard;
    // The listener copies loginURL at the moment of the event, so the test fails if the event is
    // sent before the addresses are set. The address keeps http because open_https isn't given.
    DorvoCore::game->addEventListener("clientConf_loadEnd_event",
                                      [&](DorvoEvent&) { heard += DorvoServices::loginURL; });
    EXPECT_FALSE(create<VersionListVO>()->parserJson("{}"));
    remote(R"("domain_proxy": "login")");
    EXPECT_TRUE(heard.starts_with("http://login/")) << heard;
}

TEST_F(RecordsTest, AnAnswerThatIsNoConfigurationSetsNoSwitch) {
    // A server's error answer is an expected case and returns false, whereas the malformed texts
    // below throw.
    EXPECT_FALSE(create<VersionListVO>()->parserJson(R"({"error": "busy", "func_open": "84"})"));
    for (const char* bad : {"<html>", "[]", R"({"app_version": "1.0.0", "func_open": "84"})",
                            R"({"app_version": "1.0.0", "toolbar_type": "0", "func_open": "84,x"})",
                            R"({"app_version": "1.0.0", "toolbar_type": "0", "func_open": "84", "open_https": "y"})"}) {
        // Several of these texts list 84 correctly and go wrong elsewhere. Switch and address must
        // still be untouched at the end, so the whole text has to be checked before anything is
        // applied.
        EXPECT_THROW(create<VersionListVO>()->parserJson(bad), FormatError) << bad;
        EXPECT_THROW(VersionListVO::checkJson(bad), FormatError) << bad;
    }
    // checkJson only judges: 84 is listed in a valid text and userCURL stays false. A space after
    // the comma and a bare number for toolbar_type are accepted.
    VersionListVO::checkJson(R"({"app_version": "1.0.0", "toolbar_type": 0, "func_open": "66, 84"})");
    EXPECT_FALSE(DorvoLoadPKGManager::userCURL);
    EXPECT_EQ(DorvoServices::loginURL, "");
}

TEST_F(RecordsTest, APatchListAnswersByKey) {
    Ref<PatchesVO> list = create<PatchesVO>();
    // Keys are the file names without ".pkg", so "3" and "0_3" are different packages. The size of
    // 4,000,000,000 doesn't fit a signed 32-bit number.
    ASSERT_TRUE(list->parser(packing::patchList({{"3.pkg", 4'000'000'000, 7}, {"0_3.pkg", 5, 8}})));
    EXPECT_EQ(list->MaxVersion, 3);
    EXPECT_TRUE(list->namesMaxVersion);
    EXPECT_EQ(list->getSize("3"), 4'000'000'000u);
    // An unknown key answers 0 for the size and an empty string for the checksum instead of
    // failing.
    EXPECT_EQ(list->getSize("1"), 0u);
    EXPECT_EQ(json::write(list->getCRC_map()), R"({"3":"7","0_3":"8"})");
    list->delNode("3");
    EXPECT_EQ(list->getCRC("3"), "");

    // The result is false because of "1.zip" and "2", which don't end in ".pkg", but the usable
    // entry and MaxVersion are kept. Packages of the earlier reading are gone, and the missing
    // checksum reads as "0".
    EXPECT_FALSE(
        list->parser(R"({"MaxVersion": "2", "Patch": [{"Name": "1.pkg"}, {"Name": "1.zip"}, {"Name": "2"}]})"));
    EXPECT_EQ(list->MaxVersion, 2);
    EXPECT_EQ(json::write(list->getCRC_map()), R"({"1":"0"})");
    for (const char* bad : {"", "[]", R"({"MaxVersion": "x"})", R"({"Patch": [null]})", R"({"Patch": 3})"})
        EXPECT_FALSE(list->parser(bad)) << bad;
    // An error answer counts as parsed, so true alone doesn't mean that a list was received;
    // namesMaxVersion tells the difference.
    EXPECT_TRUE(list->parser(R"({"error": "busy"})"));
    EXPECT_FALSE(list->namesMaxVersion);

    // createNode takes the name with its extension. The file written below holds this package
    // alone, as the last reading left the list empty.
    list->createNode("1.pkg", 5, "6");
    list->MaxVersion = 1;
    list->createXML(folder / "list.xml");
    EXPECT_EQ(Files::readText(folder / "list.xml"),
              "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<Patches MaxVersion=\"1\">\n"
              "  <Patch Name=\"1.pkg\" Size=\"5\" Crc=\"6\" />\n</Patches>\n");

    auto external = create<Tolvane::ExternalJSON>();
    json::fill(*external, json::parse(R"({"External": [{"Name": "a"}, {"Name": "b", "SegCrc": ["1", "2"]}]})"));
    EXPECT_EQ(external->getItem("b")->SegCrc.size(), 2u);
    // Names must match in case, and an unknown one gives an empty reference.
    EXPECT_FALSE(external->getItem("B"));
}

}  // namespace
}  // namespace dorvo
