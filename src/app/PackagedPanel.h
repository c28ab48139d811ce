#pragma once
#include <string>

#include "engine/scene/SceneObject.h"

namespace dorvo {

class AssetPackage;

/// A template that ships inside the app and is needed before the loaders run, or without them. Release builds read it
/// from its package, all others from the built-in resources. What the app lacks, such as a region's own, may have come
/// with an expansion or a patch.
class PackagedPanel {
public:
    /// `path` is that of the resource, and of the package that holds the template under the path's last part. The log
    /// calls it `label`, followed by the route that it took: 1 on a desktop, 2 from its package, 3 built in.
    PackagedPanel(const char* path, const char* label, int routeDigits = 1);
    ~PackagedPanel();

    /// A copy that stands by itself. None, and an error in the log, when there is no such template.
    Ref<SceneObject> make() { return copyBelow(nullptr); }
    /// A copy below the UI root, with a sorting order of its own.
    Ref<SceneObject> makeInUI(int sortingOrder);
    /// Closes its package, which otherwise stays open for the next copy.
    void close(bool assetsToo);

    /// Desktop builds read everything from the built-in resources, unless they play a phone.
    static bool comesFromPackage();
    /// A package below the app's folder of UI packages; none when it isn't there: an app may do without most of them.
    static Ref<AssetPackage> openPackage(const std::string& path);
    /// Lets an object's canvas sort by itself.
    static void setSortingOrder(const SceneObject& object, int order);

private:
    Ref<SceneObject> copyBelow(const Ref<Transform>& parent);
    Ref<SceneObject> findTemplate(const std::string& path);

    const char* path_;
    const char* label_;
    int routeDigits_;
    Ref<AssetPackage> package_;
};

}  // namespace dorvo
