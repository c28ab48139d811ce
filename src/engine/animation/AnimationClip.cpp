/*
 * Works out what a clip makes of an object at a given time. For each track eachField looks up the
 * object, the component and the field by name and hands the value between the track's two ends to
 * a callback; apply is such a callback that sets the field directly. Nothing found is kept between
 * calls, so objects may come and go while a clip plays. Events are apart from this: callEvents
 * makes the calls that fall between two times.
 */
#include "engine/animation/AnimationClip.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/SceneObject.h"

namespace dorvo {
namespace {

/// Files know lists of numbers only; the field says what they mean.
Value asNumbers(const Value& value) {
    Ref<List> list = value.as<List>();
    if (!list) return value;
    Vector4 parts(0);
    // Items past the fourth are ignored, and missing ones stay 0.
    for (std::size_t i = 0; i < std::min<std::size_t>(4, list->items.size()); ++i) parts[i] = list->items[i].single();
    return parts;
}

}  // namespace

float AnimationClip::length() const {
    float length = 0;
    for (const Ref<AnimationTrack>& track : tracks) length = std::max(length, track->curve->length());
    for (const Ref<AnimationEvent>& event : events) length = std::max(length, event->time);
    return length;
}

void AnimationClip::eachField(const SceneObject& object, float time, const TakeField& take) const {
    for (const Ref<AnimationTrack>& track : tracks) {
        Ref<Transform> target =
            track->path.empty() ? Ref<Transform>(&object.transform()) : object.transform().find(track->path);
        const ClassInfo* info = ClassRegistry::find(track->component);
        Ref<Component> component = target && info ? target->sceneObject().get(*info) : nullptr;
        std::optional<AnimatedField> field = component ? AnimatedField::find(component, track->field) : std::nullopt;
        // One track without its target doesn't keep the others from moving theirs.
        if (!field) continue;
        // The field's present value goes along to give the kind of the result, since the ends may
        // be bare numbers.
        take(*field, between(asNumbers(track->from), asNumbers(track->to), track->curve->at(time), field->get()));
    }
}

void AnimationClip::apply(const SceneObject& object, float time, float weight) const {
    eachField(object, time, [weight](const AnimatedField& field, const Value& value) {
        // The present value is needed as the start below full weight; from 1 on the field isn't
        // read here.
        const Value now = weight < 1 ? field.get() : value;
        field.set(weight < 1 ? between(now, value, weight, now) : value);
    });
}

void AnimationClip::callEvents(SceneObject& object, double after, double upTo) const {
    if (events.empty()) return;
    // The loop in which upTo lies, counted from 0; a clip that doesn't loop stays at 0.
    double span = length(), last = loops && span > 0 ? std::floor(upTo / span) : 0;
    // Loops that a long frame has skipped whole aren't made up for.
    for (int back = last > 0 ? 1 : 0; back >= 0; --back) {
        // The loop before is gone through as well: with a span of 2, a step from 1.8 to 2.3 calls
        // an event at 1.9 in loop 0 and then one at 0.1, which is 2.1 in loop 1. The list is
        // copied because a call may change it.
        for (const Ref<AnimationEvent>& event : std::vector(events)) {
            double time = (last - back) * span + event->time;
            // The start is left out and the end counts, so steps that follow on each other don't
            // call an event twice. With -1 as the start, an event at 0 is called.
            if (time <= after || time > upTo || object.isDestroyed()) continue;
            object.send(event->operation,
                        event->argument ? std::vector<Value>{*event->argument} : std::vector<Value>());
        }
    }
}

void AnimationEvent::describe(ClassOf<AnimationEvent>& it) {
    it.extends<Object>();
    it.field("time", &AnimationEvent::time);
    it.field("operation", &AnimationEvent::operation);
    it.field("argument", &AnimationEvent::argument);
}

void AnimationTrack::describe(ClassOf<AnimationTrack>& it) {
    it.extends<Object>();
    it.field("path", &AnimationTrack::path);
    it.field("component", &AnimationTrack::component);
    it.field("field", &AnimationTrack::field);
    it.field("from", &AnimationTrack::from);
    it.field("to", &AnimationTrack::to);
    it.field("curve", &AnimationTrack::curve);
}

void AnimationClip::describe(ClassOf<AnimationClip>& it) {
    it.extends<Asset>();
    it.field("loops", &AnimationClip::loops);
    it.field("tracks", &AnimationClip::tracks);
    it.field("events", &AnimationClip::events);
    it.property("length", &AnimationClip::length);
}
DORVO_CLASS(AnimationEvent);
DORVO_CLASS(AnimationTrack);
DORVO_CLASS(AnimationClip);

}  // namespace dorvo
