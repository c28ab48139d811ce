#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.h"

namespace dorvo {

/// A dial that turns with the finger. It is grabbed by a press on an object of its own name, or on one whose name
/// contains one of `maskNames`.
class DorvoRotationCircle : public Component {
public:
    static void describe(ClassOf<DorvoRotationCircle>& it);

    void onStart() override;
    void onUpdate() override;
    void onDisabled() override { act_ = false; }

    std::vector<std::string> maskNames{"qcard"};
    float minAngle = 0.1f, maxAngle = 63;  // templates carry them; it turns freely

private:
    bool isHandle(const std::string& name) const;
    /// In degrees, around its middle.
    float angleOfFinger() const;
    void grab();
    void follow();

    Quaternion originalRotation_{1, 0, 0, 0};
    float startAngle_ = 0;
    bool act_ = false;
};

}  // namespace dorvo
