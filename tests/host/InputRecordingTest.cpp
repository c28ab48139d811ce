/*
 * Replays recorded input against a stepped clock and compares what a component notices, frame by
 * frame, with the times in the recording. World::frame() drives both: it polls the recording as
 * the source of Input, then updates the diary.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "engine/input/Input.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "host/InputRecording.h"
#include "support/Paths.h"

namespace dorvo {
namespace {

/// Writes down what reaches it, with the frame.
class Diary : public Component {
public:
    static void describe(ClassOf<Diary>& it) { it.extends<Component>(); }
    void onUpdate() override {
        if (Input::isPressed(0)) note("press " + text::of(Input::mousePosition().x));
        if (Input::isReleased(0)) note("release");
        if (Input::isPressed(Key::escape)) note("escape");
        for (const Stroke& stroke : Input::strokes()) entries += stroke.text;
    }
    void onAppPause(bool paused) override { note(paused ? "pause" : "resume"); }
    void note(const std::string& what) { entries += std::to_string(Clock::frame()) + " " + what + "; "; }
    std::string entries;
};

TEST(InputRecordingTest, EachThingHappensAtItsTime) {
    testing::TemporaryFolder folder;
    std::ofstream(folder / "input") << R"({"at": 0.2, "tap": [10, 20]}

{"at": 0.4, "down": [5, 0]}
{"at": 0.5, "pause": 60}
{"at": 60.7, "up": [5, 0]}
{"at": 60.8, "key": "Escape"}
{"at": 60.8, "type": "妳"}
)";
    InputRecording recording(folder / "input");
    Clock::setStep(0.1);
    Input::setSource([&] { recording.poll(); });
    Ref<Diary> diary = SceneObject::make("diary")->add<Diary>();
    World::frame();
    for (int i = 0; i < 9; ++i) World::frame();
    // With steps of 0.1, 0.2 falls on frame 2 and 60.8 on frame 8, as the pause adds 60 without a
    // frame. The pause also ends the press: its release stands at frame 5, not at 7, where the
    // recorded up would fall.
    EXPECT_EQ(diary->entries, "2 press 10; 3 release; 4 press 5; 5 pause; 5 resume; 5 release; 8 escape; 妳");
    EXPECT_NEAR(Clock::realTime(), 61, 1e-6);
    EXPECT_EQ(Clock::delta(), 0.1);
    // The source refers to the local recording, so it must be gone first.
    Input::setSource(nullptr);
}

}  // namespace
}  // namespace dorvo
