/*
 * Finds a template, copies it into the scene and logs the route taken. Each copy tries the
 * region's path first and the plain `path_` second; for each path, release builds look in the
 * app's package, then in a downloaded one. The package found stays in `package_` for later copies
 * until `close()` lets it go.
 */
#include "app/PackagedPanel.h"

#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "config/DorvoServices.h"
#include "config/DorvoVer.h"
#include "core/DorvoDebug.h"
#include "engine/assets/AssetPackage.h"
#include "engine/assets/Resources.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/ui/Canvas.h"
#include "resources/loading/Decoding.h"
#include "resources/loading/LoadPaths.h"
#include "script/LuaConst.h"
#include "ui/DorvoUIRoot.h"
#include "update/UpdateVerControl.h"
#include "update/VersionControl.h"

namespace dorvo {
namespace {

bool isDesktop() { return ToolUtils::isWinPlayer() && !DorvoCore::forcePC(); }

/// Of the UI package that an expansion or a patch has brought.
Ref<AssetPackage> openDownloaded(const std::string& path) {
    bool isThere = false;
    const std::string name = VersionControl::checkNewUIFile(path, nullptr, isThere);
    // The name that the check returns, not the path asked for, leads to the file.
    return isThere ? decoding::openPackage(name, UpdateVerControl::getFile(name), nullptr) : nullptr;
}

}  // namespace

PackagedPanel::PackagedPanel(const char* path, const char* label, int routeDigits)
    : path_(path), label_(label), routeDigits_(routeDigits) {}
PackagedPanel::~PackagedPanel() = default;

Ref<SceneObject> PackagedPanel::makeInUI(int sortingOrder) {
    Ref<SceneObject> made = copyBelow(DorvoCore::uiRoot ? Ref<Transform>(&DorvoCore::uiRoot->transform()) : nullptr);
    if (made) setSortingOrder(*made, sortingOrder);
    return made;
}

Ref<SceneObject> PackagedPanel::copyBelow(const Ref<Transform>& parent) {
    std::string path = paths::orShared(DorvoVer::res_v + path_);
    Ref<SceneObject> original = findTemplate(path);
    if (!original && path != path_) {  // the region's own is damaged, or of no use to a desktop
        // `findTemplate()` opens a package only while `package_` is empty. Without this the second
        // try would search the region's package again instead of the shared one.
        close(true);
        original = findTemplate(path = path_);
    }
    if (!original) {
        DorvoDebug::LogError("there is no template", path);
        return nullptr;
    }
    Ref<SceneObject> made = original->copy(parent);
    // The digit is repeated `routeDigits_` times: label "uiloadinglogin" with one digit logs
    // "uiloadinglogin2" for a package, with two digits "uiloadinglogin22".
    char route = isDesktop() ? '1' : comesFromPackage() ? '2' : '3';
    DorvoDebug::Log("GameMain load " + (label_ + std::string(routeDigits_, route)));
    return made;
}

Ref<SceneObject> PackagedPanel::findTemplate(const std::string& path) {
    if (!comesFromPackage()) return Resources::load<SceneObject>(path);
    if (!package_) package_ = openPackage(path);
    if (!package_) package_ = openDownloaded(path);
    // The asset is named by the path's last part: "gui/scene/uiloadinglogin" asks for
    // "uiloadinglogin". A path without a slash is used whole, since `npos + 1` is 0.
    if (package_) return package_->load<SceneObject>(path.substr(path.rfind('/') + 1));
    // Whoever plays a phone with loose scripts has packed nothing yet.
    return LuaConst::looseScripts.empty() ? nullptr : Resources::load<SceneObject>(path);
}

void PackagedPanel::close(bool assetsToo) {
    // The member is emptied before the package is unloaded, so closing twice does nothing the
    // second time.
    if (Ref<AssetPackage> package = std::exchange(package_, nullptr)) package->unload(assetsToo);
}

bool PackagedPanel::comesFromPackage() { return ToolUtils::isRelease() && !isDesktop(); }

Ref<AssetPackage> PackagedPanel::openPackage(const std::string& path) {
    std::string address = DorvoServices::getGamePathURL() + "/res/ui/" + path + "." + StringUtils::bundleExtension;
    const std::string file = Folders::plainPath(DorvoServices::getPhoneUrl(address));
    // The file is looked for first, so a missing package is an ordinary null result that callers
    // test for.
    return Files::isFile(file) ? AssetPackage::open(file) : nullptr;
}

void PackagedPanel::setSortingOrder(const SceneObject& object, int order) {
    auto* canvas = object.get<Canvas>();
    // An object without a canvas keeps the order it has.
    if (!canvas) return;
    canvas->setOverridesSorting(true);
    canvas->setSortingOrder(order);
}

}  // namespace dorvo
