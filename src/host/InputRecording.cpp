#include "host/InputRecording.h"

#include <chrono>
#include <fstream>
#include <nlohmann/json.hpp>
#include <thread>

#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

using Json = nlohmann::json;

Vector2 point(const Json& value) { return {value.at(0).get<float>(), value.at(1).get<float>()}; }

void pause(double seconds) {
    World::setPaused(true);
    if (!Clock::isStepped()) std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
    Clock::skip(seconds);
    World::setPaused(false);
}

std::function<void()> read(const Json& line) {
    std::int64_t finger = line.value("finger", 0);
    if (auto at = line.find("tap"); at != line.end())
        return [=, where = point(*at)] { Input::fingerDown(finger, where), Input::fingerUp(finger, where); };
    if (auto at = line.find("down"); at != line.end()) return [=, where = point(*at)] { Input::fingerDown(finger, where); };
    if (auto at = line.find("move"); at != line.end()) return [=, where = point(*at)] { Input::fingerMove(finger, where); };
    if (auto at = line.find("up"); at != line.end()) return [=, where = point(*at)] { Input::fingerUp(finger, where); };
    if (auto at = line.find("wheel"); at != line.end())
        return [notches = at->get<float>()] { Input::wheelTurn({0, notches}); };
    if (auto at = line.find("type"); at != line.end()) return [text = at->get<std::string>()] { Input::type(text); };
    if (auto at = line.find("acceleration"); at != line.end())
        return [all = Vector3(point(*at), at->at(2).get<float>())] { Input::accelerate(all); };
    if (auto at = line.find("pause"); at != line.end()) return [seconds = at->get<double>()] { pause(seconds); };
    if (auto at = line.find("key"); at != line.end()) {
        Key key = keyNamed(at->get<std::string>());
        if (key == Key::none) throw Error("there is no key " + at->dump());
        return [key] { Input::keyDown(key), Input::keyUp(key); };
    }
    throw Error("it says nothing that could happen");
}

}  // namespace

InputRecording::InputRecording(const std::string& file) {
    std::ifstream stream(file);
    std::string line;
    for (int number = 1; std::getline(stream, line); ++number) {
        if (line.find_first_not_of(" \t\r") == line.npos) continue;
        try {
            Json read = Json::parse(line);
            steps_.push_back({read.at("at").get<double>(), dorvo::read(read)});
            if (steps_.size() > 1 && steps_.back().at < steps_[steps_.size() - 2].at) throw Error("it is earlier than the line before");
        } catch (const std::exception& error) {
            throw Error(file + ":" + std::to_string(number) + ": " + error.what());
        }
    }
}

void InputRecording::poll() {
    while (next_ < steps_.size() && steps_[next_].at <= Clock::realTime() + 1e-6) steps_[next_++].happen();
}

}  // namespace dorvo
