/*
 * Forwards reads, writes and calls for one script table to Lua, naming the table by its id. The
 * handle owns that id: both setUser and disposeUser have the old table release itself before the
 * id changes.
 */
#include "script/CSUserProxy.h"

#include "base/DorvoMathUtils.h"
#include "core/DorvoDebug.h"

namespace dorvo {
namespace {

constexpr const char* reading = "LuaDataProxy.getTableAttri";

}  // namespace

void CSUserProxy::setUser(std::int32_t id) {
    // Without this, disposeUser would release the very table that is to be kept.
    if (id == user_) return;
    disposeUser();
    user_ = id;
    if (id <= 0) DorvoDebug::LogError("user proxyid is 0");
}

void CSUserProxy::disposeUser() {
    // Must come before the id is cleared, since callFun sends nothing without one.
    callFun("releasePID");
    user_ = 0;
}

bool CSUserProxy::getBool(const std::string& key) const { return DorvoCallLuaTool::callLuaReBool(reading, user_, key); }
Vector3 CSUserProxy::getVector3(const std::string& key) const {
    // A vector crosses as text; without an answer the empty text is parsed.
    return DorvoMathUtils::strtoVector3(DorvoCallLuaTool::callLuaReStr(reading, user_, key).value_or(""));
}
std::string CSUserProxy::getstr(const std::string& key) const {
    return checkUser() ? DorvoCallLuaTool::callLuaReStr(reading, user_, key).value_or("") : "";
}
std::int32_t CSUserProxy::getInt(const std::string& key) const {
    return checkUser() ? DorvoCallLuaTool::callLuaReInt(reading, user_, key) : -100;
}
float CSUserProxy::getFloat(const std::string& key) const {
    return checkUser() ? DorvoCallLuaTool::callLuaReFloat(reading, user_, key) : 0;
}

void CSUserProxy::describe(ClassOf<CSUserProxy>& it) { it.extends<DisposeData>(); }
DORVO_CLASS(CSUserProxy);

}  // namespace dorvo
