#pragma once
#include <optional>
#include <vector>

#include "engine/scene/Transform.h"

namespace dorvo {

class Camera;

/// Swings cameras to and fro, less each time, and puts them back exactly. A camera that somebody moves meanwhile swings
/// about its new place. A shake switches it on; switching it off ends the shake.
///
/// The static operations are those of `instance`, the one that was created last.
class CameraShake : public Component {
public:
    static void describe(ClassOf<CameraShake>& it);
    void onCreated() override { instance = this; }
    void onLateUpdate() override;
    void onDisabled() override { finish(); }
    void dropListeners() override { cameraShakeStarted = allCameraShakesCompleted = nullptr; }

    /// One that is under way begins anew.
    void DoShake();
    /// At once, or dying away within some seconds.
    void DoCancelShake(std::optional<float> seconds = {});
    bool IsShaking() const { return isShaking_; }
    bool IsCancelling() const { return isShaking_ && fadeSeconds_ > 0; }
    static void Shake();
    static void CancelShake(std::optional<float> seconds = {});

    std::vector<Ref<Camera>> cameras;  // without any, the one on its object
    std::int32_t numberOfShakes = 2;
    float distance = 0.1f;
    Vector3 shakeAmount{1};     // times `distance`, along the camera's own axes
    Vector3 rotationAmount{1};  // in degrees
    float speed = 50;           // a swing to and fro takes 2 pi / speed seconds
    float decay = 0.2f;         // the share that each swing loses
    bool multiplyByTimeScale = true;
    float guiShakeModifier = 1;  // for the scripts: the UI isn't shaken
    Callback<void()> cameraShakeStarted, allCameraShakesCompleted;

    static Ref<CameraShake> instance;

private:
    /// A camera with its place at rest, and the one it was given last.
    struct Swung {
        void takeOverMoves();
        void place(Vector3 offset, Vector3 degrees);
        void putBack();

        Ref<Transform> camera;
        Vector3 restPosition, position;
        Quaternion restRotation, rotation;
    };
    void takeCameras();
    void finish();

    std::vector<Swung> swung_;
    bool isShaking_ = false;
    float swings_ = 0;  // how many are over
    Vector3 side_{1};   // which way each axis goes first
    float fadeSeconds_ = 0, faded_ = 0;
};

}  // namespace dorvo
