/*
 * Shakes cameras along a sine that weakens with each whole swing. `DoShake` resets the counters
 * and records where each camera rests; `onLateUpdate` advances the swing and places the cameras
 * relative to that rest; `finish` puts them back, whether the shake ran out, was cancelled or was
 * switched off. `swung_` is filled only while a shake is under way, and before each placing an
 * entry checks whether somebody else has moved its camera.
 */
#include "scene/controls/CameraShake.h"

#include <cmath>
#include <glm/gtc/quaternion.hpp>
#include <numbers>

#include "engine/drawing/Camera.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

constexpr float fullSwing = 2 * std::numbers::pi_v<float>;

}  // namespace

constinit Ref<CameraShake> CameraShake::instance;

void CameraShake::Shake() {
    // Before any shaker has been created, the static calls do nothing.
    if (instance) instance->DoShake();
}

void CameraShake::CancelShake(std::optional<float> seconds) {
    if (instance) instance->DoCancelShake(seconds);
}

void CameraShake::DoShake() {
    setEnabled(true);
    // Enabling may not be enough to make the component run; then no shake begins.
    if (!isRunning()) return;
    // Clearing the fade also revokes a cancellation that is under way.
    swings_ = fadeSeconds_ = faded_ = 0;
    for (int axis = 0; axis < 3; ++axis) side_[axis] = Random::whole(0, 2) == 0 ? -1 : 1;
    // A restart keeps the recorded rest places, since the cameras are in mid-swing now, and
    // doesn't announce a start again.
    if (std::exchange(isShaking_, true)) return;
    takeCameras();
    if (cameraShakeStarted) cameraShakeStarted();
}

void CameraShake::takeCameras() {
    for (const Ref<Camera>& camera : cameras.empty() ? sceneObject().getAll<Camera>() : cameras) {
        if (!camera) continue;
        Transform& place = camera->transform();
        // A camera listed twice is taken once. A second entry would see the first one's placing as
        // a move from outside and make it the rest place.
        if (std::ranges::any_of(swung_, [&](const Swung& one) { return one.camera == &place; })) continue;
        Vector3 position = place.localPosition();
        swung_.push_back({&place, position, position, place.localRotation(), place.localRotation()});
    }
}

void CameraShake::DoCancelShake(std::optional<float> seconds) {
    // No time, zero, a negative number or NaN all end the shake at once.
    if (!(seconds.value_or(0) > 0)) return finish();
    // A fade that has begun keeps its length; a second cancel doesn't stretch it.
    if (!IsCancelling()) fadeSeconds_ = *seconds;
}

void CameraShake::onLateUpdate() {
    if (!isShaking_) return;
    auto seconds = static_cast<float>(multiplyByTimeScale ? Clock::delta() : Clock::realDelta());
    // `speed` is in radians a second. At 50 that is about 8 swings a second, so the default 2
    // shakes last about a quarter of a second.
    swings_ += seconds * std::abs(speed) / fullSwing;
    // `IsCancelling` requires `fadeSeconds_` above zero, which rules out a division by zero.
    if (IsCancelling()) faded_ += seconds / fadeSeconds_;
    if (!(swings_ < numberOfShakes) || faded_ >= 1) return finish();

    // With a decay of 0.2 the swings have strengths 1, 0.8, 0.64 and so on. The strength steps at
    // whole swings, where the sine is zero, so no jump shows.
    float strength = std::pow(std::clamp(1 - decay, 0.0f, 1.0f), std::floor(swings_)) * (1 - faded_);
    Vector3 swing = side_ * (std::sin(swings_ * fullSwing) * strength);
    for (Swung& one : swung_)
        if (one.camera) one.place(swing * shakeAmount * distance, swing * rotationAmount);
}

void CameraShake::finish() {
    // Only the first call for a shake gets past here, so the cameras are put back and the end
    // announced once.
    if (!std::exchange(isShaking_, false)) return;
    for (Swung& one : std::exchange(swung_, {}))
        if (one.camera) one.putBack();
    // Comes last, with the flag and the list already cleared, so a listener can start a new shake
    // from here.
    if (allCameraShakesCompleted) allCameraShakesCompleted();
}

void CameraShake::Swung::takeOverMoves() {
    // A place other than the one given last came from somebody else and becomes the rest place as
    // it is: given 0.1 and found at 5, the camera rests at 5, not 4.9.
    if (camera->localPosition() != position) restPosition = camera->localPosition();
    if (camera->localRotation() != rotation) restRotation = camera->localRotation();
}

void CameraShake::Swung::place(Vector3 offset, Vector3 degrees) {
    takeOverMoves();
    // Turning the offset by the rest rotation makes it run along the camera's own axes, unaffected
    // by the swing's own tilt.
    camera->setLocalPosition(restPosition + restRotation * offset);
    camera->setLocalRotation(restRotation * fromEulerAngles(degrees));
    // Read back rather than kept from the sum, so that any rounding in the transform doesn't pass
    // for a move from outside.
    position = camera->localPosition();
    rotation = camera->localRotation();
}

void CameraShake::Swung::putBack() {
    takeOverMoves();
    camera->setLocalPosition(restPosition);
    camera->setLocalRotation(restRotation);
}

void CameraShake::describe(ClassOf<CameraShake>& it) {
    it.extends<Component>();
    it.field("cameras", &CameraShake::cameras);
    it.field("numberOfShakes", &CameraShake::numberOfShakes);
    it.field("distance", &CameraShake::distance);
    it.field("shakeAmount", &CameraShake::shakeAmount);
    it.field("rotationAmount", &CameraShake::rotationAmount);
    it.field("speed", &CameraShake::speed);
    it.field("decay", &CameraShake::decay);
    it.field("multiplyByTimeScale", &CameraShake::multiplyByTimeScale);
    it.field("guiShakeModifier", &CameraShake::guiShakeModifier);
    it.property("cameraShakeStarted", &CameraShake::cameraShakeStarted);
    it.property("allCameraShakesCompleted", &CameraShake::allCameraShakesCompleted);
    it.operation("DoShake", &CameraShake::DoShake);
    it.operation("DoCancelShake", &CameraShake::DoCancelShake);
    it.operation("IsShaking", &CameraShake::IsShaking);
    it.operation("IsCancelling", &CameraShake::IsCancelling);
    it.variable("instance", &instance);
    // Gives false, not an error, while there is no instance.
    it.staticProperty("isShaking", [] { return instance && instance->IsShaking(); });
    it.staticProperty("isCancelling", [] { return instance && instance->IsCancelling(); });
    it.function("Shake", &Shake);
    it.function("CancelShake", &CancelShake);
    // Scripts bracket their panels with these; only cameras are shaken.
    for (std::string name : {"BeginShakeGUI", "EndShakeGUI", "BeginShakeGUILayout", "EndShakeGUILayout"}) {
        it.function(name, [](Arguments) {});
        it.operation("Do" + name, +[](CameraShake&, Arguments) {});
    }
    it.holds(&CameraShake::swung_);
}
DORVO_CLASS(CameraShake);

}  // namespace dorvo
