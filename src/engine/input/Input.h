#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/input/Key.h"
#include "engine/input/Touch.h"
#include "engine/object/Object.h"

namespace dorvo {

/// Something that reached the keyboard's target, in order: a text that was typed, or a key, repeats included. A key
/// that writes comes as both.
struct Stroke {
    std::string text;
    Key key = Key::none;
    bool shift = false, control = false;
};

/// What the player's fingers, mouse and keyboard do. It is sampled once a frame, before anything else runs, so that
/// everything in a frame sees the same.
///
/// The first finger and the left mouse button are one thing: a finger presses button 0 and carries the mouse along, and
/// the button makes a touch.
class Input : public Object {
public:
    static void describe(ClassOf<Input>& it);

    /// The fingers that are down or were lifted just now, in the order in which they came down.
    static const std::vector<Touch>& touches();

    // Buttons: 0 left, 1 right, 2 middle. No button is pressed and released in one frame.
    static bool isPressed(int button);   ///< went down in this frame
    static bool isHeld(int button);      ///< is down
    static bool isReleased(int button);  ///< went up in this frame
    /// In pixels from the bottom left of the screen.
    static Vector2 mousePosition();
    /// In notches, away from the player is up.
    static Vector2 wheel();
    /// "Mouse X" and "Mouse Y", the way of the mouse in this frame, and "Mouse ScrollWheel", each a tenth of its pixels
    /// or notches. 0 for any other name.
    static float axis(std::string_view name);

    static bool isPressed(Key key);
    static bool isHeld(Key key);
    static bool isReleased(Key key);
    /// What was typed in this frame.
    static const std::vector<Stroke>& strokes();

    /// What an input method has composed so far, such as a Korean syllable that isn't complete: it shows where the next
    /// text goes, and is typed only later.
    static const std::string& composition();
    /// Takes it as it stands, before the place that it was meant for is gone.
    static std::string takeComposition();
    /// The caret of the field that has the focus, in pixels of the screen: the input method shows its choices there.
    static inline Rect caret{};

    /// In multiples of the earth's gravity.
    static Vector3 acceleration();
    /// Shakes the device, where it can.
    static void vibrate();

    // What happened, from a window, a recording or a test. It shows in the next frame. What would undo something within
    // one frame waits for the one after, and everything behind it, so that the shortest tap is seen.
    static void fingerDown(std::int64_t finger, Vector2 position);
    static void fingerMove(std::int64_t finger, Vector2 position);
    static void fingerUp(std::int64_t finger, Vector2 position);
    /// The system took the touch away.
    static void fingerCancel(std::int64_t finger);
    static void mouseMove(Vector2 position);
    static void mouseDown(int button);
    static void mouseUp(int button);
    static void wheelTurn(Vector2 notches);
    static void keyDown(Key key);  ///< again for each repeat
    static void keyUp(Key key);
    static void type(const std::string& text);
    static void compose(const std::string& text);  ///< at once: nothing has happened yet
    static void accelerate(Vector3 gravities);
    /// Lets go of every finger, button and key: the window is no longer in front.
    static void releaseAll();

    /// Asked at the beginning of every frame for what has happened; it calls the operations above.
    static void setSource(std::function<void()> poll);
    /// The next frame begins.
    static void sample();
};

}  // namespace dorvo
