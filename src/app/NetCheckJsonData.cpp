/*
 * Describes the two nested objects of the network check to the class system: the lists of
 * addresses outside, the game's identity within. The names given here become the JSON's keys, so
 * they can't be changed like ordinary member names.
 */
#include "app/NetCheckJsonData.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

// Creates the nested object at once, so that its fields can be filled without a check for null.
NetCheckJsonData::NetCheckJsonData() : game(create<NetCheckJsonData2>()) {}

// The JSON has the properties in this order.
void NetCheckJsonData::describe(ClassOf<NetCheckJsonData>& it) {
    it.extends<Object>();
    it.property("url", &NetCheckJsonData::url);
    it.property("socket", &NetCheckJsonData::socket);
    it.property("game", &NetCheckJsonData::game);
}
DORVO_CLASS(NetCheckJsonData);

void NetCheckJsonData2::describe(ClassOf<NetCheckJsonData2>& it) {
    it.extends<Object>();
    it.property("projectId", &NetCheckJsonData2::projectId);
    it.property("projectName", &NetCheckJsonData2::projectName);
    it.property("projectVersion", &NetCheckJsonData2::projectVersion);
    it.property("channelId", &NetCheckJsonData2::channelId);
    it.property("channelVersion", &NetCheckJsonData2::channelVersion);
    it.property("userId", &NetCheckJsonData2::userId);
    it.property("serverId", &NetCheckJsonData2::serverId);
}
DORVO_CLASS(NetCheckJsonData2);

}  // namespace dorvo
