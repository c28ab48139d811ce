#pragma once
#include <string>

#include "engine/log/Log.h"

namespace dorvo {

/// Keeps count of who uses which atlas.
class GuiStatistics {
public:
    static void Update() { log::notBuiltYet("GuiStatistics::Update"); }
    static void addCommonAtlas(const std::string& name) { log::notBuiltYet("GuiStatistics::addCommonAtlas"); }
};

}  // namespace dorvo
