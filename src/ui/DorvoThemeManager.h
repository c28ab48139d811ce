/*
 * Leaves an entry in the log at each call. The lookup answers with an empty reference, so callers
 * have to cope without an atlas.
 */
#pragma once
#include "engine/log/Log.h"
#include "ui/UIAtlas.h"

namespace dorvo {

/// Finds atlases by name.
class DorvoThemeManager {
public:
    static void init() { log::notBuiltYet("DorvoThemeManager::init"); }
    static void putAtlas2(const std::string& key, const Ref<Object>& atlas) {
        log::notBuiltYet("DorvoThemeManager::putAtlas2");
    }
    static Ref<UIAtlas> getAtlas(const std::string& key) {
        log::notBuiltYet("DorvoThemeManager::getAtlas");
        return nullptr;
    }
};

}  // namespace dorvo
