#pragma once

namespace dorvo {

/// Crops an avatar out of a photo. The cropping is not built yet.
class tailor {
public:
    static inline bool uploadEnabled = true;  // a chosen picture is announced for upload, not as the end of cropping
};

}  // namespace dorvo
