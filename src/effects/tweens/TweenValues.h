#pragma once
#include <optional>

#include "core/DorvoDyBehaviour.h"

namespace dorvo {

class DorvoBehaviour;
class DorvoComponent;

/// What both families of tween objects have: a target, two ends, a duration, and the event at the end of a run.
class TweenValues : public DorvoDyBehaviour {
public:
    static void describe(ClassOf<TweenValues>& it);

    // Its ends. Most tweens use only x. A text wins over the vector, once: reading empties it. Reading fails when it
    // isn't three numbers separated by ",".
    Vector3 fromPos() { return read(fromPoss, fromPos_); }
    void setFromPos(Vector3 start);
    Vector3 toPos() { return read(toPoss, toPos_); }
    void setToPos(Vector3 end);
    std::optional<std::string> fromPoss, toPoss;

    Ref<SceneObject> target;
    Ref<DorvoBehaviour> beh;   // on the target
    Ref<DorvoComponent> comp;  // the widget on it
    float duration;
    bool isRunningBool = false;
    bool repeatBool = false;         // each run is followed by the same again
    bool repeatTeverseBool = false;  // or else by one the other way
    bool reverseBool = false;        // this run was started by `reverse`

protected:
    TweenValues(const Ref<SceneObject>& target, float duration);
    void onEnd() override;

    void readTexts();
    /// Sends "onCompleteEvent".
    void sendComplete();
    /// The same at the end of a run. False when there can't be another: a listener may end it, or its target.
    bool tellComplete();

private:
    static Vector3 read(std::optional<std::string>& written, Vector3& kept);

    Vector3 fromPos_{0}, toPos_{0};
};

}  // namespace dorvo
