#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

class Graphic;
class RectMask;

/// Fades its graphics as one and clips what lies outside its rectangle.
///
/// Its graphics are those that lie below it when it is set up. That is at its first use and not at its start, so that a
/// panel can be filled over several frames. A class that derives from it and needs its start calls `forceInit` there.
class DorvoPanel : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoPanel>& it);
    void onStart() override {}

    float alpha() const { return _alpha; }
    /// Becomes the alpha of each image's and text's colour.
    void setAlpha(float alpha);
    /// Whether the mask on its own object clips; false without one.
    bool bEnableRectMask2D() const;
    void setEnableRectMask2D(bool enabled);
    /// Starts the run of the shared dissolve material.
    void playDissolve();

protected:
    void myAwake() override;

private:
    WidgetPart<RectMask> mask{this};
    std::vector<Ref<Graphic>> graphics_;
    float _alpha = 1;  // the `alpha` that was set last; changing it alone shows nothing
};

}  // namespace dorvo
