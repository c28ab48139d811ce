#pragma once
#include <string>
#include <string_view>

#include "engine/animation/Animator.h"

namespace dorvo {

/// Leads a character's animator to the state that is named like a vowel, no faster than a mouth can follow.
class MouthAnimator {
public:
    /// False when the object has no animator. Without an object the one that it had stays.
    bool SetSceneObject(const Ref<SceneObject>& role);
    /// Once a frame.
    void Update();
    /// Another vowel is taken after two thirds of `voiceLong`, the same one after all of it. What is no vowel never is.
    void Play(std::string_view voice);

    float voiceLong = 0.3f;  // how long a mouth is held, in seconds

private:
    Ref<Animator> _ani;
    float played = 0;  // since the last change
    std::string lastWord;
};

}  // namespace dorvo
