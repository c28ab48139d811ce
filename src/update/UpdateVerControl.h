#pragma once
#include "engine/log/Log.h"

namespace dorvo {

/// The store of open patch packages.
class UpdateVerControl {
public:
    static void Update() { log::notBuiltYet("UpdateVerControl::Update"); }
    static void closeAll() { log::notBuiltYet("UpdateVerControl::closeAll"); }
};

}  // namespace dorvo
