#pragma once
#include <vector>

#include "engine/tween/Tween.h"

namespace dorvo {

/// Tweens, pauses and calls on one time line. It plays the tweens that it is given; they can't be played by themselves
/// any more. One that is killed is passed over.
class TweenSequence : public Tween {
public:
    static void describe(ClassOf<TweenSequence>& it);
    TweenSequence();

    void append(const Ref<Tween>& tween) { insert(duration_, tween); }
    /// Together with the tween that was added last.
    void join(const Ref<Tween>& tween) { insert(lastStart_, tween); }
    void insert(float at, const Ref<Tween>& tween);
    void prepend(const Ref<Tween>& tween);
    void appendInterval(float seconds);
    void prependInterval(float seconds);
    // Calls are made on the way forwards.
    void appendCallback(const Callback<void()>& call) { insertCallback(duration_, call); }
    void insertCallback(float at, const Callback<void()>& call);
    void prependCallback(const Callback<void()>& call);

    void kill() override;

protected:
    void show(float part) override;
    void beginLoop() override;

private:
    struct Entry {
        float start, end;
        Ref<Tween> tween;
        Callback<void()> call;
        bool isBegun = false, isOver = false;
    };
    bool takes(const Ref<Tween>& tween) const;
    void add(Entry entry);
    void windBack(float time);
    void windOn(float time, bool toEnd);

    std::vector<Entry> entries_;  // by their start
    float lastStart_ = 0;
};

}  // namespace dorvo
