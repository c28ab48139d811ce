/*
 * Plays tweens and calls along one time line, forwards and backwards. The adding methods fill
 * `entries_`, sorted by start, and stretch `duration_`. `show` turns a part of the loop into a
 * time: `windBack` undoes what lies after it, last entry first, then `windOn` runs what has been
 * reached, in order. Two flags in each entry remember between frames what was done.
 */
#include "engine/tween/TweenSequence.h"

#include <algorithm>
#include <utility>

#include "engine/object/Finite.h"
#include "engine/scene/World.h"

namespace dorvo {
namespace {

float span(float seconds) { return std::max(finite(seconds, "the time"), 0.0f); }

}  // namespace

TweenSequence::TweenSequence() : Tween(nullptr, 0) { ease = Ease::linear; }

/// Not one that plays this sequence, however far above.
bool TweenSequence::takes(const Ref<Tween>& tween) const {
    // A sequence that is nested takes no more tweens, so no ring can form: once A is in B, A
    // refuses B.
    return tween && tween != this && !tween->nested_ && !tween->killed_ && !killed_ && !nested_;
}

void TweenSequence::add(Entry entry) {
    duration_ = std::max(duration_, entry.end);
    // Behind those of the same start, so that equals run in the order they were added.
    auto place = std::ranges::upper_bound(entries_, entry.start, {}, &Entry::start);
    entries_.insert(place, std::move(entry));
}

void TweenSequence::insert(float at, const Ref<Tween>& tween) {
    if (!takes(tween)) return;
    lastStart_ = span(at);
    tween->nested_ = true;
    tween->pause();
    // A tween of 2 seconds and 3 loops put at 1 fills 1 to 7; one that loops for ever counts once.
    add({lastStart_, lastStart_ + static_cast<float>(tween->length()), tween});
}

void TweenSequence::prepend(const Ref<Tween>& tween) {
    if (!takes(tween)) return;
    prependInterval(static_cast<float>(tween->length()));
    insert(0, tween);
}

void TweenSequence::appendInterval(float seconds) {
    lastStart_ = duration_;
    duration_ += span(seconds);
}

void TweenSequence::prependInterval(float seconds) {
    seconds = span(seconds);
    duration_ += seconds;
    lastStart_ = 0;
    for (Entry& entry : entries_) {
        entry.start += seconds;
        entry.end += seconds;
    }
}

void TweenSequence::insertCallback(float at, const Callback<void()>& call) {
    if (call) add({span(at), span(at), nullptr, call});
}

void TweenSequence::prependCallback(const Callback<void()>& call) {
    if (call) entries_.insert(entries_.begin(), {0, 0, nullptr, call});
}

void TweenSequence::kill() {
    Tween::kill();
    // The list is taken away before the tweens are killed, so that a `windOn` under way finds it
    // empty and stops.
    for (const Entry& entry : std::exchange(entries_, {}))
        if (entry.tween) entry.tween->kill();
}

void TweenSequence::show(float part) {
    // -1 lies before every entry, so that at part 0 even those starting at 0 are not begun.
    float time = part > 0 || complete_ ? part * duration_ : -1;
    windBack(time);
    windOn(time, complete_);
}

void TweenSequence::beginLoop() {
    // Finishes what the frame jumped over, so that calls near the end of the loop aren't lost,
    // before all is wound back.
    windOn(duration_, true);
    windBack(-1);
}

/// The last first, so that of two tweens on one property the earlier leaves its start.
void TweenSequence::windBack(float time) {
    for (auto entry = entries_.rbegin(); entry != entries_.rend(); ++entry) {
        if (entry->end > time) entry->isOver = false;
        if (entry->start > time && std::exchange(entry->isBegun, false) && entry->tween) entry->tween->goTo(-1);
    }
}

/// By index: a call may add to the sequence, or kill it. One that winds it elsewhere ends this pass.
void TweenSequence::windOn(float time, bool toEnd) {
    double moment = time_;
    for (std::size_t i = 0; i < entries_.size() && time_ == moment; ++i) {
        Entry& entry = entries_[i];
        if (entry.isOver || (entry.start > time && !toEnd)) continue;
        entry.isBegun = true;
        entry.isOver = toEnd || entry.end <= time;
        if (entry.tween)
            entry.tween->goTo(entry.isOver ? entry.tween->length() : time - entry.start);
        else
            World::guard("a sequence's call", this, [call = entry.call] { call(); });
    }
}

void TweenSequence::describe(ClassOf<TweenSequence>& it) {
    it.extends<Tween>();
    it.constructor();
    it.operation("Append", &TweenSequence::append);
    it.operation("Join", &TweenSequence::join);
    it.operation("Insert", &TweenSequence::insert);
    it.operation("Prepend", &TweenSequence::prepend);
    it.operation("AppendInterval", &TweenSequence::appendInterval);
    it.operation("PrependInterval", &TweenSequence::prependInterval);
    it.operation("AppendCallback", &TweenSequence::appendCallback);
    it.operation("InsertCallback", &TweenSequence::insertCallback);
    it.operation("PrependCallback", &TweenSequence::prependCallback);
    it.holds(&TweenSequence::entries_);
}
DORVO_CLASS(TweenSequence);

}  // namespace dorvo
