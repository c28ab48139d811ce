#include "base/SharedObject.h"

#include "base/ToolUtils.h"
#include "core/DorvoDebug.h"
#include "engine/files/Preferences.h"
#include "engine/log/Secrets.h"
#include "engine/object/Text.h"
#include "sdk/SDK.h"

namespace dorvo {

void SharedObject::setSharedObjectKey(const std::string& newPrefix) {
    prefix = newPrefix;
    DorvoDebug::Log("sharedObjectKey", prefix);
}

std::string SharedObject::fullKey(const std::string& key, const std::string& name) {
    return (key.empty() ? prefix : key) + "_" + name;
}

void SharedObject::setValue(const std::string& key, const std::string& name, const std::string& value) {
    Preferences::setText(fullKey(key, name), value);
    Preferences::save();
    DorvoDebug::Log("sharedobject save", fullKey(key, name), secrets::lengthOf(value));
}

void SharedObject::setPrivateValue(const std::string& key, const std::string& name, const std::string& value) {
    Preferences::setText(fullKey(key, name), value);
    Preferences::save();
    DorvoDebug::Log("sharedobject save", fullKey(key, name));
}

std::string SharedObject::getValue(const std::string& name) { return Preferences::getText(fullKey("", name)); }

std::string SharedObject::getValue(const std::string& key, const std::string& name) {
    DorvoDebug::Log("sharedobject get", fullKey(key, name));
    return Preferences::getText(fullKey(key, name));
}

double SharedObject::getValueReInt(const std::string& name) { return text::to<double>(getValue(name)).value_or(0); }

void SharedObject::remove(const std::string& key, const std::string& name) { Preferences::remove(key + "_" + name); }
void SharedObject::clear() { Preferences::removeAll(); }

std::string SharedObject::getGameInfo() {
    if (!ToolUtils::isPhone()) return gameInfo_c;
    Ref<SDK> sdk = SDK::instance;
    gameInfo_c = !sdk ? "" : text::trim(ToolUtils::isIphone() ? sdk->GetValueByKeyChain(ios_key) : sdk->getGameInfo());
    return gameInfo_c;
}

void SharedObject::setGameInfo(const std::string& info) {
    if (!SDK::instance) return;
    if (ToolUtils::isIphone())
        SDK::instance->SaveValueByKeyChain(ios_key, info);
    else if (ToolUtils::isAndroid())
        SDK::instance->saveGameInfo(info);
}

}  // namespace dorvo
