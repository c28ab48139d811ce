/*
 * Checks two media components without real media: the video player's static reference follows its
 * life, and the replay component reports that it cannot record.
 */
#include <gtest/gtest.h>

#include "engine/scene/World.h"
#include "media/DorvoVideoPlayer.h"
#include "support/Script.h"

namespace dorvo {
namespace {

TEST(StandInsTest, TheVideoPlayerIsKnownAsLongAsItLives) {
    testing::Script script;
    Ref<SceneObject> object = SceneObject::make("video");
    Ref<DorvoVideoPlayer> player = object->add<DorvoVideoPlayer>();
    EXPECT_EQ(DorvoVideoPlayer::videoPlayer, player);
    EXPECT_EQ(script("return DorvoVideoPlayer.videoPlayer ~= nil"), "True");
    object->destroy();
    // destroy() is followed by a frame before the reference is checked. The local player is still
    // in scope, so it does not keep the static one set.
    World::frame();
    EXPECT_FALSE(DorvoVideoPlayer::videoPlayer);
}

TEST(StandInsTest, NoScreenIsRecorded) {
    testing::Script script;
    SceneObject::make("UI Root");
    // The quotes tell an empty lastError() from a chunk that returned nothing.
    EXPECT_EQ(script(R"(
        local replay = Engine.SceneObject.Find("UI Root"):AddComponent("Replay")
        assert(not replay:getAvailable() and not replay:StartRecording(true) and not replay:isRecording())
        return "'" .. replay:lastError() .. "'")"),
              "''");
}

}  // namespace
}  // namespace dorvo
