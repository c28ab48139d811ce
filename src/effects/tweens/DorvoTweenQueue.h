#pragma once
#include <vector>

#include "effects/tweens/DorvoTweenBase.h"

namespace dorvo {

/// Plays tweens one after another, and sends its own "onCompleteEvent" after that of the last.
class DorvoTweenQueue : public DorvoTweenBase {
public:
    static void describe(ClassOf<DorvoTweenQueue>& it);
    DorvoTweenQueue(const Ref<SceneObject>& target, float duration) : DorvoTweenBase(target, duration) {}

    void addChildTween(const Ref<DorvoTweenBase>& child);
    void play() override;
    void stop() override;

private:
    void startChild(std::size_t index);
    void playChild(std::size_t index);
    static Routine playNextFrame(Ref<DorvoTweenQueue> self, std::size_t index);
    void onChildComplete(DorvoEvent& event);

    std::vector<Ref<DorvoTweenBase>> tween_a;  // its children
    Ref<DorvoTweenBase> currTween;
};

}  // namespace dorvo
