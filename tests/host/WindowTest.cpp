/*
 * Feeds a real Window with made-up SDL events and checks what comes out as input, screen size and
 * calls to components. Tests push events into SDL's queue; the next World::frame() has the window
 * poll them, and Input then shows the result for that one frame, so the order of pushes and frames
 * is part of each test. SDL runs on its dummy driver, and two of its functions are replaced here,
 * steered by the two variables below. The fixture resets these after each test, as all tests share
 * them.
 */
#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

#include "engine/drawing/Screen.h"
#include "engine/input/Input.h"
#include "engine/object/ClassOf.h"
#include "engine/platform/Application.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/events/EventTrigger.h"
#include "engine/ui/events/GraphicRaycaster.h"
#include "host/Window.h"

// What a display with a window manager and a foreign keyboard would answer, in place of SDL without a display.
static int frameHeight = 0;
// Whether the keyboard in use can write Latin letters; the replaced SDL_GetScancodeFromKey answers
// by it.
static bool writesLatin = true;
extern "C" int SDL_GetWindowBordersSize(SDL_Window*, int* top, int* left, int* bottom, int* right) {
    // SDL lets callers pass null for sides they don't want, so each pointer is checked.
    for (int* side : {left, bottom, right})
        if (side) *side = 0;
    if (top) *top = frameHeight;
    return 0;
}
extern "C" SDL_Scancode SDL_GetScancodeFromKey(SDL_Keycode) {
    // Every letter gets the same answer: it has some key, or it has none. Which key it is doesn't
    // matter to these tests.
    return writesLatin ? SDL_SCANCODE_A : SDL_SCANCODE_UNKNOWN;
}

namespace dorvo {
namespace {

struct WindowTest : ::testing::Test {
    WindowTest() {
        // Has to come before the window opens, since SDL picks its driver when video starts.
        setenv("SDL_VIDEODRIVER", "dummy", 1);
        window = Window::open(300, 200);
        Input::setSource([this] { window->poll(); });
        World::frame();
    }
    ~WindowTest() {
        // The source holds `this`; it goes before the window, which is destroyed only after this
        // body.
        Input::setSource(nullptr);
        frameHeight = 0;
        writesLatin = true;
    }

    template <class F>
    void push(Uint32 type, F fill) {
        // Zeroed, so that fields a test leaves out are 0. The type is set before fill runs because
        // some fills replace the whole member, type included, and read it back from here. SDL
        // copies the event, so a local one will do.
        SDL_Event event{};
        event.type = type;
        fill(event);
        SDL_PushEvent(&event);
    }
    // `code` is what the layout writes with the key, `place` where the key lies on the keyboard;
    // the tests let them differ on purpose.
    void key(Uint32 type, SDL_Keycode code, SDL_Scancode place, int modifiers = 0) {
        push(type, [&](SDL_Event& event) {
            event.key.keysym = {.scancode = place, .sym = code, .mod = static_cast<Uint16>(modifiers)};
        });
    }
    void text(const char* typed, Uint32 type = SDL_TEXTINPUT) {
        push(type, [&](SDL_Event& event) {
            // Both kinds of event have a buffer of the same size, so one sizeof serves both;
            // longer texts would be cut.
            SDL_strlcpy(type == SDL_TEXTINPUT ? event.text.text : event.edit.text, typed, sizeof event.text.text);
        });
    }
    std::unique_ptr<Window> window;
};

TEST_F(WindowTest, TheMouseCountsFromTheBottom) {
    push(SDL_MOUSEBUTTONDOWN,
         [](SDL_Event& event) { event.button = {.type = event.type, .button = SDL_BUTTON_LEFT, .x = 7, .y = 0}; });
    push(SDL_MOUSEBUTTONDOWN,
         [](SDL_Event& event) { event.button = {.type = event.type, .button = SDL_BUTTON_RIGHT, .x = 7, .y = 0}; });
    World::frame();
    EXPECT_TRUE(Input::isPressed(0) && Input::isPressed(1) && !Input::isPressed(2));
    // SDL counts y from the top: 0 in a window 200 high becomes 200 - 1 - 0 = 199.
    EXPECT_EQ(Input::mousePosition(), Vector2(7, 199));
    // Two buttons are down, yet the mouse makes a single touch.
    ASSERT_EQ(Input::touches().size(), 1);
    EXPECT_EQ(Input::touches()[0].position, Vector2(7, 199));
}

TEST_F(WindowTest, AClickADragAndATouchArriveWhole) {
    Ref<SceneObject> canvas = SceneObject::makeRect("canvas");
    canvas->add<Canvas>();
    canvas->add<GraphicRaycaster>();
    Ref<SceneObject> pad = SceneObject::makeRect("pad", canvas->rectTransform());
    // As large as the window, so every position used below hits the pad.
    pad->rectTransform()->setSizeDelta({300, 200});
    pad->add<Image>();
    Ref<EventTrigger> trigger = pad->add<EventTrigger>();
    std::string heard;
    for (auto [kind, name] : {std::pair{EventKind::down, "down"},
                              {EventKind::up, "up"},
                              {EventKind::click, "click"},
                              {EventKind::beginDrag, "begin"},
                              {EventKind::drag, "drag"},
                              {EventKind::endDrag, "end"}})
        trigger->entries.push_back(create<EventTrigger::Entry>(kind, [&heard, name](BaseEventData& event) {
            // All six kinds above are pointer events, which makes the cast valid.
            const Vector2 place = static_cast<PointerEventData&>(event).position;
            heard += name + std::to_string(int(place.x)) + "," + std::to_string(int(place.y)) + " ";
        }));
    // Runs one frame and returns what was heard in it, leaving `heard` empty for the next step.
    auto told = [&] { return World::frame(), std::exchange(heard, {}); };
    auto button = [&](Uint32 type, int x, int y) {
        push(type, [&](SDL_Event& event) { event.button = {.type = type, .button = SDL_BUTTON_LEFT, .x = x, .y = y}; });
    };
    // Fingers come in fractions of the window: 0.5 and 0.25 are x = 150 and y = 50 from the top,
    // which is 200 - 1 - 50 = 149 from the bottom.
    auto finger = [&](Uint32 type, float x, float y) {
        push(type, [&](SDL_Event& event) { event.tfinger = {.type = type, .fingerId = 7, .x = x, .y = y}; });
    };

    button(SDL_MOUSEBUTTONDOWN, 20, 50);
    EXPECT_EQ(told(), "down20,149 ");
    button(SDL_MOUSEBUTTONUP, 20, 50);
    EXPECT_EQ(told(), "up20,149 click20,149 ");

    button(SDL_MOUSEBUTTONDOWN, 20, 50), told();
    push(SDL_MOUSEMOTION, [](SDL_Event& event) { event.motion = {.type = event.type, .x = 60, .y = 90}; });
    EXPECT_EQ(told(), "begin60,109 drag60,109 ");
    button(SDL_MOUSEBUTTONUP, 60, 90);
    // The pointer is still over the pad, so the release counts as a click despite the drag, and
    // the drag ends last.
    EXPECT_EQ(told(), "up60,109 click60,109 end60,109 ");

    finger(SDL_FINGERDOWN, 0.5f, 0.25f);
    EXPECT_EQ(told(), "down150,149 ");
    finger(SDL_FINGERMOTION, 0.5f, 0.75f);
    EXPECT_EQ(told(), "begin150,49 drag150,49 ");
    finger(SDL_FINGERUP, 0.5f, 0.75f);
    EXPECT_EQ(told(), "up150,49 click150,49 end150,49 ");
    // The entries refer to the local `heard`, so they must not outlive this test.
    canvas->destroyNow();
}

TEST_F(WindowTest, KeysAndTypedTextsArrive) {
    key(SDL_KEYDOWN, SDLK_F9, SDL_SCANCODE_F9);
    key(SDL_KEYDOWN, SDLK_a, SDL_SCANCODE_Q);  // a French keyboard
    text("é");
    World::frame();
    // The key at the place of Q counts as A, because the layout writes an a with it.
    EXPECT_TRUE(Input::isPressed(Key::f9) && Input::isPressed(Key::a));
    EXPECT_EQ(Input::strokes().back().text, "é");
    key(SDL_KEYUP, SDLK_F9, SDL_SCANCODE_F9);
    World::frame();
    EXPECT_TRUE(Input::isReleased(Key::f9) && !Input::isHeld(Key::f9) && Input::isHeld(Key::a));
    // The release names another letter than the press did but the same place. It must let go of
    // Key::a, or that key would stay held for good.
    key(SDL_KEYUP, SDLK_q, SDL_SCANCODE_Q);  // it is an English one by now
    World::frame();
    EXPECT_TRUE(Input::isReleased(Key::a));
}

TEST_F(WindowTest, AKeyboardWithoutLatinLettersHasTheirKeys) {
    writesLatin = false;
    key(SDL_KEYDOWN, 0x444, SDL_SCANCODE_A);  // ф
    // Without Latin letters the place decides: this semicolon lies where Q is and becomes q. The
    // dot below lies on the slash key and still stays a dot.
    key(SDL_KEYDOWN, ';', SDL_SCANCODE_Q);    // a Greek one
    key(SDL_KEYDOWN, '.', SDL_SCANCODE_SLASH);
    World::frame();
    EXPECT_TRUE(Input::isPressed(Key::a) && Input::isPressed(Key('q')) && Input::isPressed(Key('.')));
}

TEST_F(WindowTest, AShortcutIsNoText) {
    // Control alone suppresses the text that comes with the key. With the right Alt, or with
    // KMOD_MODE, the keys form AltGr, which is needed to write characters such as @, so their text
    // is kept.
    struct {
        int modifiers;
        const char *writes, *text;
    } cases[] = {{KMOD_LCTRL, "ф", ""}, {KMOD_LCTRL | KMOD_RALT, "@", "@"}, {KMOD_MODE, "ą", "ą"}, {0, "ф", "ф"}};
    for (auto& one : cases) {
        key(SDL_KEYDOWN, 0x444, SDL_SCANCODE_A, one.modifiers);
        text(one.writes);
        key(SDL_KEYUP, 0x444, SDL_SCANCODE_A, one.modifiers);
        World::frame();
        std::string typed;
        for (const Stroke& stroke : Input::strokes()) typed += stroke.text;
        EXPECT_EQ(typed, one.text) << one.modifiers;
        World::frame();
    }
}

TEST_F(WindowTest, WhatIsBeingComposedIsTypedBeforeTheNextClickOrKey) {
    // Runs a frame and joins what it typed, with Enter made visible so that its order among the
    // texts can be checked.
    auto typed = [] {
        World::frame();
        std::string all;
        for (const Stroke& stroke : Input::strokes()) all += stroke.key == Key::enter ? "<Enter>" : stroke.text;
        return all;
    };
    // Each such event carries the whole composition so far and replaces the one before; an empty
    // one ends it.
    auto compose = [&](const char* composed) { text(composed, SDL_TEXTEDITING); };
    compose("안");
    EXPECT_EQ(typed(), "");
    EXPECT_EQ(Input::composition(), "안");
    // The first syllable is finished and the next one begun within one frame: only the finished
    // one is typed.
    compose(""), text("안"), compose("녀"), compose("녕");
    EXPECT_EQ(typed(), "안");

    auto click = [&] {
        push(SDL_MOUSEBUTTONDOWN,
             [](SDL_Event& event) { event.button = {.type = event.type, .button = SDL_BUTTON_LEFT, .x = 7, .y = 0}; });
    };
    // The click itself has the open composition typed, so the text reaches the old field before
    // the press can move the focus.
    click();
    EXPECT_EQ(typed(), "녕");
    EXPECT_TRUE(Input::isPressed(0));
    EXPECT_EQ(Input::composition(), "");
    // Already typed at the click, so this answer has to be swallowed or the syllable would appear
    // twice.
    compose(""), text("녕");  // the input method's own answer comes late
    EXPECT_EQ(typed(), "");
    // The same syllable composed afresh is new text and must not be taken for another late answer.
    compose("녕"), compose(""), text("녕");
    EXPECT_EQ(typed(), "녕");

    compose("ni"), click(), typed();                                 // another one doesn't answer
    // No answer came for "ni", and waiting for it must not swallow other texts, with or without a
    // key event before them.
    key(SDL_KEYDOWN, SDLK_n, SDL_SCANCODE_N), text("n"), text("é");  // by a key that SDL doesn't know
    EXPECT_EQ(typed(), "né");

    // Shift is pressed in the middle of composing, so it leaves the composition open; Return below
    // ends it, and the text goes before the Enter.
    compose("ㄴ"), key(SDL_KEYDOWN, SDLK_LSHIFT, SDL_SCANCODE_LSHIFT);
    EXPECT_EQ(typed(), "");
    key(SDL_KEYDOWN, SDLK_RETURN, SDL_SCANCODE_RETURN), compose(""), text("ㄴ");
    EXPECT_EQ(typed(), "ㄴ<Enter>");

    compose("하"), typed();
    // The composition changes behind the click in the queue, so the newer text must be typed, not
    // the one known when the click came.
    click(), compose("한");  // the last key came just before the click
    EXPECT_EQ(typed(), "한");
    compose(""), text("한");
    EXPECT_EQ(typed(), "");

    compose("녕"), typed();
    // Both spaces wait behind the composition, which is typed once and first, although its answer
    // is last in the queue.
    for (int i = 0; i < 2; ++i) key(SDL_KEYDOWN, SDLK_SPACE, SDL_SCANCODE_SPACE), text(" ");
    compose(""), text("녕");  // the answer comes behind all keys of this moment
    EXPECT_EQ(typed(), "녕  ");

    compose("你好"), typed();
    // Taking the composition hands it to the caller: it isn't typed as a stroke, and the answer
    // that follows is dropped.
    EXPECT_EQ(Input::takeComposition(), "你好");  // by a field that is hidden, and types it itself
    EXPECT_EQ(typed(), "");
    text("你好");
    EXPECT_EQ(typed(), "");
}

TEST_F(WindowTest, TheScreenIsAsLargeAsTheWindow) {
    EXPECT_EQ(Screen::width(), 300);
    window->resize(150, 120);
    World::frame();
    window->show();
    EXPECT_EQ(Screen::width(), 150);
    EXPECT_EQ(Screen::height(), 120);
    window->resize(100000, 200000);  // never larger than the display, in the same shape
    EXPECT_LT(Screen::height(), 10000);
    // Asked for 1 to 2, so twice the width is the height, give or take the rounding to whole
    // pixels.
    EXPECT_NEAR(Screen::width() * 2, Screen::height(), 2);
}

TEST_F(WindowTest, ItIsInSightWithItsFrame) {
    auto top = [] {
        int y = 0;
        SDL_GetWindowPosition(SDL_GetWindowFromID(1), nullptr, &y);
        return y;
    };
    SDL_Rect room;
    SDL_GetDisplayUsableBounds(0, &room);
    // Without a frame this just fits the usable height.
    window->resize(room.h / 2, room.h);
    EXPECT_EQ(Screen::height(), room.h);
    frameHeight = 30;  // it comes once the window shows
    World::frame();
    // The frame takes 30 of the height, so the content shrinks, keeping its shape, and starts 30
    // below the top to leave the title bar in sight.
    EXPECT_EQ(Screen::height(), room.h - 30);
    EXPECT_NEAR(Screen::width() * 2, Screen::height(), 2);
    EXPECT_EQ(top(), 30);
    // With its frame this takes room.h - 10, so it fits and isn't shrunk.
    window->resize(100, room.h - 40);
    EXPECT_EQ(Screen::height(), room.h - 40);
    EXPECT_EQ(top(), 30);
}

/// Writes down when the app goes to the background and comes back.
class Witness : public Component {
public:
    static void describe(ClassOf<Witness>& it) { it.extends<Component>(); }
    void onUpdate() override { seen += "frame "; }
    void onAppPause(bool paused) override { seen += paused ? "pause " : "resume "; }
    void onAppFocus(bool focused) override { seen += focused ? "focus " : "blur "; }
    std::string seen;
};

TEST_F(WindowTest, WhileItIsMinimisedNoFrameRuns) {
    Ref<Witness> witness = SceneObject::make("witness")->add<Witness>();
    World::frame();
    double before = Clock::realTime();
    auto tell = [&](Uint8 what) { push(SDL_WINDOWEVENT, [&](SDL_Event& event) { event.window.event = what; }); };
    tell(SDL_WINDOWEVENT_FOCUS_LOST);
    tell(SDL_WINDOWEVENT_MINIMIZED);
    // World::frame() below waits in the poll while the window is minimised, so the events that
    // wake it must come from another thread.
    std::thread player([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(300));
        tell(SDL_WINDOWEVENT_RESTORED);
        tell(SDL_WINDOWEVENT_FOCUS_GAINED);
    });
    World::frame();
    // Joined before the next frame, so that the regained focus is surely in the queue by then.
    player.join();
    World::frame();
    // The poll returns at the restoring, so one frame runs before the focus is heard.
    EXPECT_EQ(witness->seen, "frame blur pause resume frame focus frame ");
    EXPECT_GT(Clock::realTime() - before, 0.29);  // the clocks went on, but no frame was that long
    EXPECT_LT(Clock::realDelta(), 0.2);
}

TEST_F(WindowTest, WhileItIsMinimisedTheProgramCanBeInterrupted) {
    std::atomic<bool> isInterrupted = false;
    Input::setSource([&] { window->poll(&isInterrupted); });
    push(SDL_WINDOWEVENT, [](SDL_Event& event) { event.window.event = SDL_WINDOWEVENT_MINIMIZED; });
    std::thread player([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        // Nothing restores the window here, so this flag is all that can end the wait in
        // World::frame().
        isInterrupted = true;
    });
    World::frame();
    EXPECT_TRUE(isInterrupted);
    player.join();
}

TEST_F(WindowTest, ItHasTheClipboardAndCanBeClosed) {
    Application::setClipboard("copied");
    EXPECT_EQ(Application::clipboard(), "copied");
    // Closing only asks the world to quit; the frame itself still returns.
    push(SDL_QUIT, [](SDL_Event&) {});
    World::frame();
    EXPECT_TRUE(World::isQuitting());
}

}  // namespace
}  // namespace dorvo
