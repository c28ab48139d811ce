/*
 * Publishes content and checks the outcome from the receiving end. Some tests change the sources
 * of the fixture's server, publish them and look at what was written, fetched or thrown; others
 * run the command-line tools or call the packing functions directly. To act as a phone,
 * askAsAPhone walks from the app's own configuration to the patch list and leaves the list and its
 * address in the fixture. install needs both to fetch a package, compare it with the list and
 * register it with UpdateVerControl, so after a further publication askAsAPhone has to run again
 * before install.
 */
#include <curl/curl.h>

#include <algorithm>
#include <filesystem>
#include <set>
#include <thread>

#include "../../tools/packing/ResourcePackages.h"
#include "engine/assets/AssetPackage.h"
#include "engine/data/Checksum.h"
#include "engine/data/Json.h"
#include "engine/data/Zip.h"
#include "engine/drawing/Sprite.h"
#include "engine/drawing/Texture2D.h"
#include "engine/scene/SceneObject.h"
#include "support/Program.h"
#include "update/PatchesVO.h"
#include "update/UpdateTest.h"
#include "update/UpdateVerControl.h"
#include "update/VersionControl.h"

namespace dorvo {
namespace {

// Keeps the state that the steps of an update hand on: askAsAPhone fills list and patches, install
// reads them.
class ContentServerTest : public testing::UpdateTest {
protected:
    /// The body, or the status when it is a refusal.
    std::string fetch(const std::string& url, const char* range = nullptr) {
        // Redirects aren't followed, so one would come back as its status, such as "302". A body
        // can't be told from a status by type: a test that expects "404" relies on no file holding
        // just that text.
        std::string body;
        CURL* client = curl_easy_init();
        curl_easy_setopt(client, CURLOPT_URL, url.c_str());
        curl_easy_setopt(client, CURLOPT_CAINFO, getenv("DORVO_CERTIFICATE"));
        // An empty string turns off proxies altogether, also those that environment variables
        // name, so requests go straight to the local server.
        curl_easy_setopt(client, CURLOPT_PROXY, "");
        // Without this, curl itself would resolve "/../" before sending, and the server would
        // never get to see such a path.
        curl_easy_setopt(client, CURLOPT_PATH_AS_IS, 1L);
        // A null range asks for the whole file.
        curl_easy_setopt(client, CURLOPT_RANGE, range);
        curl_easy_setopt(client, CURLOPT_WRITEDATA, &body);
        // curl_easy_setopt is variadic and would take the lambda as an object; the plus turns it
        // into the plain function pointer that curl calls.
        curl_easy_setopt(
            client, CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t size, std::string* to) {
                to->append(data, size);
                // Any other number than the size received makes curl abort the transfer.
                return size;
            });
        EXPECT_EQ(curl_easy_perform(client), CURLE_OK) << url;
        long status = 0;
        curl_easy_getinfo(client, CURLINFO_RESPONSE_CODE, &status);
        curl_easy_cleanup(client);
        return status < 300 ? body : std::to_string(status);
    }

    /// Follows the addresses from the app to the patch list, as a phone does.
    void askAsAPhone() {
        // A failed ASSERT returns only from this method, not from the test. Callers therefore wrap
        // it in ASSERT_NO_FATAL_FAILURE, or they would go on with an old list.
        const Ref<VersionListVO> app = DorvoCore::packclientVersion;
        ASSERT_TRUE(app->parser(Files::readText(server.app() + "/resources/config/AppConfig.xml")));
        const std::string mirror = app->clientConf_a->at(0);
        DorvoServices::clientConfURL = "http://" + mirror;
        const Ref<VersionListVO> remote = create<VersionListVO>();
        ASSERT_TRUE(remote->parserJson(fetch("https://" + mirror + "/version/" + app->PRODUCTCODE + "/client/dorvo/" +
                                             app->SSF + "/clientConf.json?7")));
        // The tests read the tag from here, and the version in it is also what the patch list's
        // address ends with.
        DorvoCore::httpVersion = remote;
        patches = "http://" + remote->getCDN(0) + "/" + remote->cache_res_url + "/" + app->APPVERSION + "/";
        ASSERT_TRUE(list->parser(fetch(patches + "Patches.json?" + remote->res_version)));
    }

    /// Fetches and checks a package, and answers its paths.
    std::string install(const std::string& key) {
        // The key is a patch number or a span of them, as in "2" or "0_2". Size and checksum are
        // compared before the package is stored, both against the list that askAsAPhone read last.
        const std::string content = fetch(patches + key + ".pkg");
        EXPECT_EQ(content.size(), list->getSize(key));
        EXPECT_EQ(std::to_string(checksum::crc32(content)), list->getCRC(key));
        Files::write(packages + "/" + key + ".pkg", content);
        // Emptied first, so the answer names the files of this package alone and not those of
        // packages installed before. It also means that a later lookup finds only what the last
        // install brought.
        UpdateVerControl::lst_path = nullptr;
        EXPECT_EQ(UpdateVerControl::parserPath(packages + "/" + key + ".pkg", false, false, false), 0);
        std::string paths;
        // A space follows each path, the last one too, which is why the expected texts end in one.
        for (auto& [path, entry] : UpdateVerControl::lst_path->entries) paths += path.text() + " ";
        return paths;
    }

    testing::ContentServer server;
    const Ref<PatchesVO> list = create<PatchesVO>();
    std::string patches;
};

// Starts with a full publication, follows with two patches and a publication without changes, then
// installs each package and opens what came with the last.
TEST_F(ContentServerTest, EachPublicationAddsAPackageWithWhatHasChanged) {
    const std::string pictures = testing::contentFolder() + "/resources/dressup/";
    server.resource("shop/sign.png", std::string(view(Files::read(pictures + "cat.png"))));
    server.resource("shop/door.template", R"({"name": "door", "RawImage": {"texture": "shop/sign.png"}})");
    server.script("ui/Shop", "return 1");
    server.publish();
    ASSERT_NO_FATAL_FAILURE(askAsAPhone());
    EXPECT_EQ(list->MaxVersion, 0);
    // The server list is offered twice, zipped and plain. The zip's first entry has to equal the
    // plain text.
    const std::string firstTag = DorvoCore::httpVersion->res_version, zipped = fetch(DorvoServices::serverListURL);
    EXPECT_EQ(view(ZipReader::fromMemory({zipped.begin(), zipped.end()}).read(0)),
              fetch(DorvoServices::serverListURL2));
    ZipReader archive = ZipReader::open(server.app() + "/lua/lua.zip");
    // The app's script archive opens as a zip, but a plain read of an entry is refused with a
    // FormatError.
    EXPECT_THROW(archive.read(0), FormatError);
    EXPECT_TRUE(
        AssetPackage::open(server.app() + "/res/ui/gui/global/loginanim.resbundle")->load<SceneObject>("loginAnim"));
    EXPECT_FALSE(Files::exists(server.app() + "/res/ui/packconfig.resbundle"));

    server.script("ui/Shop", "return 2");
    EXPECT_EQ(server.publishPatch().patch, 1);
    server.resource("shop/sign.png", std::string(view(Files::read(pictures + "card.png"))));
    EXPECT_EQ(server.publishPatch().patch, 2);
    // Publishing unchanged sources keeps the number at 2, so players aren't sent an empty package.
    EXPECT_EQ(server.publishPatch().patch, 2) << "nothing has changed";
    ASSERT_NO_FATAL_FAILURE(askAsAPhone());
    EXPECT_NE(DorvoCore::httpVersion->res_version, firstTag);
    EXPECT_EQ(list->MaxVersion, 2);
    EXPECT_EQ(install("1"), "/ui/Shop.lua ");
    EXPECT_EQ(install("0_1"), "/ui/Shop.lua ");
    // Only the picture was changed, yet the door comes along: its package carries the picture it
    // shows, so its content has changed too. "2" holds the step from 1 to 2, while "0_2" below
    // holds everything since 0, the script from patch 1 included.
    EXPECT_EQ(install("2"), "/res/ui/shop/door.resbundle /res/ui/shop/sign.resbundle ");
    EXPECT_EQ(install("0_2"), "/ui/Shop.lua /res/ui/shop/door.resbundle /res/ui/shop/sign.resbundle ");

    bool found = false;
    const auto entry = UpdateVerControl::getFile(VersionControl::checkNewUIFile("shop/door", nullptr, found));
    // The bundle isn't a file of its own. It lies inside the downloaded package, and start is
    // where it begins there.
    const Ref<AssetPackage> door = AssetPackage::open(entry->updateFile, entry->start);
    EXPECT_TRUE(door->load<SceneObject>("door"));
    EXPECT_TRUE(door->load<Texture2D>("shop/sign"));
}

// Replaces the recorded sum of the door with a fixed one and publishes again. Patch 0 means the
// door was packed to exactly the recorded bytes, so a change in how bundles are written, even a
// harmless one, shows up here as patch 1.
TEST_F(ContentServerTest, WhatDebian13HasPublishedIsNoChange) {
    server.leaveOutSamples();
    server.resource("shop/door.template", R"({"name": "door"})");
    const std::string path = server.what.server + server.publish().patches + "/published.json";
    const Ref<Dictionary> record = json::parse(Files::readText(path)).as<Dictionary>();
    record->get("files").as<Dictionary>()->set(
        "res/ui/shop/door.resbundle", json::object({{"md5", "dfa4f98875ac57b7e14634ec9d89ed83"}, {"patch", 0}}));
    Files::write(path, json::write(record));
    EXPECT_EQ(server.publishPatch().patch, 0);
    server.resource("shop/door.template", R"({"name": "gate"})");
    // The counterpart: with a really different template the same record does lead to a patch.
    EXPECT_EQ(server.publishPatch().patch, 1);
}

TEST_F(ContentServerTest, DrawingsBesideWhatWasExportedReachNoPlayer) {
    server.leaveOutSamples();
    server.resource("shop/sign.png", std::string(view(Picture(3, 2).toPng())));
    server.publish();
    const std::string beside = server.app() + "/resources/shop/";
    // The names cover upper case, a backup's tilde, a second dot before the ending and a numbered
    // backup. Each is added to those before it, and none may lead to a patch or turn up in the
    // app's folder.
    for (const char* drawing : {"sign.psd", "SIGN.PSD", "sign.kra~", "sign.v2.xcf", "place.blend", "place.blend1"}) {
        server.resource(std::string("shop/") + drawing, "layers");
        EXPECT_EQ(server.publish().patch, 0) << drawing;
        EXPECT_FALSE(Files::exists(beside + drawing)) << drawing;
    }
    server.resource("shop/sign.mp4", "a movie");
    EXPECT_EQ(server.publish().patch, 0) << "no package can show it";
    EXPECT_TRUE(Files::exists(beside + "sign.mp4")) << "but it has an address";
}

// A template may name a picture in other ways than its file is spelled, and the package must still
// bring it. The shop reaches the picture in two steps: it is made from the door, and the door's
// child shows the picture.
TEST_F(ContentServerTest, APackageBringsWhatItsFilesNameHoweverTheySpellIt) {
    const std::string picture(view(Picture(3, 2).toPng()));
    const struct {
        const char *file, *name;
    } cases[] = {{"hats/red.png", "hats/red"},
                 {"Red.png", "red"},
                 {"hats/red.png", R"(hats\/red.png)"},
                 {"帽子.png", R"(\u5e3d\u5b50.png)"},
                 {"ÉTÉ😀.jpeg", R"(\u00e9t\u00c9\ud83d\ude00)"}};
    for (const auto& [file, name] : cases) {
        const std::string shown = R"("RawImage": {"texture": ")" + std::string(name) + "\"}";
        const packing::NamedFiles packages = packing::resourcePackages(
            {{"shop.template", R"({"name": "shop", "from": "door"})"},
             {"door.template",
              R"({"name": "door", "tag": "sky", "Text": {"text": "Sky"}, "Dropdown": {"options": ["sky"]},
                  "Button": {"targetGraphic": "sky"}, "children": [{"name": "sky", )" +
                  shown + "}]}"},
             {"sky.template", R"({"name": "sky"})"},
             {"hats/red.template", R"({"name": "another red one"})"},
             {file, picture}});
        const auto shop = std::ranges::find(packages, "res/ui/shop.resbundle", &packing::NamedFile::name);
        ASSERT_NE(shop, packages.end());
        const Ref<AssetPackage> package = AssetPackage::open(Bytes(shop->content.begin(), shop->content.end()));
        EXPECT_TRUE(package->load<SceneObject>("shop")) << name;
        // The door uses the word "sky" as a tag, a text, an option, a target graphic and a child's
        // name. None of these refers to a file, so the template of that name must stay out.
        EXPECT_FALSE(package->has("sky", classOf<SceneObject>())) << "nothing refers to it";
    }
}

// Red and blue are cut from the sheet and named by the atlas, so they travel in its package and
// get none of their own. The sprite called other is cut from the same sheet, but no atlas names
// it, so it has one.
TEST_F(ContentServerTest, AnAtlasBringsItsSpritesAndASheetIsPackedForNoneOfThem) {
    const std::string picture(view(Picture(3, 2).toPng())), photo(view(Picture(3, 2).toJpeg()));
    const std::string sprite = R"({"class": "Sprite", "fields": {"texture": "icons/sheet.png", "rect": [0, 0, 1, 1]}})";
    const packing::NamedFiles packages = packing::resourcePackages(
        {{"icons.template",
          R"({"name": "icons", "UIAtlas": {"sprites": ["icons/red.data", "icons/blue", "icons/frame", "icons/star.png"]}})"},
         {"icons/blue.data", sprite},
         {"icons/frame.data", R"({"class": "Sprite", "fields": {"texture": "icons/frame.png"}})"},
         {"icons/frame.png", picture},
         {"icons/other.data", sprite},
         {"icons/red.data", sprite},
         {"icons/sheet.jpeg", photo},
         {"icons/sheet.png", picture},
         {"icons/star.png", picture}});
    std::string names;
    for (const packing::NamedFile& file : packages) {
        // Cuts off "res/ui/", which is 7 characters long, and the ending:
        // "res/ui/icons/sheet.resbundle" has its last dot at 18, and the 11 characters from 7 on
        // are "icons/sheet".
        names += file.name.substr(7, file.name.rfind('.') - 7) + " ";
        const Ref<AssetPackage> package = AssetPackage::open(Bytes(file.content.begin(), file.content.end()));
        if (file.name == "res/ui/icons.resbundle") {
            for (const char* name : {"icons/red", "icons/blue", "icons/frame", "icons/star"})
                EXPECT_TRUE(package->load<Sprite>(name)) << name;
        }
        if (file.name == "res/ui/icons/sheet.resbundle") {
            // A .jpeg and a .png share the path "icons/sheet", and the sprites ask for the .png,
            // so that one has to come first.
            EXPECT_EQ(package->names().front(), "icons/sheet.png") << "not the forgotten one";
        }
    }
    EXPECT_EQ(names, "icons icons/frame icons/other icons/sheet icons/star ");
}

TEST_F(ContentServerTest, WhatPhonesCouldntReadIsRefusedBeforeAnythingIsWritten) {
    server.leaveOutSamples();
    // A complaint has to lead the author to the spot. The first script has an "if" without "then"
    // in its second line, so the message must contain "ui/Shop.lua:2: ".
    const struct {
        const char *file, *content, *complaint;
    } cases[] = {
        {"scripts/ui/Shop.lua", "local open = true\nif open the", "ui/Shop.lua:2: "},
        {"scripts/compiled.lua", "\x1bLJ\x02", "compiled.lua: "},
        {"content/scripts/dorvo/zorBex/Rect.lua", "return {", "dorvo/zorBex/Rect.lua:1: "},
        {"content/scenes/main.scene", "[{]", "main.scene: JSON"},
        {"content/resources/shop/door.template", "{\n\"name\": door}",
         "shop/door.template: JSON: parse error at line 2"},
        {"content/resources/shop/sign.gltf", "{\"uri\": ", "shop/sign.gltf: "},
        {"content/resources/hat/skin.001.png", "", "hat/skin.001.png: "},
        {"content/res/ui/hat/skin.001.resbundle", "", "hat/skin.001.resbundle: "},
        {"content/resources/config/server_list.json", "[1,", "server_list.json: JSON"},
        {"content/resources/config/clientConf.json",
         R"({"res_url": "res", "serverlist_group": 1, "toolbar_type": 0, "func_open": "66, 73,"})",
         "clientConf.json: func_open: "},
        {"content/resources/config/clientConf.json", R"({"res_url": "res", "serverlist_group": "main"})",
         "clientConf.json: toolbar_type: "},
        {"content/resources/config/clientConf.json", R"({"res_url": "res", "toolbar_type": 0})", "serverlist_group"},
    };
    for (const auto& one : cases) {
        // Keeps what the file held, or an empty string if there was none, so that each case spoils
        // just one file and the next starts from good sources.
        const std::string path = server.folder / one.file, before = Files::exists(path) ? Files::readText(path) : "";
        Files::write(path, one.content);
        try {
            server.publish();
            ADD_FAILURE() << one.file << " was published";
        } catch (const Error& error) {
            EXPECT_NE(std::string(error.what()).find(one.complaint), std::string::npos) << error.what();
        }
        // Neither folder may exist even after many refused attempts: everything is checked before
        // the first write.
        EXPECT_FALSE(Files::exists(server.what.server) || Files::exists(server.app())) << one.file;
        Files::remove(path);
        if (!before.empty()) Files::write(path, before);
    }
    // GameMain.lua has to lie at the top of the scripts, not just somewhere among them.
    Files::move(server.folder / "scripts/GameMain.lua", server.folder / "scripts/ui/GameMain.lua");
    EXPECT_THROW(server.publish(), ArgumentError);
    EXPECT_FALSE(Files::exists(server.what.server));
    Files::move(server.folder / "scripts/ui/GameMain.lua", server.folder / "scripts/GameMain.lua");
    // The link points to the folder it lies in, so whoever followed it would go round in circles.
    std::filesystem::create_directory_symlink(server.what.scripts, server.what.scripts + "/linked");
    EXPECT_THROW(server.publish(), ArgumentError);
    EXPECT_FALSE(Files::exists(server.what.server));
    std::filesystem::rename(server.what.scripts + "/linked",
                            server.what.scripts + "/.linked");  // hidden ones don't count
    // Success here also shows that the refusals above came from the spoiled files and not from the
    // rest of the sources.
    server.publish();
}

// Six programs publish to the same two folders at the same time. Their scripts differ, so each one
// that gets its turn finds a change: the first makes version 0 and the others patches 1 to 5. Two
// that overlapped could both take the same number, and the highest would be below 5.
TEST_F(ContentServerTest, ThoseThatPublishAtOnceTakeTurns) {
    server.leaveOutSamples();
    const int count = 6;
    std::vector<std::thread> authors;
    for (int i = 0; i < count; ++i) {
        const std::string scripts = folder / std::to_string(i);
        Files::write(scripts + "/GameMain.lua", "return " + std::to_string(i));
        // The folder's name is copied into the thread, as the loop's own variable is gone by the
        // time it is used.
        authors.emplace_back([=, this] {
            const testing::ProgramRun run = testing::runTool(
                "make_content",
                {"host:1", server.what.server, server.app(), "--content", server.what.content, "--scripts", scripts});
            EXPECT_EQ(run.status, 0) << run.log;
        });
    }
    // The list is complete, and the fixture free to go, only after all have ended.
    for (std::thread& author : authors) author.join();
    ASSERT_TRUE(list->parser(Files::readText(server.what.server + "/res/1.0.0/Patches.json")));
    EXPECT_EQ(list->MaxVersion, count - 1);
}

TEST_F(ContentServerTest, EachListOfAnyVersionChangesTheTagAndOnlyANewerAppTheVersion) {
    server.leaveOutSamples();
    std::set<std::string> tags;
    auto publish = [&](const std::string& version) {
        server.what.version = version;
        // The number of tags so far goes into the script, so each publication has new content and
        // a reason for a new tag.
        server.script("edition", "return " + std::to_string(tags.size()));
        const std::string path = server.what.server + server.publishPatch().clientConf;
        const Ref<Dictionary> remote = json::parse(Files::readText(path)).as<Dictionary>();
        EXPECT_TRUE(tags.insert(remote->get("res_version").text()).second) << version;
        return remote->get("app_version").text();
    };
    for (const char* version : {"1.9.0", "1.9.0"}) EXPECT_EQ(publish(version), "1.9.0");
    // Versions are compared by their numbers: 1.10.0 is newer than 1.9.0, though as text it sorts
    // before it. Publishing 1.9.0 in between doesn't take the announced version back.
    for (const char* version : {"1.10.0", "1.9.0", "1.10.0"}) EXPECT_EQ(publish(version), "1.10.0");
    // A version set by hand wins over the newest one published.
    server.what.remote["app_version"] = "1.9.0";
    EXPECT_EQ(publish("1.10.0"), "1.9.0") << "who says so has a reason";
}

TEST_F(ContentServerTest, WhoeverLocksPlayersOutHearsOfIt) {
    server.leaveOutSamples();
    const struct {
        const char *version, *updateType, *setVersion, *lockedOut;
    } steps[] = {{"1.9.0", "1", "", ""},
                 {"1.10.0", "1", "1.9.0", ""},
                 {"1.10.0", "1", "", "1.9.0"},
                 {"1.10.0", "1", "", ""},
                 {"1.11.0", "0", "", ""}};
    // The second step publishes 1.10.0 but still announces 1.9.0, so nobody is shut out. The third
    // drops that hold, and the report names 1.9.0. Repeating it reports nothing new, and neither
    // does 1.11.0 with update type 0.
    for (const auto& [version, updateType, setVersion, lockedOut] : steps) {
        server.what.version = version;
        // Replaces all settings, so a version held back in one step doesn't carry over to the
        // next.
        server.what.remote = {{"update_type", updateType}};
        if (*setVersion) server.what.remote["app_version"] = setVersion;
        EXPECT_EQ(server.publishPatch().lockedOut, lockedOut) << version;
    }
}

TEST_F(ContentServerTest, TheServerHandsOutRangesOfItsFolderAndNothingElse) {
    Files::write(server.what.server + "/a b.txt", "0123456789");
    Files::write(server.folder / "secret", "key");
    for (std::string scheme : {"http://", "https://"}) {
        const std::string base = scheme + server.what.address;
        // Both ends of a range count: "2-4" gives 234 and "8-" gives 89. The %20 has to be decoded
        // for the file to be found at all.
        EXPECT_EQ(fetch(base + "/a%20b.txt", "2-4") + fetch(base + "/a%20b.txt", "8-"), "23489");
        // %2e%2e is ".." once decoded, "/" is the folder itself, %zz is no valid escape, and %00
        // puts a null character after the name of a file that does exist. Each gets the same
        // answer as a missing file.
        for (const char* path : {"/../secret", "/%2e%2e/secret", "/", "/%zz%", "/a%20b.txt%00"})
            EXPECT_EQ(fetch(base + path), "404") << path;
    }
}

TEST_F(ContentServerTest, TheCommandsWriteWhatTheyPromiseAndSpareOtherFolders) {
    auto make = [&](const std::string& app) {
        return testing::runTool("make_content", {"host:1", folder / "server", app, "--content", server.what.content,
                                                 "--scripts", server.what.scripts});
    };
    Files::write(folder / "mine/letter.txt", "");
    // Refused as the app's folder are one that holds something else, one inside the server's
    // folder and the content's own folder.
    for (const std::string& app : {folder / "mine", folder / "server/app", server.what.content})
        EXPECT_EQ(make(app).status, 1) << app;
    EXPECT_TRUE(Files::exists(folder / "mine/letter.txt"));
    const testing::ProgramRun run = make(folder / "app");
    ASSERT_EQ(run.status, 0) << run.log;
    EXPECT_NE(run.output.find(" is new."), std::string::npos) << "players may have come from another folder";
    // The notice belongs to the first publication; a repeated one into the same folders leaves it
    // out.
    EXPECT_EQ(make(folder / "app").output.find(" is new."), std::string::npos);
    EXPECT_TRUE(ZipReader::open(folder / "app/lua/lua.zip").find("GameMain.lua"));
    for (const char* source : {"/game", "/samples"}) EXPECT_FALSE(Files::exists(folder / "app" + source)) << source;

    EXPECT_EQ(testing::runTool("pack_update", {"package", packages + "/3.pkg", folder / "mine"}).status, 0);
    // The list is made from the packages lying in the folder, so the package has to be written
    // first. Its file name, 3, becomes the key.
    EXPECT_EQ(testing::runTool("pack_update", {"list", folder / "list.json", packages}).status, 0);
    ASSERT_TRUE(list->parser(Files::readText(folder / "list.json")));
    EXPECT_EQ(list->getSize("3"), Files::size(packages + "/3.pkg"));
    // A comma, a bar or a dot in a folder's name is refused when packing.
    for (const char* name : {"a,b.png", "a|b", "v1.2/a.lua"})
        EXPECT_THROW(packing::package({{name, ""}}), ArgumentError);
}

TEST_F(ContentServerTest, SubPackagesAndExpansionsAreWrittenAsTheStoreReadsThem) {
    Files::write(folder / "sub/A.txt", "a");
    Files::write(folder / "exp/b.txt", "b");
    Files::write(folder / "exp/lua.zip", "scripts");
    ASSERT_EQ(testing::runTool("pack_update", {"subpackage", folder / "sub.pkg", folder / "sub"}).status, 0);
    ASSERT_EQ(testing::runTool("pack_update", {"expansion", folder / "exp.pkg", folder / "exp"}).status, 0);
    // The third argument marks a subpackage and the fourth an expansion.
    ASSERT_EQ(UpdateVerControl::parserPath(folder / "sub.pkg", false, true, false), UpdateVerControl::done);
    ASSERT_EQ(UpdateVerControl::parserPath(folder / "exp.pkg", false, false, true), UpdateVerControl::done);
    // The file was packed as "A.txt" and is found by its name in lower case.
    EXPECT_EQ(view(UpdateVerControl::getFile("/a.txt")->read()), "a");
    EXPECT_EQ(view(UpdateVerControl::getFile("/b.txt")->read()), "b");
    // An expansion's lua.zip is put into the cache as a file instead of being registered in the
    // store like b.txt.
    EXPECT_EQ(Files::readText(cache + "/lua.zip"), "scripts");
    EXPECT_FALSE(UpdateVerControl::checkIsExist("/lua.zip"));
}

}  // namespace
}  // namespace dorvo
