#pragma once
#include <string>

#include "config/CacheFolder.h"

namespace dorvo {

/// Finds what is kept for this app version.
class VersionControl {
public:
    /// The configuration of the last start.
    static std::string getXMLPath() { return CacheFolder::path + "/config/AppConfig.xml"; }
};

}  // namespace dorvo
