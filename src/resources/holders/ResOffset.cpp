/*
 * Finds a package's offset by its path. The list is read into a map when the shared instance is
 * loaded; a lookup then cuts an address down to the path below the resource root, gives it the
 * bundle ending and looks that up. Before `init` the map is empty, so a lookup gives 0.
 */
#include "resources/holders/ResOffset.h"

#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "config/CacheFolder.h"
#include "config/DorvoCore.h"
#include "config/DorvoServices.h"
#include "engine/assets/Resources.h"
#include "engine/files/Folders.h"
#include "engine/object/Text.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

/// Takes a folder off the front, and whatever scheme stands before it.
bool strip(std::string& path, const std::string& folder) {
    const std::size_t place = folder.empty() ? path.npos : path.find(folder);
    if (place != path.npos) path.erase(0, place + folder.size());
    return place != path.npos;
}

}  // namespace

Ref<ResOffset> ResOffset::instance_;

const Ref<ResOffset>& ResOffset::GetInstance() {
    if (instance_) return instance_;
    instance_ = Resources::load<ResOffset>("resOffset");
    if (instance_) instance_->init();
    return instance_;
}

void ResOffset::init() {
    for (const Ref<ResOffsetData>& package : list)
        if (package) map_.try_emplace(package->path, package->offset);
}

std::int64_t ResOffset::getOffset(const std::string& address) const {
    if (!ToolUtils::isRelease()) return 0;
    std::string path = StringUtils::remove2Line(address);
    const bool isLocal = strip(path, Folders::packagedAssets()) || strip(path, CacheFolder::path);
    // Only a dot after the last slash starts an ending: "ui/a.x" becomes "ui/a", while "v1.2/a"
    // stays.
    if (const std::size_t dot = path.rfind('.'); dot != path.npos && path.find('/', dot) == path.npos) path.erase(dot);
    if (!isLocal) {
        if (address.find('.') == address.npos) path = DorvoServices::ui + address;
        strip(path, DorvoServices::clientConfURL);
        if (DorvoCore::httpVersion) strip(path, DorvoCore::httpVersion->res_url);
        strip(path, DorvoServices::getPathURL());
    }
    // All leading slashes go, because the key gets its own in front.
    path.erase(0, path.find_first_not_of('/'));
    auto found = map_.find(StringUtils::remove2Line("/" + path + "." + StringUtils::bundleExtension));
    return found == map_.end() ? 0 : found->second;
}

void ResOffset::describe(ClassOf<ResOffset>& it) {
    it.extends<Asset>();
    it.field("list", &ResOffset::list);
    it.variable("instance", &ResOffset::instance_);
}

void ResOffsetData::describe(ClassOf<ResOffsetData>& it) {
    it.extends<Object>();
    it.field("path", &ResOffsetData::path);
    it.field("offset", &ResOffsetData::offset);
}
DORVO_CLASS(ResOffset);
DORVO_CLASS(ResOffsetData);

}  // namespace dorvo
