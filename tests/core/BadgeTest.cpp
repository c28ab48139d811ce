/*
 * Takes one small widget, with a label, a timer and an app event listener, through set-up,
 * ticking, scripting and its end. Badges sit below a window of their own, so that hiding the
 * window can hold back their set-up, and time moves in fixed steps as a test runs frames. The
 * badge announces its end as an app event, which the fixture counts on its game object. Leaks are
 * looked for by comparing living objects, and allocated bytes where they can be had, before and
 * after many lives.
 */
#include <gtest/gtest.h>

#include "app/DorvoGame.h"
#include "config/DorvoCore.h"
#include "core/DorvoBehaviourCache.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/script/ScriptFunction.h"
#include "engine/time/Clock.h"
#include "engine/ui/Text.h"
#include "script/FrameworkClasses.h"
#include "support/Script.h"
#include "ui/DorvoComponent.h"

// Weak, so that the program links without a sanitizer too; its address is then null, which bytes()
// tests before the call.
extern "C" __attribute__((weak)) std::size_t __sanitizer_get_current_allocated_bytes();

namespace dorvo {
namespace {

/// Counts up each second, shows the count and sends "countEvent" with it. The pattern for every widget: no operation
/// asks whether the widget is set up, and nothing is written to stop its timer, remove its listener or let go.
class Badge : public DorvoComponent {
public:
    using Format = Callback<std::string(std::int32_t)>;
    static void describe(ClassOf<Badge>& it) {
        it.extends<DorvoComponent>();
        it.field("label", &Badge::label);  // a template may name another
        it.property("count", &Badge::count, &Badge::setCount);
        it.operation("setFormat", &Badge::setFormat);
        it.holds(&Badge::format_);  // holds objects, and is no property
    }

    std::int32_t count() const { return count_; }
    // Text and count are both new before the event goes out, so a listener that reads them finds
    // the value it was sent.
    void setCount(std::int32_t count) {
        label()->setText(format_ ? format_(count) : std::to_string(count));  // sets it up, also while it is hidden
        count_ = count;
        dispatchEvent(create<DorvoEvent>("countEvent", count));
    }
    void setFormat(const Format& format) { format_ = format; }

protected:
    void myAwake() override {
        DorvoComponent::myAwake();
        label()->setText("0");
        setInterval({this, &Badge::tick}, 1);
        listenerAppEvent("clearBadges", {this, &Badge::clear});
    }
    void onEnd() override {
        sendAppEvent(create<DorvoEvent>("badgeEnded", count_));
        DorvoComponent::onEnd();
    }

private:
    void tick(const Arguments&) { setCount(count_ + 1); }
    void clear(DorvoEvent&) { setCount(0); }

    WidgetPart<Text> label{this, "Label"};
    Format format_;
    std::int32_t count_ = 0;
};

class BadgeTest : public ::testing::Test {
protected:
    void SetUp() override {
        log::setPrinting(false);
        Clock::setStep(0.5);
        DorvoCore::_clearMemSpeed = 15;
        game->setEnabled(false);  // only its events are wanted
        game->addEventListener("badgeEnded", [this](DorvoEvent&) { ++ended; }, "test");
    }
    // The world ends while the log is still listened to, so that errors raised by that end count
    // as well.
    void TearDown() override {
        World::end();
        log::stopListening(listener);
        EXPECT_EQ(errors, "");
    }

    /// In a window of its own.
    static Ref<Badge> badge(bool hidden) {
        Ref<SceneObject> window = SceneObject::makeRect("window");
        window->setActive(!hidden);
        Ref<SceneObject> object = SceneObject::makeRect("badge", window->rectTransform());
        // Made before the badge is added, since a visible badge may look for its label at once.
        SceneObject::makeRect("Label", object->rectTransform())->add<Text>();
        return object->add<Badge>();
    }
    // Reads the text object directly and not through label(), which would set up the very badge
    // that is being looked at.
    static std::string shown(const Ref<Badge>& badge) {
        return badge->sceneObject().getBelow<Text>(true).front()->text();
    }
    static void frames(int count) {
        while (count-- > 0) {
            World::frame();
            DorvoBehaviourCache::Update();
        }
    }
    static std::string living() {
        std::string all;
        for (const LivingCount& one : livingObjects()) all += std::to_string(one.count) + " " + one.className + ", ";
        return all;
    }

    Ref<DorvoGame> game = SceneObject::make("game")->add<DorvoGame>();
    int ended = 0;
    std::string errors;
    int listener = log::listen([this](const log::Line& line) {
        if (line.kind >= log::Kind::error) errors += line.message + " @ " + line.stack + "\n";
    });
};

TEST_F(BadgeTest, IsSetUpAtItsStartOrAtItsFirstUse) {
    Ref<Badge> visible = badge(false), used = badge(true), untouched = badge(true);
    used->setCount(10);
    Ref<Badge> copy(untouched->sceneObject().copy(untouched->transform().parent())->get<Badge>());
    frames(7);
    // setCount(10) set up the second badge while hidden, and two ticks made it 12. The untouched
    // one and its copy still have an empty label, not the "0" of myAwake().
    EXPECT_EQ(shown(visible) + " " + shown(used) + " " + shown(untouched) + shown(copy), "2 12 ");
    // Showing the window must not set the badge up again: two ticks in these 4 frames take 12 to
    // 14, while a second timer would add more and a second myAwake() would restart the text at 0.
    used->transform().parent()->sceneObject().setActive(true);
    frames(4);
    EXPECT_EQ(shown(used), "14");  // one timer still
    DorvoBehaviour::sendAppEvent("clearBadges");
    EXPECT_EQ(shown(visible) + shown(used), "00");
}

TEST_F(BadgeTest, ScriptsHearIt) {
    testing::Script run;
    run.state->registerClass(classOf<Badge>());
    Ref<Badge> hidden = badge(true);
    run.state
        ->run(R"(return function(badge)
        heard = ''
        badge:addEventListener('countEvent', function(event) heard = heard .. event.data .. ' ' end)
        badge:setFormat(function(count) return count .. '!' end)
        badge.count = 5
    end)",
              "=test")
        .as<ScriptFunction>()
        ->call({hidden});
    frames(6);
    EXPECT_EQ(run("return heard"), "5 6 7 ");
    EXPECT_EQ(shown(hidden), "7!");
}

TEST_F(BadgeTest, EndsOnceInEveryWayAndLeavesNothingBehind) {
    void (*const ways[])(Badge&) = {
        [](Badge& one) { one.Dispose(); },
        [](Badge& one) { one.destroy(); },
        [](Badge& one) { one.sceneObject().destroyNow(); },
        [](Badge& one) { one.transform().parent()->sceneObject().destroy(); },
        [](Badge& one) { one.addEventListener("countEvent", [&](DorvoEvent&) { one.Dispose(); }), one.setCount(1); },
    };
    auto liveEachLife = [&] {
        for (auto end : ways) {
            for (bool hidden : {false, true}) {
                Ref<Badge> one = badge(hidden);
                Ref<SceneObject> window = one->transform().parent()->owner();
                // The badge now holds itself, here and through data below, so counting references
                // alone would never free it; its end has to let go of both.
                one->setFormat([one](std::int32_t) { return "it holds itself"; });
                one->data = one;
                // Gives the hidden badges a timer and a listener too, so that their end has
                // something to undo.
                one->forceInit();
                frames(1);
                ended = 0;
                end(*one);
                frames(1);
                // A failed ASSERT leaves only this lambda and not the test, skipping the remaining
                // lives of this call.
                ASSERT_EQ(ended, 1) << "hidden: " << hidden;
                ASSERT_EQ(game->getEventListenerTotal("clearBadges"), 0);
                window->destroy();
            }
        }
        frames(3);
    };
    // Without a sanitizer this is 0 both times, and the comparison of living objects does the
    // checking alone.
    auto bytes = [] { return __sanitizer_get_current_allocated_bytes ? __sanitizer_get_current_allocated_bytes() : 0; };
    liveEachLife();  // the first lives make what all share
    // Made before the bytes are read, so that its own buffer is part of both figures.
    std::string before = living();
    std::size_t bytesBefore = bytes();
    for (int round = 0; round < 5; ++round) liveEachLife();
    EXPECT_EQ(bytes(), bytesBefore);
    EXPECT_EQ(living(), before);
}

TEST_F(BadgeTest, EndsWithTheGame) {
    registerFrameworkClasses();
    for (bool hidden : {false, true}) {
        Ref<Badge> one = badge(hidden);
        one->setFormat([one](std::int32_t) { return "it holds itself"; });
        one->forceInit();
    }
    frames(3);
    game->transform().moveToLast();  // so that it is still there to hear them end
    game = nullptr;
    // TearDown() calls this again, so a second end of the world has to be harmless.
    World::end();
    EXPECT_EQ(ended, 2);
    EXPECT_EQ(living(), "");
}

}  // namespace
}  // namespace dorvo
