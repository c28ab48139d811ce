/*
 * Drives NativeSide with text calls and JSON events and checks what comes back. Results of start,
 * get and callActivity are there at once, while answers to send reach the Ear component on the
 * "sdk" object during later World::frame calls and pile up in one string. A test may first load a
 * JSON file, which replaces built-in values, device facts and replies.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "engine/object/ClassOf.h"
#include "engine/platform/Application.h"
#include "engine/platform/DeviceFacts.h"
#include "engine/platform/NativeSide.h"
#include "engine/platform/Platform.h"
#include "engine/scene/World.h"
#include "support/Paths.h"

namespace dorvo {
namespace {

/// Hears what the native side says.
class Ear : public Component {
public:
    static void describe(ClassOf<Ear>& it) {
        it.extends<Component>();
        // A reply in the loaded file may pick an operation by name; one that picks none arrives
        // here at proxyToGame. The "back " prefix below lets a single string show which of the two
        // was called, and in what order.
        it.operation("proxyToGame", +[](Ear& self, std::string text) { self.heard += text + "\n"; });
        it.operation("onBackBtnPressed", +[](Ear& self, std::string text) { self.heard += "back " + text + "\n"; });
    }
    std::string heard;
};

struct NativeSideTest : ::testing::Test {
    Ref<Ear> ear = SceneObject::make("sdk")->add<Ear>();
    testing::TemporaryFolder folder;

    void load(const std::string& text) {
        // The unnamed stream closes at the end of this statement, so the text is written out
        // before load reads it.
        std::ofstream(folder / "sdk.json") << text;
        NativeSide::load(folder / "sdk.json");
    }
};

TEST_F(NativeSideTest, WithoutAFileAnOrdinaryStartGoesThrough) {
    Platform::current = Platform::Kind::android;
    EXPECT_TRUE(NativeSide::start());
    EXPECT_EQ(NativeSide::get("HasRequisiteSelfPermissions"), "0");
    EXPECT_EQ(NativeSide::get("VersionName"), "1.0.0");
    EXPECT_EQ(NativeSide::get("SDAvailableSize"), "32");
    EXPECT_EQ(NativeSide::get("NoSuchValue"), "");
    EXPECT_EQ(NativeSide::callActivity("getNetWorkType"), Value(4));
    NativeSide::send(R"({"eventName":"doInit","eventData":""})");
    EXPECT_EQ(ear->heard, "");  // never inside the call
    for (int i = 0; i < 2; ++i) World::frame();
    EXPECT_EQ(ear->heard, R"({"eventName":"doInit","eventData":{"code":"100","msg":"","obj":{"omCode":""}}})"
                          "\n");
}

TEST_F(NativeSideTest, AFileSaysOtherwise) {
    load(R"({"available": false, "values": {"AdCode": "9"},
             "device": {"deviceModel": "P7", "network": "carrier", "applicationVersion": "7.0.0"},
             "replies": {"doInit": [{"code": "1"}, {"operation": "onBackBtnPressed", "text": "now"}]}})");
    // Assumed after the file was loaded, yet the file's 7.0.0 still wins below.
    DeviceFacts::assume("applicationVersion", "1.1.0");
    EXPECT_FALSE(NativeSide::start());
    EXPECT_EQ(NativeSide::get("VersionName"), "7.0.0");
    EXPECT_EQ(NativeSide::get("DeviceModel"), "P7");
    EXPECT_EQ(NativeSide::get("AdCode"), "9");
    EXPECT_EQ(NativeSide::get("IsEmulator"), "false");
    EXPECT_EQ(DeviceFacts::network(), DeviceFacts::Network::carrier);
    NativeSide::send(R"({"eventName":"doInit","eventData":""})");
    for (int i = 0; i < 3; ++i) World::frame();
    EXPECT_EQ(ear->heard, "{\"eventName\":\"doInit\",\"eventData\":{\"code\":\"1\"}}\nback now\n");
}

TEST_F(NativeSideTest, WhatTheGameStoresIsThereAgain) {
    NativeSide::set("RoleName", "Ada");
    EXPECT_EQ(NativeSide::get("RoleName"), "Ada");
    // The info is itself JSON packed into a text, and comes back with one level of escaping
    // removed.
    NativeSide::send(R"({"eventName":"saveGameInfo","eventData":{"info":"{\"a\":1}"}})");
    EXPECT_EQ(NativeSide::get("GameInfo"), R"({"a":1})");
    EXPECT_EQ(NativeSide::callActivity("getLocalStorage", {"k"}), Value(""));
    NativeSide::callActivity("setLocalStorage", {"k", "v"});
    EXPECT_EQ(NativeSide::callActivity("getLocalStorage", {"k"}), Value("v"));
    NativeSide::callActivity("copyToClip", {"text"});
    EXPECT_EQ(Application::clipboard(), "text");
}

TEST_F(NativeSideTest, AWrongFileIsSaidToBeWrong) {
    // In turn: an empty file, no object at the top, an unknown key, a section of the wrong type
    // and an unknown device fact. Unknown keys throw instead of being passed over.
    for (const char* text : {"", "[]", "{\"valeus\": {}}", "{\"values\": 3}", "{\"device\": {\"colour\": \"red\"}}"})
        EXPECT_THROW(load(text), Error) << text;
    EXPECT_THROW(NativeSide::load(folder / "none.json"), Error);
}

}  // namespace
}  // namespace dorvo
