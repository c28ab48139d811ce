/*
 * Turns reported input into a state that holds for a whole frame. Reports such as fingerDown() or
 * keyUp() only queue an Event; sample() clears what lasted one frame, polls the source and hands
 * the queue to apply() from the front. apply() refuses an event that would hide an earlier change
 * of the frame, and that event and those behind it wait for the next sample(). The getters read
 * the shared State, which also joins the first finger with mouse button 0. Composed text goes
 * round the queue.
 */
#include "engine/input/Input.h"

#include <algorithm>
#include <deque>
#include <map>
#include <optional>
#include <set>

#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

/// A button or a key.
struct Switch {
    bool held = false, pressed = false, released = false;
    void set(bool down) {
        // Without a change there is no mark, so a repeated key down doesn't count as pressed
        // again.
        if (down == held) return;
        held = down;
        (down ? pressed : released) = true;
    }
};

struct Event {
    // clang-format off
    enum class Kind { fingerDown, fingerMove, fingerUp, fingerCancel, mouseMove, buttonDown, buttonUp, wheel, keyDown,
                      keyUp, text, acceleration, releaseAll };
    // clang-format on
    Kind kind;
    std::int64_t id = 0;  // of a finger, button or key
    Vector3 where{0};
    std::string text;
};

/// The left button: a finger that goes down and up where the mouse is.
constexpr std::int64_t mouseFinger = -1;

// The lists of touches and fingers run in step: the same place in both means the same finger, so
// they must be added to and erased from together.
struct Finger {
    std::int64_t id;
    bool carriesMouse;
};

struct State {
    std::vector<Touch> touches;
    std::vector<Finger> fingers;  // one for each touch
    Switch buttons[3];
    std::map<Key, Switch> keys;
    std::vector<Stroke> strokes;
    std::string composition;
    Vector2 mouse{0}, mouseDelta{0}, wheel{0};
    Vector3 acceleration{0};
    std::function<void()> poll;
    std::deque<Event> events;
    enum class Kind { finger, button, key };
    std::set<std::pair<Kind, std::int64_t>> changed;  // what went down or up in this frame
};
State& state() {
    static State all;
    return all;
}

void enqueue(Event event) { state().events.push_back(std::move(event)); }

/// The touch of a finger that is down, by its place; none when it isn't.
std::optional<std::size_t> touchOf(std::int64_t finger) {
    // Ended and canceled are the last phases, which makes one comparison enough. A lifted finger
    // stays listed until the next sample() but isn't found here.
    State& now = state();
    for (std::size_t i = 0; i < now.fingers.size(); ++i)
        if (now.fingers[i].id == finger && now.touches[i].phase < Touch::Phase::ended) return i;
    return std::nullopt;
}

void moveMouse(Vector2 position) {
    State& now = state();
    now.mouseDelta += position - now.mouse;
    now.mouse = position;
}

void startTouch(std::int64_t finger, Vector2 position) {
    State& now = state();
    // The finger that finds button 0 up presses it and carries the mouse until it is lifted. If it
    // goes while a second one stays, the second doesn't inherit the mouse; the next finger to come
    // down gets it.
    bool isFirst = !now.buttons[0].held;
    Touch touch;
    touch.position = position;
    touch.isMouse = finger == mouseFinger;
    auto isTaken = [&](const Touch& other) { return other.index == touch.index; };
    while (std::any_of(now.touches.begin(), now.touches.end(), isTaken)) ++touch.index;
    now.touches.push_back(touch);
    now.fingers.push_back({finger, isFirst});
    if (!isFirst) return;
    now.mouse = position;  // a finger comes down anywhere, which is no movement
    now.buttons[0].set(true);
}

void moveTouch(std::size_t number, Vector2 position) {
    State& now = state();
    Touch& touch = now.touches[number];
    if (position == touch.position) return;
    // Moves of one frame add up: from x 100 to 104 and then to 110 gives a delta of 10. A touch
    // that began in this frame keeps the phase began, so that its start isn't hidden.
    touch.delta += position - touch.position;
    touch.position = position;
    if (touch.phase == Touch::Phase::stationary) touch.phase = Touch::Phase::moved;
    if (now.fingers[number].carriesMouse) moveMouse(position);
}

void endTouch(std::size_t number, Touch::Phase phase) {
    State& now = state();
    // The touch stays in the list so that this frame can see its end; sample() takes it out.
    now.touches[number].phase = phase;
    if (now.fingers[number].carriesMouse) now.buttons[0].set(false);
}

/// Applies an event, or answers false when it would hide what has happened in this frame.
bool apply(const Event& event) {
    using K = Event::Kind;
    State& now = state();
    // mouseDown() and mouseUp() send no place for the left button, so the mouse's own is used, as
    // the events ahead in the queue have left it.
    Vector2 position = event.id == mouseFinger ? now.mouse : Vector2(event.where);
    // Notes the change and answers whether it is the first of that kind and id in this frame.
    // sample() empties the set, so a refused event gets through a frame later.
    auto isFirstChange = [&](State::Kind kind) { return now.changed.emplace(kind, event.id).second; };
    auto isHeld = [&](Key left, Key right) { return now.keys[left].held || now.keys[right].held; };
    // Modifiers are read as the queue has left them so far, so a shift that went down ahead of a
    // letter counts for it.
    auto stroke = [&](Key key) {
        now.strokes.push_back(
            {event.text, key, isHeld(Key::leftShift, Key::rightShift), isHeld(Key::leftControl, Key::rightControl)});
    };
    switch (event.kind) {
        case K::fingerDown:
            if (touchOf(event.id)) break;
            // When one finger lifts and another comes down, their ids differ, and the set alone
            // wouldn't notice that button 0 was released in this frame and would be pressed again.
            if (now.buttons[0].released || !isFirstChange(State::Kind::finger)) return false;
            startTouch(event.id, position);
            break;
        case K::fingerMove:
            if (auto touch = touchOf(event.id)) moveTouch(*touch, position);
            break;
        case K::fingerUp:
        case K::fingerCancel:
            if (auto touch = touchOf(event.id)) {
                // A tap that is queued whole takes two frames: the first applies the down, this
                // refuses the up, and the next one shows the touch as ended.
                if (!isFirstChange(State::Kind::finger)) return false;
                // The last stretch counts as movement before the phase changes. A cancel brings no
                // place, so the touch stays where it was.
                if (event.kind == K::fingerUp) moveTouch(*touch, position);
                endTouch(*touch, event.kind == K::fingerUp ? Touch::Phase::ended : Touch::Phase::canceled);
            }
            break;
        case K::mouseMove:
            if (auto touch = touchOf(mouseFinger))
                moveTouch(*touch, position);
            else
                moveMouse(position);
            break;
        case K::buttonDown:
        case K::buttonUp:
            if (!isFirstChange(State::Kind::button)) return false;
            now.buttons[event.id].set(event.kind == K::buttonDown);
            break;
        case K::wheel: now.wheel += position; break;
        case K::keyDown:
        case K::keyUp: {
            Key key = static_cast<Key>(event.id);
            bool down = event.kind == K::keyDown;
            // A repeat leaves held as it is and isn't counted as a change, so several fit into one
            // frame, and each adds a stroke.
            if (now.keys[key].held != down && !isFirstChange(State::Kind::key)) return false;
            now.keys[key].set(down);
            if (down) stroke(key);
            break;
        }
        case K::text: stroke(Key::none); break;
        case K::acceleration: now.acceleration = event.where; break;
        case K::releaseAll:
            // This lets go of everything at once, so it needs a frame in which nothing went down
            // or up yet. It also means that canceled can't overwrite the phase of a touch that has
            // ended.
            if (!now.changed.empty()) return false;
            for (std::size_t i = 0; i < now.touches.size(); ++i) endTouch(i, Touch::Phase::canceled);
            for (Switch& button : now.buttons) button.set(false);
            for (auto& [key, one] : now.keys) one.set(false);
            break;
    }
    return true;
}

int checked(int button) {
    if (button < 0 || button > 2) throw ArgumentError("there is no mouse button " + std::to_string(button));
    return button;
}
const Switch& switchOf(Key key) {
    // Asking for a key that was never reported gives this and adds nothing to the map.
    static const Switch none;
    auto found = state().keys.find(key);
    return found == state().keys.end() ? none : found->second;
}

}  // namespace

const std::vector<Touch>& Input::touches() { return state().touches; }
bool Input::isPressed(int button) { return state().buttons[checked(button)].pressed; }
bool Input::isHeld(int button) { return state().buttons[checked(button)].held; }
bool Input::isReleased(int button) { return state().buttons[checked(button)].released; }
Vector2 Input::mousePosition() { return state().mouse; }
Vector2 Input::wheel() { return state().wheel; }
float Input::axis(std::string_view name) {
    if (name == "Mouse X") return state().mouseDelta.x / 10;
    if (name == "Mouse Y") return state().mouseDelta.y / 10;
    if (name == "Mouse ScrollWheel") return state().wheel.y / 10;
    return 0;
}
bool Input::isPressed(Key key) { return switchOf(key).pressed; }
bool Input::isHeld(Key key) { return switchOf(key).held; }
bool Input::isReleased(Key key) { return switchOf(key).released; }
const std::vector<Stroke>& Input::strokes() { return state().strokes; }
const std::string& Input::composition() { return state().composition; }
std::string Input::takeComposition() { return std::exchange(state().composition, {}); }
Vector3 Input::acceleration() { return state().acceleration; }
void Input::vibrate() { log::information("the device vibrates"); }

using K = Event::Kind;
void Input::fingerDown(std::int64_t finger, Vector2 position) {
    enqueue({K::fingerDown, finger, Vector3(position, 0)});
}
void Input::fingerMove(std::int64_t finger, Vector2 position) {
    enqueue({K::fingerMove, finger, Vector3(position, 0)});
}
void Input::fingerUp(std::int64_t finger, Vector2 position) { enqueue({K::fingerUp, finger, Vector3(position, 0)}); }
void Input::fingerCancel(std::int64_t finger) { enqueue({K::fingerCancel, finger}); }
void Input::mouseMove(Vector2 position) { enqueue({K::mouseMove, 0, Vector3(position, 0)}); }
void Input::mouseDown(int button) {
    // checked() throws before anything is queued, so apply() can index the three buttons without a
    // test of its own.
    enqueue(checked(button) == 0 ? Event{K::fingerDown, mouseFinger} : Event{K::buttonDown, button});
}
void Input::mouseUp(int button) {
    enqueue(checked(button) == 0 ? Event{K::fingerUp, mouseFinger} : Event{K::buttonUp, button});
}
void Input::wheelTurn(Vector2 notches) { enqueue({K::wheel, 0, Vector3(notches, 0)}); }
void Input::keyDown(Key key) { enqueue({K::keyDown, static_cast<int>(key)}); }
void Input::keyUp(Key key) { enqueue({K::keyUp, static_cast<int>(key)}); }
void Input::type(const std::string& text) { enqueue({K::text, 0, Vector3(0), text}); }
void Input::compose(const std::string& text) { state().composition = text; }
void Input::accelerate(Vector3 gravities) { enqueue({K::acceleration, 0, gravities}); }
void Input::releaseAll() { enqueue({K::releaseAll}); }

void Input::setSource(std::function<void()> poll) { state().poll = std::move(poll); }

void Input::sample() {
    State& now = state();
    // Runs backwards, so that erasing one doesn't shift those still to be looked at.
    for (std::size_t i = now.touches.size(); i-- > 0;) {
        if (now.touches[i].phase >= Touch::Phase::ended) {
            now.touches.erase(now.touches.begin() + i);
            now.fingers.erase(now.fingers.begin() + i);
        } else {
            now.touches[i].phase = Touch::Phase::stationary;
            now.touches[i].delta = Vector2(0);
        }
    }
    for (Switch& button : now.buttons) button = {button.held};
    for (auto& [key, one] : now.keys) one = {one.held};
    now.strokes.clear();
    now.mouseDelta = now.wheel = Vector2(0);
    now.changed.clear();

    // Polled after the clearing and before the queue is applied, so what the source reports shows
    // in this very frame, unless an event ahead of it has to wait.
    if (now.poll) now.poll();
    while (!now.events.empty() && apply(now.events.front())) now.events.pop_front();
}

void Input::describe(ClassOf<Input>& it) {
    it.extends<Object>();
    it.abstract();
    it.staticProperty("mousePosition", +[] { return Vector3(mousePosition(), 0); });
    it.staticProperty("touchCount", +[] { return static_cast<std::int32_t>(touches().size()); });
    it.staticProperty("acceleration", &Input::acceleration);
    it.function("GetMouseButton", +[](int button) { return isHeld(button); });
    it.function("GetMouseButtonDown", +[](int button) { return isPressed(button); });
    it.function("GetMouseButtonUp", +[](int button) { return isReleased(button); });
    it.function("GetKey", +[](Key key) { return isHeld(key); });
    it.function("GetKeyDown", +[](Key key) { return isPressed(key); });
    it.function("GetKeyUp", +[](Key key) { return isReleased(key); });
    it.function("GetAxis", +[](std::string name) { return axis(name); });
    it.function(
        "GetTouch", +[](int number) {
            // The number is a place in the list, not the index of the touch: when the touch with
            // index 0 is gone and 1 remains, number 0 gives a record with fingerId 1.
            if (number < 0 || number >= static_cast<int>(touches().size()))
                throw ArgumentError("there is no touch " + std::to_string(number));
            const Touch& touch = touches()[number];
            Ref<Dictionary> record = create<Dictionary>();
            record->set("fingerId", touch.index);
            record->set("phase", static_cast<std::int32_t>(touch.phase));
            record->set("position", touch.position);
            record->set("deltaPosition", touch.delta);
            return record;
        });
}
DORVO_CLASS(Input);

}  // namespace dorvo
