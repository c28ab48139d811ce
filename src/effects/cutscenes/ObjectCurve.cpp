/*
 * Plays keyed curves onto an object's local position and Euler angles. The `_aniCurve` members
 * hold the parsed keys of one clip at a time. `play()` finds the clip for a time, loads it if
 * another was loaded, applies its curves and then lets the subclass do the rest in `played()`.
 */
#include "effects/cutscenes/ObjectCurve.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <utility>

#include "engine/object/Finite.h"
#include "engine/object/Text.h"
#include "engine/scene/Transform.h"

namespace dorvo {
namespace {

// Time and value must be finite, but a tangent may be infinite, which is how "i" is kept. The
// fifth field must be there too, though the key doesn't hold it: "0,1.5,i,0,1" gives time 0, value
// 1.5 and the tangents infinity and 0.
std::optional<Curve::Key> keyOf(const std::string& written) {
    std::vector<float> numbers;
    for (const std::string& field : text::split(written, ",")) {
        std::string word = text::trim(field);
        std::optional<float> number = word == "i" ? std::numeric_limits<float>::infinity() : text::to<float>(word);
        if (!number || std::isnan(*number)) return std::nullopt;
        numbers.push_back(*number);
    }
    if (numbers.size() != 5 || !isFinite(numbers[0]) || !isFinite(numbers[1])) return std::nullopt;
    return Curve::Key{numbers[0], numbers[1], numbers[2], numbers[3]};
}

struct NamedCurve {
    CurveEnum type;
    const char* name;
    Ref<Curve> ObjectCurve::* member;
};
// Loading, clearing and describing all go through this table, so a new curve needs a row here. It
// is searched by type, not indexed, because the numbers have a gap before fov.
constexpr NamedCurve curves[] = {{CurveEnum::localPosX, "_aniCurvePosX", &ObjectCurve::_aniCurvePosX},
                                 {CurveEnum::localPosY, "_aniCurvePosY", &ObjectCurve::_aniCurvePosY},
                                 {CurveEnum::localPosZ, "_aniCurvePosZ", &ObjectCurve::_aniCurvePosZ},
                                 {CurveEnum::eulerX, "_aniCurveEulerX", &ObjectCurve::_aniCurveEulerX},
                                 {CurveEnum::eulerY, "_aniCurveEulerY", &ObjectCurve::_aniCurveEulerY},
                                 {CurveEnum::eulerZ, "_aniCurveEulerZ", &ObjectCurve::_aniCurveEulerZ},
                                 {CurveEnum::fov, "_aniCurveFov", &ObjectCurve::_aniCurveFov}};

}  // namespace

void ObjectCurve::setClips(std::vector<Ref<CurveClip>> clips) {
    clips_ = std::move(clips);
    // Also empties the span from `startTime` to `endTime`, so the next `play()` has to look among
    // the new clips.
    clearData();
}

void ObjectCurve::addClip(const Ref<CurveClip>& clip, float start, float end) {
    clip->setSegmentTime(start, end);
    clips_.push_back(clip);
    load(clip);
}

void ObjectCurve::addCurve(std::int32_t type, const std::string& keys) {
    if (clips_.empty()) throw Error("a curve needs a clip before it");
    clips_.back()->_curveDataList.push_back({static_cast<CurveEnum>(type), keys});
    // A loaded clip has been parsed already, so keys that come later must be added to its live
    // curves as well.
    if (loaded_ == clips_.back()) SetData(static_cast<CurveEnum>(type), keys);
}

void ObjectCurve::play(float time) {
    Play();
    // Inside the span the search is skipped. A clip from 2 to 5 that was entered at 3 needs none
    // for 4, but going back to 2.5 searches again.
    if (!(startTime < time && time < endTime) && !enterClipAt(time)) return;
    PlayProgress(time);
    played(time);
}

/// Of clips that overlap, the later has the last word.
bool ObjectCurve::enterClipAt(float time) {
    // Searches from the back, so the clip added later wins; null entries are skipped.
    auto clip = std::find_if(clips_.rbegin(), clips_.rend(),
                             [&](const Ref<CurveClip>& one) { return one && one->checkInSegment(time); });
    if (clip == clips_.rend()) return false;
    if (*clip != loaded_) load(*clip);
    // Must follow `load()`, which sets both to 0.
    startTime = time;
    endTime = loaded_->getEndTime();
    return true;
}

void ObjectCurve::load(const Ref<CurveClip>& clip) {
    // Comes first because `SetData()` only adds keys; `loaded_` is set last because this call
    // empties it.
    clearData();
    for (const CurveDataStruct& curve : clip->_curveDataList) SetData(curve.curveEnum, curve.curveData);
    setSegmentTime(clip->getStartTime(), clip->getEndTime());
    loaded_ = clip;
}

void ObjectCurve::SetData(CurveEnum type, const std::string& keys) {
    auto curve = std::ranges::find(curves, type, &NamedCurve::type);
    if (curve == std::end(curves)) return;
    for (const std::string& written : text::split(keys, ";"))
        if (std::optional<Curve::Key> key = keyOf(written)) (this->*curve->member)->add(*key);
}

void ObjectCurve::clearData() {
    // New empty curves, not null, since `PlayProgress()` reads them without a check.
    for (const NamedCurve& curve : curves) this->*curve.member = noKeys();
    loaded_ = nullptr;
    startTime = endTime = 0;
}

void ObjectCurve::setSegmentTime(float start, float end) {
    _segStartTime = start;
    _segEndTime = end;
}

void ObjectCurve::PlayProgress(float time) {
    if (!(time >= _segStartTime && time <= _segEndTime)) return;
    _timeValue = time;
    Vector3 place(_aniCurvePosX->at(time), _aniCurvePosY->at(time), _aniCurvePosZ->at(time));
    Vector3 angles(_aniCurveEulerX->at(time), _aniCurveEulerY->at(time), _aniCurveEulerZ->at(time));
    // One value that isn't finite leaves the whole transform as it was.
    if (!owner() || !isFinite(place) || !isFinite(angles)) return;
    transform().setLocalPosition(place);
    transform().setLocalEulerAngles(angles);
}

void ObjectCurve::describe(ClassOf<ObjectCurve>& it) {
    it.extends<Component>();
    it.operation("play", &ObjectCurve::play);
    it.operation("pause", &ObjectCurve::pause);
    for (const NamedCurve& curve : curves) it.readOnly(curve.name, curve.member);
    it.property("_timeValue", &ObjectCurve::_timeValue);
    it.holds(&ObjectCurve::clips_, &ObjectCurve::loaded_);
}
DORVO_CLASS(ObjectCurve);

}  // namespace dorvo
