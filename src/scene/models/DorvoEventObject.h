#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

/// On a model in battle. Its clips call these operations by name, and each sends the app event of that name, with the
/// clip's text as its data.
class DorvoEventObject : public DorvoBehaviour {
public:
    static void describe(ClassOf<DorvoEventObject>& it);

    void playModelAnim(const Value& text);
    // A skill ends only once some model has played.
    void skill0end();
    void skill1end();
    void skill1hit() { relay("skill1hit"); }
    void camInter(const Value& text) { relay("camInter", text); }
    void camOut(const Value& text) { relay("camOut", text); }
    void camZero() { relay("camZero"); }
    void playFlyEffect(const Value& text) { relay("playFlyEffect", text); }
    void fullScreen(const Value& text) { relay("fullScreen", text); }
    void enterQTE(const Value& text) { relay("enterQTE", text); }
    void replayQTE(const Value& text) { relay("replayQTE", text); }
    void rotation(const Value& text) { relay("rotation", text); }

    static inline bool battle_enabled = false;  // nothing is sent without it
    static inline bool _playModelAnimed = false;

private:
    static void relay(const char* name, const Value& data = {});
};

}  // namespace dorvo
