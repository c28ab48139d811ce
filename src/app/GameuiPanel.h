#pragma once
#include "core/DorvoBehaviour.h"
#include "engine/log/Log.h"

namespace dorvo {

/// The repair panel, with which a player sends the log and checks the network.
class GameuiPanel : public DorvoBehaviour {
public:
    GameuiPanel() { log::notBuiltYet("GameuiPanel"); }
    static void addSocket(const std::string& host, std::int32_t port) { log::notBuiltYet("GameuiPanel::addSocket"); }
    static void describe(ClassOf<GameuiPanel>& it) { it.extends<DorvoBehaviour>(); }
    static void addReportURL(const std::string& url) { log::notBuiltYet("GameuiPanel::addReportURL"); }
};

}  // namespace dorvo
