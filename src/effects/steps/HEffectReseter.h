#pragma once
#include "effects/steps/EffectParts.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// On the root of an effect: lets it play from its start each time it is shown again, pauses it, and ends it in time.
class HEffectReseter : public Component {
public:
    static void describe(ClassOf<HEffectReseter>& it);
    enum class ENDACTION { DESTORY, HIDE };

    void Pasue() { setPaused(true); }
    void Resume() { setPaused(false); }

    void onStart() override;
    void onEnabled() override;
    void onUpdate() override;

    ENDACTION endAction = ENDACTION::HIDE;
    float duration = -1;  // below 0: it never ends

private:
    void setPaused(bool paused);

    EffectParts parts_;  // none before its start
    float _timer = 0;
    bool _isPause = false;
};

}  // namespace dorvo
