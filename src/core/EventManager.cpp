/*
 * Notes event names by scene, each name once, and has the game remove their listeners on request.
 * The names stay noted, so a later call covers them again; without a game nothing is removed.
 */
#include "core/EventManager.h"

#include <algorithm>

#include "app/DorvoGame.h"
#include "config/DorvoCore.h"

namespace dorvo {

std::map<std::string, std::vector<std::string>> EventManager::dict;

void EventManager::addSceneEvent(const std::string& scene, const std::string& name) {
    std::vector<std::string>& names = dict[scene];
    if (std::find(names.begin(), names.end(), name) == names.end()) names.push_back(name);
}

void EventManager::removeAllEvent(const std::string& scene) {
    auto found = dict.find(scene);
    if (found == dict.end() || !DorvoCore::game) return;
    for (const std::string& name : found->second) DorvoCore::game->removeAppEvent(name);
}

}  // namespace dorvo
