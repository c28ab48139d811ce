#pragma once
#include "effects/filters/FastBloomFilter.h"
#include "effects/filters/ImageEffectBase.h"

namespace dorvo {

/// Beside a camera: bloom and nothing else. Its `filter` has the settings.
class Bloom : public ImageEffectBase {
public:
    static void describe(ClassOf<Bloom>& it);

protected:
    void switchTo(bool on) override;
    bool isOn() const override { return filter_->IsFastBloomEnabled(); }
    void draw(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override {
        filter_->Filter(source, destination);
    }

private:
    Ref<Tolvane::FastBloomFilter> filter_ = create<Tolvane::FastBloomFilter>();
};

}  // namespace dorvo
