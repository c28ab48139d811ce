#include "services/DorvoLuaUtil.h"

#include "engine/platform/DeviceFacts.h"

namespace dorvo {

std::string DorvoLuaUtil::getIP() {
    std::string last;
    for (const std::string& address : DeviceFacts::addresses())
        if (address.find('.') != address.npos) last = address;
    return last;
}

}  // namespace dorvo
