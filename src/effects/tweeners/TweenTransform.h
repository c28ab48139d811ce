#pragma once
#include <optional>

#include "effects/tweeners/UITweener.h"

namespace dorvo {

/// Leads its object to the place, rotation and scale of another, which may move meanwhile.
class TweenTransform : public UITweener {
public:
    static void describe(ClassOf<TweenTransform>& it);
    static Ref<TweenTransform> Begin(const Ref<SceneObject>& object, float duration, const Ref<Transform>& to) {
        return Begin(object, duration, nullptr, to);
    }
    static Ref<TweenTransform> Begin(const Ref<SceneObject>& object, float duration, const Ref<Transform>& from,
                                     const Ref<Transform>& to);

    Ref<Transform> from;  // none: from where the object stood at its first step
    Ref<Transform> to;
    bool parentWhenFinished = false;

protected:
    void OnUpdate(float factor, bool isFinished) override;

private:
    struct Placement {
        explicit Placement(const Transform& of)
            : position(of.position()), scale(of.localScale()), rotation(of.rotation()) {}
        Vector3 position, scale;
        Quaternion rotation;
    };
    std::optional<Placement> first_;
};

}  // namespace dorvo
