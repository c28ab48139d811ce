#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

class Image;
class RectTransform;
class TweenRectTransform;

/// One petal of a shower. It twinkles.
class flowerCell : public Component {
public:
    static void describe(ClassOf<flowerCell>& it);

    void onCreated() override;
    void onEnabled() override { start(twinkle(this)); }
    void onDisabled() override { stopRoutines(); }

    // Those on its own object, unless its template names others.
    Ref<TweenRectTransform> tween;
    Ref<RectTransform> pos;
    Ref<Image> res;
    bool isMove = false;  // in flight

private:
    static Routine twinkle(Ref<flowerCell> self);
    void onLanded() { isMove = false; }
};

}  // namespace dorvo
