#pragma once
#include <functional>

#include "scene/controls/IMouseOrbit.h"

namespace dorvo {

class TimerData;

/// Keeps its camera behind and above a target. It doesn't look at it: rotation and field of view of its presets go
/// through the hooks of `DorvoEngConfig`.
class SmoothFollow : public Component {
public:
    static void describe(ClassOf<SmoothFollow>& it);
    void onUpdate() override;
    void dropListeners() override { stopGlide(); }

    enum Mode : std::int32_t { free = 0, mainCity = 1, second = 2, instant = 3 };

    // Each replaces the target before it, and places the camera at once.
    void setTarget(const Ref<Transform>& transform);
    template <IMouseOrbit T>
    void setTarget(const Ref<T>& character) {
        follow({[character] { return character && character->isValid() ? character->getTransform() : nullptr; },
                [character] { return character->getMouseOrbitTargetPos(); }});
    }
    void clearTarget() { target_ = {}; }
    Ref<Transform> getTarget() const { return target_.transform ? target_.transform() : nullptr; }
    /// 4 above the target's point; the origin without a target. Nothing follows the origin.
    Vector3 getTargetY() const;

    /// Where it belongs now, without damping.
    Vector3 getNextPos() const;
    void immeUpdate();
    /// While it is switched off: glides there for half a second, then switches it on.
    void tweenPos();
    /// A glide is under way, and all follow cameras wait.
    static bool tweenPos_ing();

    void setModeType(std::int32_t mode) { modeType = mode; }
    /// The main city's preset; with `baseinfo` the camera keeps its rotation and field of view.
    void changeMode1(bool force, bool baseinfo);
    void changeMode2(bool force, bool isTween);
    /// Back to the preset that it is in, within some seconds.
    void resetCam(float time);

    // From the target's point. Setting one stops its tween.
    float distance() const { return distance_.value; }
    void setDistance(float distance) { distance_.set(distance); }
    void setTween_distance(float distance, float time) { distance_.tweenTo(distance, time); }
    float height() const { return height_.value; }
    void setHeight(float height) { height_.set(height); }
    void setTween_height(float height, float time) { height_.tweenTo(height, time); }

    std::int32_t modeType = free;
    float heightDamping = 2, rotationDamping = 3;
    float offset = 0;           // along the world's x
    Vector3 wantedRotation{0};  // in degrees; zero is none

    static inline Vector3 mainCity_rot{40, -135, 0};
    static inline float mainCity_fov = 40, mainCity_dis = 20, mainCity_height = 15;
    // The second preset.
    static inline Vector3 camRot{0};
    static inline float fov = 0, distance2 = 0, height2 = 0;
    static inline bool immeUpdate_enabled = true;

private:
    /// A number that can go to another in equal steps, one a frame. Slow frames don't make it late.
    struct Length {
        void set(float wanted);
        void tweenTo(float wanted, float seconds);
        void advance();

        float value;
        float end = 0, step = 0, endTime = 0;
        bool isTweening = false;
    };
    struct Target {
        std::function<Ref<Transform>()> transform;
        std::function<Vector3()> point;  // only while there is a transform
    };

    void follow(const Target& target);
    Vector3 placeBehind(float yaw) const;
    void enterPreset(Mode mode, float distance, float height);
    void stopGlide();
    void onGlideEnd(const Arguments&);

    Target target_;
    Length distance_{12}, height_{8};
    std::int32_t time_n_ = 0;  // the timer of its glide
    static Ref<TimerData> lastGlide_;
};

}  // namespace dorvo
