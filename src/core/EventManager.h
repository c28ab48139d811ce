#pragma once
#include <map>
#include <string>
#include <vector>

namespace dorvo {

/// App-wide event names by scene, so that the listeners of a scene can be removed together.
class EventManager {
public:
    static void addSceneEvent(const std::string& scene, const std::string& name);
    /// Removes every listener of the scene's names, whoever placed it.
    static void removeAllEvent(const std::string& scene);

private:
    static std::map<std::string, std::vector<std::string>> dict;
};

}  // namespace dorvo
