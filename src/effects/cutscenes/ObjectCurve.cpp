#include "effects/cutscenes/ObjectCurve.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>

#include "engine/animation/Curve.h"
#include "engine/object/Finite.h"
#include "engine/object/Text.h"
#include "engine/scene/Transform.h"

namespace dorvo {
namespace {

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

}  // namespace

void ObjectCurve::addClip(const Ref<CurveClip>& clip, float start, float end) {
    clip->setSegmentTime(start, end);
    clips_.push_back(clip);
    load(clip);
}

void ObjectCurve::addCurve(std::int32_t type, const std::string& keys) {
    if (clips_.empty()) throw Error("a curve needs a clip before it");
    clips_.back()->_curveDataList.push_back({static_cast<CurveEnum>(type), keys});
    if (loaded_ == clips_.back()) SetData(static_cast<CurveEnum>(type), keys);
}

void ObjectCurve::play(float time) {
    isPaused = false;
    if (!loaded_ || !loaded_->checkInSegment(time)) {
        // Of clips that overlap, the later has the last word.
        auto clip = std::find_if(clips_.rbegin(), clips_.rend(),
                                 [&](const Ref<CurveClip>& one) { return one && one->checkInSegment(time); });
        if (clip == clips_.rend()) return;
        load(*clip);
    }
    PlayProgress(time);
    played(time);
}

void ObjectCurve::load(const Ref<CurveClip>& clip) {
    clearData();
    for (const CurveDataStruct& curve : clip->_curveDataList) SetData(curve.curveEnum, curve.curveData);
    setSegmentTime(clip->getStartTime(), clip->getEndTime());
    loaded_ = clip;
}

void ObjectCurve::SetData(CurveEnum type, const std::string& keys) {
    Ref<Curve>& curve = curves_[type];
    if (!curve) curve = create<Curve>(std::vector<Curve::Key>());
    for (const std::string& written : text::split(keys, ";"))
        if (std::optional<Curve::Key> key = keyOf(written)) curve->add(*key);
}

void ObjectCurve::clearData() {
    curves_.clear();
    loaded_ = nullptr;
}

void ObjectCurve::setSegmentTime(float start, float end) {
    _segStartTime = start;
    _segEndTime = end;
}

float ObjectCurve::valueOf(CurveEnum type, float time) const {
    auto found = curves_.find(type);
    return found == curves_.end() ? 0 : found->second->at(time);
}

void ObjectCurve::PlayProgress(float time) {
    if (!(time >= _segStartTime && time <= _segEndTime)) return;
    _timeValue = time;
    using enum CurveEnum;
    Vector3 place(valueOf(localPosX, time), valueOf(localPosY, time), valueOf(localPosZ, time));
    Vector3 angles(valueOf(eulerX, time), valueOf(eulerY, time), valueOf(eulerZ, time));
    if (!owner() || !isFinite(place) || !isFinite(angles)) return;
    transform().setLocalPosition(place);
    transform().setLocalEulerAngles(angles);
}

void ObjectCurve::describe(ClassOf<ObjectCurve>& it) {
    it.extends<Component>();
    it.operation("play", &ObjectCurve::play);
    it.operation("pause", &ObjectCurve::pause);
    it.property("_timeValue", &ObjectCurve::_timeValue);
    it.holds(&ObjectCurve::clips_, &ObjectCurve::loaded_, &ObjectCurve::curves_);
}
DORVO_CLASS(ObjectCurve);

}  // namespace dorvo
