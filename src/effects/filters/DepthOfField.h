#pragma once
#include "effects/filters/DofFilter.h"
#include "effects/filters/ImageEffectBase.h"

namespace dorvo {

/// Beside a camera: depth of field and nothing else. Its `filter` has the settings.
class DepthOfField : public ImageEffectBase {
public:
    static void describe(ClassOf<DepthOfField>& it);

protected:
    void switchTo(bool on) override;
    bool isOn() const override { return filter_->IsDofEnabled(); }
    void draw(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override {
        filter_->Filter(source, destination);
    }

private:
    Ref<Tolvane::DofFilter> filter_ = create<Tolvane::DofFilter>();
};

}  // namespace dorvo
