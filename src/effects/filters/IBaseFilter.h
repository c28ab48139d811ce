#pragma once
#include "engine/object/Object.h"

namespace dorvo {
class RenderTexture;
}

namespace dorvo::Tolvane {

/// One step of a camera's post-processing.
class IBaseFilter {
public:
    virtual ~IBaseFilter() = default;

    /// True when it is now usable and on: switching it off always answers false.
    virtual bool EnableFilter(bool enable) = 0;
    /// Fills `dest` from `src`. One that is off draws nothing.
    virtual void Filter(const Ref<RenderTexture>& src, const Ref<RenderTexture>& dest) = 0;
};

}  // namespace dorvo::Tolvane
