#include "services/NetUtils.h"

#include "engine/data/Compression.h"
#include "engine/log/Log.h"
#include "services/DorvoLuaUtil.h"

namespace dorvo {

constinit NetUtils::uploadProgress NetUtils::mCachedCallback;

std::string NetUtils::getIP() { return DorvoLuaUtil::getIP(); }
bool NetUtils::connectNet() { return DorvoLuaUtil::NetAvailable(); }

Bytes NetUtils::Compress(const Bytes& bytes) {
    return compression::gzip({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

void NetUtils::uploadLog(bool) { log::notBuiltYet("NetUtils::uploadLog"); }

void NetUtils::onPress(DorvoEvent& event) {
    if (mCachedCallback) mCachedCallback(event.data.single());
}

}  // namespace dorvo
