#include "services/NetUtils.h"

#include "base/DorvoIO.h"
#include "config/CacheFolder.h"
#include "config/DorvoCore.h"
#include "config/DorvoVer.h"
#include "core/DorvoEventEnum.h"
#include "engine/data/Compression.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/threads/Background.h"
#include "net/DorvoHttp.h"
#include "sdk/SDK.h"
#include "services/DorvoLuaIO.h"
#include "services/DorvoLuaUtil.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

/// What the developers find an upload by: version, channel, player and device.
std::string uploadName() {
    std::string device;
    if (SDK::instance) {
        device = SDK::instance->GetImei();
        if (device.empty()) device = SDK::instance->GetMac();
    }
    const Ref<VersionListVO>& packed = DorvoCore::packclientVersion;
    return packed->APPVERSION + "_" + packed->PC + "_" + DorvoLuaIO::playerName + "_" + device;
}

}  // namespace

constinit NetUtils::uploadProgress NetUtils::mCachedCallback;

std::string NetUtils::getIP() { return DorvoLuaUtil::getIP(); }
bool NetUtils::connectNet() { return DorvoLuaUtil::NetAvailable(); }

Bytes NetUtils::Compress(const Bytes& bytes) {
    return compression::gzip({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

void NetUtils::uploadLog(bool engineLog) {
    const std::string path = engineLog ? Folders::persistentData() + "/engine.log" : CacheFolder::path + "/outLog.txt";
    DorvoDebug::Log("111111", path);
    if (!Files::isFile(path)) return;
    // A long session's log takes many frames' time to pack, and by then another player may have come.
    const std::string name = uploadName();
    auto packed = std::make_shared<std::optional<Bytes>>();
    Background::run(
        Background::large,
        [path, packed] {
            if (std::optional<Bytes> content = DorvoIO::readFileByte(path)) *packed = Compress(*content);
        },
        [name, packed] {
            if (*packed) postLog(name, **packed);
        });
}

void NetUtils::postLog(const std::string& name, const Bytes& packed) {
    DorvoDebug::Log("2");
    Ref<DorvoHttp> http = create<DorvoHttp>();
    http->AddField("file_name", name + ".zip");
    http->AddBinaryData("data", packed, "outLog.txt");
    http->AddField("project_name", DorvoVer::code_name());
    http->AddField("device_num", name);
    http->addEventListener(DorvoEventEnum::onProgressEvent, &NetUtils::onPress);
    http->post(DorvoVer::updatelog_url());
}

void NetUtils::onPress(DorvoEvent& event) {
    if (mCachedCallback) mCachedCallback(event.data.single());
}

}  // namespace dorvo
