#pragma once
#include <string>

namespace dorvo {

/// The key of the scrambled texts and the password of the script archive. The packed configuration holds it, since both
/// are made for one deployment. Never log it.
struct dorvoComm {
    static const std::string& secretKey();
};

}  // namespace dorvo
