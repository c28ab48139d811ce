/*
 * Carries a request from its caller to the loader and back: what to load, how to load it, and the
 * results. From url and assetId it derives the ids under which the registry lists the resource,
 * and all the id methods here build on getURL. getURL rewrites the fields it reads, so asking for
 * an id can change the request. The copy methods differ in what they hand on: copy takes settings
 * without the url, copy3 takes the url and asset too, and copy2 fills the registry's record.
 */
#include "resources/ResTempData.h"

#include <tuple>

#include "base/StringConcat.h"
#include "base/StringUtils.h"
#include "core/DorvoDebug.h"
#include "engine/assets/AssetPackage.h"
#include "engine/drawing/Texture2D.h"
#include "engine/log/Secrets.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Collections.h"
#include "engine/scene/Transform.h"
#include "engine/script/ScriptFunction.h"
#include "resources/ResManager.h"

namespace dorvo {

// Kept in lower case, so names that differ only in case mean the same atlas. The copy methods read
// the stored form directly.
void ResTempData::setAtlas(const std::string& atlas) { atlas_ = StringConcat::ToLower(atlas); }

// The first type found is kept, so this should be asked before an id is: getURL turns "ui/a.png"
// into "ui/a", which no longer shows a type. A url set afterwards doesn't change the answer.
std::string ResTempData::getResType() {
    if (fileType_.empty()) fileType_ = StringUtils::getTypeByURL(url);  // later the url may have lost its ending
    return fileType_;
}

// Assigns only the ResTempFields part, so members that ResTempData declares itself keep their
// initial values in the copy. The copy has its own url, which lets removeFromCache edit it freely.
Ref<ResTempData> ResTempData::createCopyData() const {
    Ref<ResTempData> copy = create<ResTempData>();
    static_cast<ResTempFields&>(*copy) = *this;
    return copy;
}

// Resets the shared fields to their initial values and then gives three texts an empty value.
// assetText is thus present but empty here, whereas clearResults leaves it without a value.
void ResTempData::clear() {
    static_cast<ResTempFields&>(*this) = {};
    Password = assetText = lip_s = "";
}

void ResTempData::copyKind(ResTempData& to) const {
    // std::tie builds a tuple of references, so assigning one tuple to another copies field by
    // field, and a single list serves both sides. The parameter is generic because the source is
    // const and the target isn't. A field added here reaches copy and copy3, but copy2 has its own
    // list.
    auto kind = [](auto& it) {
        return std::tie(it.poolSign, it.scene, it.destroyOnChangeScene, it.atlas_, it.type, it.isSwf, it.isCompress,
                        it.avoidTime, it.isCommonAtlas, it.async, it.isHttp, it.imgSizeW, it.imgSizeH, it.haveResInPKG,
                        it.haveMultRes, it.loadFromAB, it.immLoad, it.forceAsync, it.soundLevel, it.soundStep, it.url2,
                        it.targets, it.lip_s, it.lip_minThresold, it.isCompress2, it.isCompress3, it.isCompress4,
                        it.compgress4_key);
    };
    kind(to) = kind(*this);
}

// Leaves url, assetId and asset of the target alone, so the settings can be passed to a request
// for another resource.
void ResTempData::copy(ResTempData& to) const {
    copyKind(to);
    to.isCache = isCache;
    to.isFont = isFont;
    to.notInstantiate = notInstantiate;
    to.unziptoCache = unziptoCache;
    to.crc = crc;
    to.userResourcesLoad = userResourcesLoad;
    to.resAdds = resAdds;
}

// Makes the target ask for the same resource and hands over its asset, but not the cache, font and
// crc settings that copy adds.
void ResTempData::copy3(ResTempData& to) const {
    copyKind(to);
    to.url = url;
    to.asset = asset;
    to.assetId = assetId;
}

// The url is passed as it stands, with no call to getURL. A caller that wants the cleaned form
// must ask for an id first, as ResLoadScene::addEntry does.
void ResTempData::copy2(ResData& to) const {
    to.setUrl(url);
    to.setAssetId(assetId);
    to.loadABComplete(as<AssetPackage>(asset));
    to.atlas = atlas_;
    to.async = async;
    to.poolSign = poolSign;
    to.scene = scene;
    to.destroyOnChangeScene = destroyOnChangeScene;
    to.target = target;
    to.type = type;
    to.isSwf = isSwf;
    to.avoidTime = avoidTime;
    to.loadFromAB = loadFromAB;
}

// Drops what a load brought and keeps what was asked for, so the same request can be loaded again.
void ResTempData::clearResults() {
    asset = assetClip = gameObj = wwwloader = webRequest = nullptr;
    assetTexure = nullptr;
    assetText.reset();
    fileIsResult = false;
}

// Translates a short name into the full one listed by ResManager::setResoucesAB: "UI/Icon" is
// looked up as "ui/icon" and gives "assets/gui/resources/ui/icon.png". A name that isn't listed
// comes back unchanged, capitals included. Short names end before the first dot, so a url that
// still has its ending isn't matched.
std::string ResTempData::getValue2() const {
    const std::string& name = url.empty() ? assetId : url;
    // With no package set the list is empty, and the lower-case copy is spared.
    if (ResManager::resouce_lists->entries.empty()) return name;
    const Value* listed = ResManager::resouce_lists->find(StringConcat::ToLower(name));
    return listed ? listed->text() : name;
}

bool ResTempData::checkResHaveUpdate() { return ResManager::checkResHaveUpdate(this); }

// Returns the path that the ids are built from. Without a query the shortened path is also stored
// in url, so a second call finds nothing left to cut.
std::string ResTempData::getURL() {
    // exchange returns the old flag, so the three paths are cleaned on the first call only. A path
    // assigned later isn't cleaned here again.
    if (!std::exchange(cleaned_, true))
        for (std::string* path : {&url, &assetId, &assetId2}) *path = StringUtils::remove2Line(*path);
    // Returns before the endings are cut and leaves url as it is: "ui/a.png?v=2" gives "ui/a.png",
    // while plain "ui/a.png" gives "ui/a". ResManager::removeFromCache allows for both forms.
    if (std::size_t query = url.find('?'); query != url.npos) return url.substr(0, query);
    for (const char* ending : {".png", ".jpg", ".jpeg"})  // each load asks dozens of times, mostly without any
        if (url.find(ending) != url.npos) url = StringUtils::replaceStr(url, ending, "");
    return url;
}

// "ui/a.png" with the asset "icon" gives "ui/a/icon". The path has to be fetched before assetId is
// read, because the first getURL call cleans assetId as well.
std::string ResTempData::getResId() {
    std::string path = getURL();
    if (path.empty() && assetId.empty()) {
        DorvoDebug::LogError("ResTempData erro2", assetId, secrets::address(url));
        return "";
    }
    return path + "/" + assetId;
}
// Tells apart the same asset in two scenes, as in "ui/a/icon|main". The dictionary doesn't use it,
// since its entries are shared between scenes.
std::string ResTempData::resId() { return getResId() + "|" + scene; }

// The asset id counts only when there is no url, so all assets from one file share one entry:
// "ui/a.png" gives "ui/a/" for "icon" and "head" alike. With only the asset "icon" the id is
// "icon/". With neither, the error is logged and the id is "/".
std::string ResTempData::resIdNoScene() {
    std::string path = getURL();
    if (!path.empty()) return path + "/";
    if (assetId.empty()) DorvoDebug::LogError("ResTempData erro1", secrets::address(resId()));
    return assetId + "/";
}
// Follows the same flag as the registry's keys, so the result matches the form in which the
// dictionary stores them.
std::string ResTempData::resIdNoScene_low() { return flag1 ? StringConcat::ToLower(resIdNoScene()) : resIdNoScene(); }

void ResTempData::describe(ClassOf<ResTempData>& it) {
    it.extends<Object>();
    it.constructor();
    it.function("DataCallback", &ScriptFunction::bind);
    it.operation("getResType", &ResTempData::getResType);
    it.operation("addTarget", &ResTempData::addTarget);
    it.operation("createCopyData", &ResTempData::createCopyData);
    it.operation("clear", &ResTempData::clear);
    it.operation("equal", &ResTempData::equal);
    it.operation("getURL", &ResTempData::getURL);
    it.operation("copy", &ResTempData::copy);
    it.operation("copy2", &ResTempData::copy2);
    it.operation("copy3", &ResTempData::copy3);
    it.operation("getValue2", &ResTempData::getValue2);
    it.operation("checkResHaveUpdate", &ResTempData::checkResHaveUpdate);
    it.property("dataCallback", &ResTempData::dataCallback);
    it.property("dataCallback2", &ResTempData::dataCallback2);
    it.property("dataProxyId", &ResTempData::dataProxyId);
    it.property("Password", &ResTempData::Password);
    it.property("avoidTime", &ResTempData::avoidTime);
    it.property("imgSizeW", &ResTempData::imgSizeW);
    it.property("imgSizeH", &ResTempData::imgSizeH);
    it.property("destroyOnChangeScene", &ResTempData::destroyOnChangeScene);
    // Still a plain member, which `PropertyCopyLuaUseData` fills.
    it.property(
          "scene", +[](ResTempData& self) { return self.scene.empty() ? std::nullopt : std::optional(self.scene); },
          +[](ResTempData& self, const std::string& scene) { self.scene = scene; })
        .member = true;
    it.property("poolSign", &ResTempData::poolSign);
    it.property("url", &ResTempData::url);
    it.property("url2", &ResTempData::url2);
    it.property("lip_minThresold", &ResTempData::lip_minThresold);
    it.property("urls", &ResTempData::urls);
    it.property("forceUserResouces", &ResTempData::forceUserResouces);
    it.property("haveResInPKG", &ResTempData::haveResInPKG);
    it.property("dataStr", &ResTempData::dataStr);
    it.property("volume", &ResTempData::volume);
    it.property("soundLoop", &ResTempData::soundLoop);
    it.property("soundOnly", &ResTempData::soundOnly);
    it.property("sceneSound", &ResTempData::sceneSound);
    it.property("isPeiyin", &ResTempData::isPeiyin);
    it.property("popSound", &ResTempData::popSound);
    it.property("forcePlayFromStart", &ResTempData::forcePlayFromStart);
    it.property("parent", &ResTempData::parent);
    it.property("asset", &ResTempData::asset);
    it.property("assetTexure", &ResTempData::assetTexure);
    it.property("assetText", &ResTempData::assetText);
    it.property("assetClip", &ResTempData::assetClip);
    it.property("soundLevel", &ResTempData::soundLevel);
    it.property("soundStep", &ResTempData::soundStep);
    it.property("gameObj", &ResTempData::gameObj);
    it.property("isCache", &ResTempData::isCache);
    it.property("clientURL", &ResTempData::clientURL);
    it.property("onlyDownload", &ResTempData::onlyDownload);
    it.property("checkURLBool", &ResTempData::checkURLBool);
    it.property("assetId", &ResTempData::assetId);
    it.property("assetId2", &ResTempData::assetId2);
    it.property("isEXP", &ResTempData::isEXP);
    it.property("lip_s", &ResTempData::lip_s);
    it.property("wwwloader", &ResTempData::wwwloader);
    it.property("webRequest", &ResTempData::webRequest);
    it.property("isHttp", &ResTempData::isHttp);
    it.property("type", &ResTempData::type);
    it.property("target", &ResTempData::target);
    it.property("data", &ResTempData::data);
    it.property("targets", &ResTempData::targets);
    it.property("transform", &ResTempData::transform);
    // Goes through setAtlas, so names from scripts are stored in lower case too.
    it.property("atlas", &ResTempData::atlas, &ResTempData::setAtlas);
    it.property("atlasBindCacheScene", &ResTempData::atlasBindCacheScene);
    it.property("isFont", &ResTempData::isFont);
    it.property("isSwf", &ResTempData::isSwf);
    it.property("noCache", &ResTempData::noCache);
    it.property("notInstantiate", &ResTempData::notInstantiate);
    it.property("async", &ResTempData::async);
    it.property("forceAsync", &ResTempData::forceAsync);
    it.property("immLoad", &ResTempData::immLoad);
    it.property("crc", &ResTempData::crc);
    it.property("crcs", &ResTempData::crcs);
    it.property("needLoadBytes", &ResTempData::needLoadBytes);
    it.property("unziptoCache", &ResTempData::unziptoCache);
    it.property("loadFromAB", &ResTempData::loadFromAB);
    it.property("userResourcesLoad", &ResTempData::userResourcesLoad);
    it.property("resAdds", &ResTempData::resAdds);
    it.property("haveMultRes", &ResTempData::haveMultRes);
    it.property("isCompress", &ResTempData::isCompress);
    it.property("isCompress2", &ResTempData::isCompress2);
    it.property("isCompress3", &ResTempData::isCompress3);
    it.property("isCompress4", &ResTempData::isCompress4);
    it.property("compgress4_key", &ResTempData::compgress4_key);
    it.property("isCommonAtlas", &ResTempData::isCommonAtlas);
    it.property("camPos", &ResTempData::camPos);
    it.property("camRot", &ResTempData::camRot);
    it.property("fieldOfView", &ResTempData::fieldOfView);
    it.property("isAtlas", &ResTempData::isAtlas);
    // The ids are worked out at each read and can't be assigned. Reading resId or resIdNoScene
    // from a script runs getURL and may shorten the url property.
    it.property("resId", &ResTempData::resId);
    it.property("resIdNoAsset", &ResTempData::resIdNoAsset);
    it.property("resIdNoScene", &ResTempData::resIdNoScene);
    it.property("resIdNoScene_low", &ResTempData::resIdNoScene_low);
    it.property("resIdNoScene2", &ResTempData::resIdNoScene2);
    // One switch for all requests, to be settled before the first resource is listed, since the
    // registry reads it at each lookup.
    it.variable("flag1", &ResTempData::flag1);
}
DORVO_CLASS(ResTempData);

}  // namespace dorvo
