#pragma once
#include <cmath>

#include "effects/tweeners/UITweener.h"

namespace dorvo {

/// A tweener that leads one value from `from` to `to`. A curve that overshoots takes the value along.
template <class T>
class ValueTweener : public UITweener {
public:
    virtual T value() = 0;
    virtual void setValue(T value) = 0;

    void SetStartToCurrentValue() override { from = value(); }
    void SetEndToCurrentValue() override { to = value(); }
    void SetCurrentValueToStart() { setValue(from); }
    void SetCurrentValueToEnd() override { setValue(to); }

    T from, to;

protected:
    ValueTweener(T start, T end) : from(start), to(end) {}

    void OnUpdate(float factor, bool) override { setValue(weighted(factor)); }
    T weighted(float factor) const {
        if constexpr (std::is_integral_v<T>)
            return Value(std::nearbyint(static_cast<float>(from) * (1 - factor) + static_cast<float>(to) * factor))
                .int32();
        else
            return from * (1 - factor) + to * factor;
    }

    /// What each `Begin` does: from the value as it is to another.
    template <class Self>
    static Ref<Self> leadTo(Ref<Self> tweener, T end) {
        if (!tweener) return nullptr;
        tweener->SetStartToCurrentValue();
        tweener->to = end;
        tweener->jumpIfInstant();
        return tweener;
    }
};

}  // namespace dorvo
