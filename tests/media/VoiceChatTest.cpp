#include <gtest/gtest.h>

#include "engine/data/Json.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/platform/NativeSide.h"
#include "engine/platform/services/VoiceStandIn.h"
#include "engine/scene/World.h"
#include "media/voice/VoiceChatManager.h"
#include "support/UiTest.h"

namespace dorvo {
namespace {

/// Notes what the service is asked.
struct Overheard : VoiceStandIn {
    // Writes the operation and its arguments as "name a b; " before passing the call on, so it is
    // noted whatever the answer is. Objects such as position lists are written as JSON.
    Value call(const std::string& operation, const Arguments& arguments) override {
        asked += operation;
        for (const Value& one : arguments) asked += " " + (one.object() ? json::write(one) : textOf(one));
        asked += "; ";
        return VoiceStandIn::call(operation, arguments);
    }
    std::vector<Notice> poll() override {
        if (isBroken) throw Error("the line is dead");
        return VoiceStandIn::poll();
    }
    // Bytes are read as text so that keys and similar arguments can be compared in the expected
    // strings.
    static std::string textOf(const Value& one) {
        return one.kind() == Value::Kind::bytes ? std::string(view(one.bytes())) : one.toText();
    }

    std::string asked;
    bool isBroken = false;
};

class VoiceChatTest : public testing::UiTest {
protected:
    // The order matters: sdk.json has to be loaded for the answers, and the service and the log
    // listener have to be in place before create(), which already asks for init. A number in
    // event.data is marked with "#", so "#3" differs from the text "3". The list in data2 counts
    // from 0, so index 1 is its second entry.
    void SetUp() override {
        Files::write(game.folder / "sdk.json", R"({"voice": {
            "answers": {"talk.fileDuration": 2500, "talk.play": 4097, "effects.musicLength": 4000000000},
            "notices": {"audio.block": [["membersChanged", 1, 2, ["a", "b"]], ["membersChanged", 1, 0, []]],
                        "talk.toText": [["translated", 0, "f1", "meet me at eight"]]}}})");
        NativeSide::load(game.folder / "sdk.json");
        VoiceService::install(std::unique_ptr<VoiceService>(service = new Overheard));
        listener = log::listen([this](const log::Line& line) { logged += line.message + "\n"; });
        ASSERT_EQ(lua(R"(
            heard = {}
            for name in ([[JoinRoomComplete QuitRoomComplete ChangeRoomtypeCallback RoomTypeChangedEvent
                           EndpointsUpdateInfo RecordFileComplete StreamingSpeechComplete UploadFileComplete
                           DownloadFileComplete PlayFileComplete SpeechToTextComplete]]):gmatch("%a+") do
                DorvoLuaIO.listenerAppEvent("On" .. name, function(event)
                    heard[#heard + 1] = name .. (type(event.data) == "number" and " #" or " ") .. event.data
                    if event.data2 and event.data2.Count > 0 then second = event.data2[1] end
                end, "test")
            end
            function create() return GameMain.Instance():createVoiceChat("ann", "5ecret", "1400") end
            chat = create())"),
                  "");
    }
    // Holds for each test of this fixture: neither the key nor the translated speech may appear in
    // the log. Listening ends first because the lambda refers to this fixture.
    void TearDown() override {
        log::stopListening(listener);
        EXPECT_EQ(logged.find("5ecret"), std::string::npos);
        EXPECT_EQ(logged.find("meet me"), std::string::npos);
        UiTest::TearDown();
    }
    std::string heard() { return lua("local all = table.concat(heard, '; '); heard = {}; return all"); }
    std::string asked() { return std::exchange(service->asked, ""); }

    // Owned by VoiceService since install(); the test keeps the bare pointer to read asked and to
    // set isBroken.
    Overheard* service;
    std::string logged;
    int listener;
};

// The cases build on each other and keep their order: changing the type and quitting need the room
// entered first. Quitting reports hall although the script passes 'any'. Recording that was
// cancelled gives no event when it is stopped, and playing gives its code, 4097, as the return
// value.
TEST_F(VoiceChatTest, WhatTheServiceNoticesComesAsAnEventWithTheNextPoll) {
    const std::pair<const char*, const char*> cases[] = {
        {"chat:AnchorJoin_Click('hall', '2', '5ecret')", "JoinRoomComplete 0|hall|ann|"},
        {"chat:ChangeRoomType('3')", "ChangeRoomtypeCallback 0|; RoomTypeChangedEvent #3"},
        {"chat:AddAudioBlackList('bo')", "EndpointsUpdateInfo 1|2|a,b; EndpointsUpdateInfo 1|0|"},
        {"chat:QuitRoomBtn_Click('any')", "QuitRoomComplete hall|ann"},
        {"chat:ApplyPTTAuthbuffer('5ecret'); chat:StartRecording('m'); chat:StopRecording()", "RecordFileComplete 0|m"},
        {"chat:StartRecording('m'); chat:CancelRecording(); chat:StopRecording()", ""},
        {"chat:StartRecordingWithStreamingRecognition('m', 'en'); chat:StopRecording()",
         "StreamingSpeechComplete 0|id:m|m|"},
        {"chat:UploadRecordedFile('m')", "UploadFileComplete 0|m|id:m"},
        {"chat:DownloadRecordedFile('f1', 'm')", "DownloadFileComplete 0|m|f1"},
        {"assert(chat:PlayRecordedFile('m') == 4097)", ""},
        {"chat:SpeechToText('f1', 'en')", "SpeechToTextComplete 0|f1|meet me at eight"}};
    for (const auto& [script, events] : cases) {
        ASSERT_EQ(lua(script), "");
        // Nothing may be raised inside the call itself; the events wait for the frame below.
        EXPECT_EQ(heard(), "") << script;
        frames(1);
        EXPECT_EQ(heard(), events) << script;
    }
    // The second membersChanged notice has an empty list, and the listener skips it, so "b" from
    // the first one is still here.
    EXPECT_EQ(lua("return second"), "b");
}

// A room type that is no number gives -1, and enterRoom is never asked, though the microphone and
// speaker are already switched. GetMicVolume answers 70 because the case before it set that.
// 4000000000 does not fit a signed 32-bit number and must come through whole, in the answer and in
// the log.
TEST_F(VoiceChatTest, ArgumentsAndAnswersPassUnchangedAndAnswersAreLogged) {
    EXPECT_EQ(asked(), "init 1400 ann; ");
    const struct {
        const char *call, *asked, *answer, *line;
    } cases[] = {
        {"AudienceJoin_Click('hall', '1', '5ecret')",
         "audio.enableMic False; audio.enableSpeaker True; enterRoom hall 1 5ecret; ", "0", "AudienceJoin ret=0"},
        {"AudienceJoin_Click('hall', 'x', '5ecret')", "audio.enableMic False; audio.enableSpeaker True; ", "-1",
         "AudienceJoin ret=-1"},
        {"IsAudioRecvEnabled()", "audio.isReceiving; ", "True", "IsAudioRecvEnabled:True"},
        {"SetMicVolume(70)", "audio.setMicVolume 70; ", "0", "SetMicVolume0"},
        {"GetMicVolume()", "audio.micVolume; ", "70", "GetMicVolume:70"},
        {"UpdateSelfPosition({1, 2, 3}, {0.5}, {1.5}, {2.5})", "room.setPosition [1,2,3] [0.5] [1.5] [2.5]; ", "0",
         "UpdateSelfPosition:0"},
        {"PlayEffect(4, 'a.mp3', true, 1.5, 0, 2)", "effects.play 4 a.mp3 True 1.5 0 2; ", "0", "PlayEffect:0"},
        {"GetAccompanyFileTotalTimeByMs()", "effects.musicLength; ", "4000000000", "TimeByMs:4000000000"},
        {"GetVoiceFileDuration('m')", "talk.fileDuration m; ", "2500", "GetVoiceFileDuration:2500"},
        {"SetLogLevel(1, 2)", "setLogLevels 1 2; ", "", "SetLogLevel:1|2"}};
    for (const auto& one : cases) {
        EXPECT_EQ(lua(std::string("return chat:") + one.call), one.answer);
        EXPECT_EQ(asked(), one.asked);
        EXPECT_NE(logged.find(one.line), std::string::npos) << one.line;
    }
    // Unlike a join, which answers -1, this raises a script error.
    EXPECT_NE(lua("chat:ChangeRoomType('high')").find("must be a number"), std::string::npos);
}

// Calling create() again returns the living chat and asks for no second init. Two failing polls
// lose nothing: the join is told in the first frame that works again.
TEST_F(VoiceChatTest, ThereIsOneAtATimeAndItsEndSilencesTheRoom) {
    EXPECT_EQ(lua("return create() == chat"), "True");
    EXPECT_EQ(asked(), "init 1400 ann; ");
    lua("chat:AnchorJoin_Click('hall', '2', '5ecret')");
    service->isBroken = true;
    frames(2);
    service->isBroken = false;
    frames(1);
    EXPECT_EQ(heard(), "JoinRoomComplete 0|hall|ann|");
    asked();
    World::setPaused(true);
    World::setPaused(false);
    EXPECT_EQ(asked(), "pause; resume; ");

    // Both happen in one chunk, so the old chat must ask for uninit before the new one asks for
    // init. The three frames then show that clearing away the old one does not end the new one's
    // service.
    lua("chat:Dispose(); chat = create()");
    frames(3);
    EXPECT_EQ(asked(), "isRoomEntered; audio.enableMic False; audio.enableSpeaker False; uninit; init 1400 ann; ");
    lua("chat:JoinRoomBtn_Click('yard', '1', '5ecret')");
    frames(1);
    EXPECT_EQ(heard(), "JoinRoomComplete 0|yard|ann|");
}

// A manager added by hand neither tells a notice a second time nor touches the service when it is
// destroyed. The second join fails on its room type and leaves the first one standing.
TEST_F(VoiceChatTest, OnlyTheAppsOneEndsTheServiceAndAlsoBeforeItsFirstFrame) {
    lua("chat:AnchorJoin_Click('hall', '2', '5ecret'); chat:AnchorJoin_Click('yard', 'no number', '5ecret')");
    Ref<SceneObject> byHand = SceneObject::make();
    byHand->add<VoiceChatManager>();
    frames(2);
    EXPECT_EQ(heard(), "JoinRoomComplete 0|hall|ann|");
    asked();
    byHand->destroyNow();
    EXPECT_EQ(asked(), "");

    lua("chat:QuitRoomBtn_Click(''); chat:Dispose()");
    asked();
    // No frame runs between creation and end. No room is entered, so the microphone and speaker
    // are not switched off, unlike in the test before.
    lua("create():Dispose()");
    EXPECT_EQ(asked(), "init 1400 ann; isRoomEntered; uninit; ");
}

}  // namespace
}  // namespace dorvo
