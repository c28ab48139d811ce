/*
 * Computes a place behind and above a target and moves the camera there, damped in onUpdate or at
 * once in immeUpdate. Presets set distance, height and damping together and hand rotation and
 * field of view to the engine hooks. A glide bridges the time until a switched-off camera is
 * switched on again: a timer marks it as running, and its end enables the component. That mark is
 * static, so a glide of one camera holds back the others too.
 */
#include "scene/controls/SmoothFollow.h"

#include "config/DorvoEngConfig.h"
#include "core/DorvoDebug.h"
#include "core/DorvoTimeUtils.h"
#include "core/TimeManager.h"
#include "engine/object/Finite.h"
#include "scene/SceneEnum.h"
#include "scene/controls/Damping.h"

namespace dorvo {
namespace {

constexpr float aboveTarget = 4, glideSeconds = 0.5f, presetSeconds = 1;

// Without the hook the view counts as not first person.
bool isFirstPerson() { return DorvoEngConfig::getIsFirst && DorvoEngConfig::getIsFirst(); }
void turnCamera(Vector3 degrees, bool tween, float seconds) {
    if (DorvoEngConfig::setCamRot) DorvoEngConfig::setCamRot(degrees, tween, seconds, false);
}
void zoomCamera(float fieldOfView, bool tween, float seconds) {
    if (DorvoEngConfig::setCamFov) DorvoEngConfig::setCamFov(fieldOfView, tween, seconds, false);
}

}  // namespace

constinit Ref<TimerData> SmoothFollow::lastGlide_;

// Following -----------------------------------------------------------------------------------------------------------

void SmoothFollow::follow(const Target& target) {
    // The new target has to be in place first, since immeUpdate computes the position from it.
    target_ = target;
    immeUpdate();
}

void SmoothFollow::setTarget(const Ref<Transform>& transform) {
    follow({[transform] { return transform; }, [transform] { return transform->position(); }});
}

Vector3 SmoothFollow::getTargetY() const {
    // Zero doubles as the sign for "no target", which onUpdate and immeUpdate test before they
    // move the camera.
    return getTarget() ? target_.point() + Vector3(0, aboveTarget, 0) : Vector3(0);
}

Vector3 SmoothFollow::placeBehind(float yaw) const {
    // The offset is added after the turn, so it stays on the world's x. With yaw 0, distance 12,
    // height 8, no offset and a target point at the origin, the result is (0, 4, 0) - (0, 0, 12) +
    // (0, 8, 0) = (0, 12, -12).
    return getTargetY() - fromEulerAngles({0, yaw, 0}) * Vector3(0, 0, distance()) + Vector3(offset, height(), 0);
}

Vector3 SmoothFollow::getNextPos() const {
    // The two presets use the yaw that they turn to, because the camera's own yaw may still be on
    // its way there.
    if (modeType == mainCity) return placeBehind(mainCity_rot.y);
    return placeBehind(modeType == second ? camRot.y : transform().eulerAngles().y);
}

void SmoothFollow::onUpdate() {
    // Both lengths advance before the early returns, so their tweens go on in first person and
    // during a glide.
    distance_.advance();
    height_.advance();
    if (isFirstPerson() || tweenPos_ing()) return;
    if (modeType == instant) return immeUpdate();
    if (getTargetY() == Vector3(0)) return;

    Transform& camera = transform();
    float yaw = damping::towardsAngle(camera.eulerAngles().y, getTarget()->eulerAngles().y, rotationDamping);
    Vector3 place = placeBehind(yaw);
    // Only the height is damped as a position. x and z follow at once from the damped yaw, which
    // keeps the camera at its full distance while it swings round.
    place.y = damping::towards(camera.position().y, place.y, heightDamping);
    camera.setPosition(place);
    if (wantedRotation != Vector3(0))
        camera.setRotation(
            damping::straightTowardsRotation(camera.rotation(), fromEulerAngles(wantedRotation), rotationDamping));
}

void SmoothFollow::immeUpdate() {
    if (!immeUpdate_enabled || !isEnabled() || tweenPos_ing() || getTargetY() == Vector3(0)) return;
    transform().setPosition(getNextPos());
    if (wantedRotation != Vector3(0)) transform().setEulerAngles(wantedRotation);
    DorvoDebug::Log("follow immeUpdateeeeeeeeeeee", transform().position(), transform().rotation());
}

// The glide -----------------------------------------------------------------------------------------------------------

/// The timer itself is asked: a scene that goes away takes it along without a word.
bool SmoothFollow::tweenPos_ing() { return lastGlide_ && !lastGlide_->isStoping; }

void SmoothFollow::tweenPos() {
    // Only a switched-off component glides; otherwise onUpdate would be the one to place the
    // camera.
    if (isEnabled() || !getTarget()) return;
    stopGlide();
    const Ref<TimeManager>& timers = TimeManager::Instance();
    // The timer lasts as long as the movement, so following resumes when the camera should have
    // arrived.
    time_n_ = timers->setTimeout({this, &SmoothFollow::onGlideEnd}, glideSeconds, SceneEnum::scene2);
    lastGlide_ = timers->getTimerData(time_n_);
    if (DorvoEngConfig::setCamPos) DorvoEngConfig::setCamPos(getNextPos(), true, glideSeconds, false);
}

void SmoothFollow::onGlideEnd(const Arguments&) {
    stopGlide();
    setEnabled(true);
}

void SmoothFollow::stopGlide() {
    // The id is set to 0 as it is handed over, so a second call doesn't clear the same timer
    // again.
    if (time_n_ != 0) TimeManager::Instance()->clearSetTimeout(std::exchange(time_n_, 0));
    // A glide that still runs, such as another camera's, keeps its mark.
    if (!tweenPos_ing()) lastGlide_ = nullptr;
}

// Presets -------------------------------------------------------------------------------------------------------------

void SmoothFollow::enterPreset(Mode mode, float distance, float height) {
    modeType = mode;
    // The setters also stop a running tween, which would otherwise pull the camera away from the
    // preset.
    setDistance(distance);
    setHeight(height);
    heightDamping = 2;
    rotationDamping = offset = 0;
    // With zero here neither update writes the rotation, which leaves it to the hooks.
    wantedRotation = Vector3(0);
}

void SmoothFollow::changeMode1(bool force, bool baseinfo) {
    if (!force && modeType == mainCity) return;
    enterPreset(mainCity, mainCity_dis, mainCity_height);
    // The position values of the preset are already set at this point; only the calls to the hooks
    // are left out.
    if (baseinfo) return;
    zoomCamera(mainCity_fov, true, presetSeconds);
    turnCamera(mainCity_rot, true, presetSeconds);
}

void SmoothFollow::changeMode2(bool force, bool isTween) {
    if (!force && modeType == second) return;
    enterPreset(second, distance2, height2);
    zoomCamera(fov, isTween, presetSeconds);
    turnCamera(camRot, isTween, presetSeconds);
}

void SmoothFollow::resetCam(float time) {
    // The free and instant modes have no preset to go back to.
    if (modeType != mainCity && modeType != second) return;
    bool inCity = modeType == mainCity;
    turnCamera(inCity ? mainCity_rot : camRot, true, time);
    zoomCamera(inCity ? mainCity_fov : fov, !isFirstPerson(), time);
    // tweenTo returns early when the value already equals the goal. A tween from 10 to 30 that is
    // just passing 20 would then run on after an immediate reset to 20, so it is stopped here
    // first.
    if (!(time > 0)) distance_.isTweening = height_.isTweening = false;
    setTween_distance(inCity ? mainCity_dis : distance2, time);
    setTween_height(inCity ? mainCity_height : height2, time);
}

// Tweens --------------------------------------------------------------------------------------------------------------

void SmoothFollow::Length::set(float wanted) {
    value = finite(wanted, "a length");
    isTweening = false;
}

void SmoothFollow::Length::tweenTo(float wanted, float seconds) {
    if (wanted == value) return;
    // Written as a negation so that a NaN also sets the value at once.
    if (!(seconds > 0)) return set(wanted);
    end = finite(wanted, "a length");
    // From 12 to 20 in one second at a target rate of 40 frames, each frame adds 8 / 40 = 0.2.
    step = (end - value) / (DorvoEngConfig::targetFrameRate * seconds);
    endTime = DorvoTimeUtils::getRealTime() + seconds;
    isTweening = true;
}

void SmoothFollow::Length::advance() {
    if (!isTweening) return;
    value += step;
    // Whichever comes first ends it, the time or the goal. At half the target rate only half the
    // way is done when time is up, and set jumps the rest; it also removes overshoot and rounding.
    if (DorvoTimeUtils::getRealTime() >= endTime || (step > 0 ? value >= end : value <= end)) set(end);
}

void SmoothFollow::describe(ClassOf<SmoothFollow>& it) {
    it.extends<Component>();
    // Scripts write through the setter, so their writes stop a tween as well.
    it.field("distance", &SmoothFollow::distance, &SmoothFollow::setDistance);
    it.field("height", &SmoothFollow::height, &SmoothFollow::setHeight);
    it.field("heightDamping", &SmoothFollow::heightDamping);
    it.field("rotationDamping", &SmoothFollow::rotationDamping);
    it.field("offset", &SmoothFollow::offset);
    it.field("modeType", &SmoothFollow::modeType);
    it.field("wantedRotation", &SmoothFollow::wantedRotation);
    it.variable("lastGlide", &lastGlide_);
    it.holds(&SmoothFollow::target_);
}
DORVO_CLASS(SmoothFollow);

}  // namespace dorvo
