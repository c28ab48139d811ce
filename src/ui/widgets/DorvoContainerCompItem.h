/*
 * Both static calls only report their own names to the log; no state is kept here.
 */
#pragma once
#include "engine/log/Log.h"

namespace dorvo {

/// What the containers keep.
class DorvoContainerCompItem {
public:
    static void removeAllByScene() { log::notBuiltYet("DorvoContainerCompItem::removeAllByScene"); }
    static void removeAll(const std::string& key) { log::notBuiltYet("DorvoContainerCompItem::removeAll"); }
};

}  // namespace dorvo
