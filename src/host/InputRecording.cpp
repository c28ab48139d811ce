/*
 * Plays timed input from a file of JSON lines into Input. The constructor turns each line into a
 * step holding a time and a function from happeningOf, so that a bad line fails at loading and not
 * halfway through. poll then runs the steps in file order as their times come, and next_ remembers
 * how far it got.
 */
#include "host/InputRecording.h"

#include <chrono>
#include <thread>

#include "engine/data/Json.h"
#include "engine/files/Files.h"
#include "engine/input/Input.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

/// What a line has under a name, when that is of the wanted kind.
Value field(const Dictionary& line, const std::string& name, ParameterKind kind) {
    try {
        // Thrown inside the try so that the handler puts the name in front, as in 'at' is missing.
        if (line.get(name).isNone()) throw FormatError("is missing");
        return json::adapt({kind}, line.get(name), nullptr);
    } catch (const FormatError& error) {
        throw FormatError("'" + name + "' " + error.what());
    }
}

void pause(double seconds) {
    World::setPaused(true);
    // A stepped clock needs no real waiting; otherwise the calling thread sleeps through the
    // pause.
    if (!Clock::isStepped()) std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
    Clock::skip(seconds);
    World::setPaused(false);
}

std::function<void()> happeningOf(const Dictionary& line) {
    auto has = [&](const char* name) { return line.find(name) != nullptr; };
    auto point = [&](const char* name) { return field(line, name, ParameterKind::vector2).vector2(); };
    auto number = [&](const char* name) { return field(line, name, ParameterKind::number); };
    std::int64_t finger = has("finger") ? number("finger").int64() : 0;
    // The first name found here decides, so a line with both tap and down is a tap. The functions
    // hold copies of their values, since they run after the constructor has let go of the parsed
    // line.
    if (has("tap")) return [=, at = point("tap")] { Input::fingerDown(finger, at), Input::fingerUp(finger, at); };
    if (has("down")) return [=, at = point("down")] { Input::fingerDown(finger, at); };
    if (has("move")) return [=, at = point("move")] { Input::fingerMove(finger, at); };
    if (has("up")) return [=, at = point("up")] { Input::fingerUp(finger, at); };
    if (has("wheel")) return [notches = number("wheel").single()] { Input::wheelTurn({0, notches}); };
    if (has("type")) return [text = field(line, "type", ParameterKind::text).toText()] { Input::type(text); };
    if (has("acceleration"))
        return [all = field(line, "acceleration", ParameterKind::vector3).vector3()] { Input::accelerate(all); };
    if (has("pause")) return [seconds = number("pause").real()] { pause(seconds); };
    if (has("key")) {
        // The key is looked up now rather than when it is pressed, so an unknown name is reported
        // with its line.
        Key key = keyNamed(field(line, "key", ParameterKind::text).toText());
        if (key == Key::none) throw Error("there is no key " + json::write(line.get("key")));
        return [key] { Input::keyDown(key), Input::keyUp(key); };
    }
    throw Error("it says nothing that could happen");
}

}  // namespace

InputRecording::InputRecording(const std::string& file) {
    int number = 0;
    for (const std::string& line : text::split(Files::readText(file), "\n")) {
        // Blank lines are counted before they are skipped, so that the number in an error matches
        // the file, starting at 1.
        ++number;
        if (line.find_first_not_of(" \t\r") == line.npos) continue;
        try {
            Ref<Dictionary> read = json::parse(line).as<Dictionary>();
            if (!read) throw Error("it is no object");
            double at = field(*read, "at", ParameterKind::number).real();
            // poll stops at the first step that is not due, so times must not go back. Equal times
            // are fine and happen in file order.
            if (!steps_.empty() && at < steps_.back().at) throw Error("it is earlier than the line before");
            steps_.push_back({at, happeningOf(*read)});
        } catch (const std::exception& error) {
            throw Error(file + ":" + std::to_string(number) + ": " + error.what());
        }
    }
}

// Runs everything that is due, which may be several steps in one frame. The small tolerance lets a
// step at 0.3 happen when the clock, through rounding, stands at 0.29999999. next_ moves on before
// the step runs, so one that throws is not repeated.
void InputRecording::poll() {
    while (next_ < steps_.size() && steps_[next_].at <= Clock::realTime() + 1e-6) steps_[next_++].happen();
}

}  // namespace dorvo
