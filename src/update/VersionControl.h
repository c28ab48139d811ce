#pragma once
#include <string>

#include "services/DorvoLuaUtil.h"

namespace dorvo {

/// Finds what is kept for this app version.
class VersionControl {
public:
    /// The configuration of the last start.
    static std::string getXMLPath() { return DorvoLuaUtil::getCachePath() + "/config/AppConfig.xml"; }
};

}  // namespace dorvo
