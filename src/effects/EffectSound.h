#pragma once
#include "engine/object/ClassOf.h"
#include "media/VolumeFade.h"

namespace dorvo {

class EffectInfoEditor;
class ResTempData;
class SoundSource;

/// One sound of an effect, which starts some time after the effect is shown.
class EffectSound : public Object {
public:
    static void describe(ClassOf<EffectSound>& it);
    EffectSound();

    /// Once a frame: fades it, or starts it when its time has come. `pausedTime` doesn't count towards that.
    void check(float pausedTime);
    /// It will wait its time again.
    void stop();
    void fadeInOut(float volume, float seconds);
    float volume() const;
    void setVolume(float volume);

    Ref<EffectInfoEditor> effect;
    Ref<SoundSource> audioSc;
    Ref<ResTempData> resData;  // `stop` puts its volume back
    float time = 0;
    float startTime = 0;  // of its first check; 0 before that
    bool played = false;
    bool checkedd = false;  // its time has come, whether it was heard or not
    bool stoped = false;    // for the scripts

private:
    void silence();

    VolumeFade fade_;
};

}  // namespace dorvo
