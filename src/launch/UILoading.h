#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

class Image;
class Text;

/// The loading screen: a background, a bar and a line of text.
class UILoading : public DorvoBehaviour {
public:
    static void describe(ClassOf<UILoading>& it);

    /// From 0 to 1, at once or over some seconds.
    void setProgress(float value, bool tween, float time);
    void addInfo(const std::string& text, bool stopTween);
    void showBG(bool show, bool force);
    std::int32_t getSelectIndex() { return 0; }
    static void clearPicCache() {}
    void onUpdate() override;

    // Set in the template.
    Ref<SceneObject> background;
    Ref<Image> bar;
    Ref<Text> info;

private:
    float shown_ = 0, target_ = 0, speed_ = 0;
};

}  // namespace dorvo
