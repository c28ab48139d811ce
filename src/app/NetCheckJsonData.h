#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/object/Object.h"

namespace dorvo {

/// Which game asks for a check of the network, and for whom.
class NetCheckJsonData2 : public Object {
public:
    static void describe(ClassOf<NetCheckJsonData2>& it);

    std::optional<std::string> projectId, projectName, projectVersion, channelId, channelVersion, userId, serverId;
};

/// What the phone's native side is given to check the network: the addresses that the game has used.
class NetCheckJsonData : public Object {
public:
    NetCheckJsonData();
    static void describe(ClassOf<NetCheckJsonData>& it);

    std::vector<std::string> url, socket;
    Ref<NetCheckJsonData2> game;
};

}  // namespace dorvo
