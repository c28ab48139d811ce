#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

class Animator;

/// Switches the animator on its object between states.
class DorvoMotionSwtich : public DorvoBehaviour {
public:
    static void describe(ClassOf<DorvoMotionSwtich>& it);

    /// From its start, on that layer alone.
    void playAnim(const std::string& state, std::int32_t layer);
    void playBodyAnim(const std::string& state, std::int32_t layer) { playAnim(state, layer); }
    void setBodyAnimBool(const std::string& name, bool value);
    bool isCurrAnimStateName(std::int32_t layer, const std::string& state);

    bool setIdleShow = false;  // a parameter of the body has been set

private:
    Animator& animator();

    Ref<Animator> animator_;
};

}  // namespace dorvo
