#pragma once
#include <cstdint>
#include <utility>

#include "engine/time/Clock.h"
#include "engine/ui/layout/LayoutPass.h"

namespace dorvo {

/// Base of the scroll views that neither glide nor pull back nor report in their first frames, while their content is
/// still being made. What has moved meanwhile is reported afterwards.
template <class View>
class QuietAtFirst : public View {
public:
    void onLateUpdate() override {
        if (Clock::frame() - firstFrame_ > quietFrames) return View::onLateUpdate();
        if (!this->content() || std::exchange(knowsFirstPosition_, true)) return;
        LayoutPass::run();
        this->rememberPosition();
    }

protected:
    void beginQuietFrames() { firstFrame_ = Clock::frame(); }

private:
    static constexpr std::int64_t quietFrames = 10;

    std::int64_t firstFrame_ = 0;
    bool knowsFirstPosition_ = false;
};

}  // namespace dorvo
