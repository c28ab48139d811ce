#pragma once
#include "engine/object/FirstUse.h"
#include "ui/atlases/GuiStatisticsItem2.h"

namespace dorvo {

class Dictionary;
class Image;

/// Keeps count of who uses which atlas. Records are kept under names in lower case; operations that say "as written"
/// don't lower the name that they are given.
class GuiStatistics : public Object {
public:
    static void describe(ClassOf<GuiStatistics>& it);

    // Uses. Those of common atlases aren't counted.
    /// An atlas was loaded for a request.
    static void addAtlas(const Ref<UIAtlas>& atlas, const Ref<ResTempData>& request);
    /// A request asks for one that is loaded.
    static void addAtlasTotal(const Ref<ResTempData>& request);
    /// A scene uses a texture as an atlas.
    static void addAtlasTotal(const Ref<Texture>& texture, const std::string& scene);
    /// A scene uses one that has a record, by its name as written.
    static void addAtlasByScene(const std::string& name, const std::string& scene);
    /// Takes one of its extra holds away.
    static void removeAtlasTotal(const std::string& name);

    // Records.
    static Ref<GuiStatisticsItem2> getAtlas(const std::string& name);
    static bool checkatlasCache(const std::string& name) { return getAtlas(name) != nullptr; }
    /// By its name as written.
    static void removeAtlas(const std::string& name);
    static std::vector<std::string> logs();

    // Common atlases stay for the whole run. Their names count as written.
    static void addCommonAtlas(const std::string& name);
    /// Also registers the atlas itself. The path says nothing.
    static void addCommonAtlas(const Ref<UIAtlas>& atlas, const std::string& path);
    static bool isCommonAtlas(const std::string& name);
    /// One that no end of a scene releases: a common one, one of the framework's own, or one with extra holds.
    static bool isKept(const std::string& name);

    // Atlases that came out of a downloaded package.
    static void addCacheAtlas(const std::string& name);
    static void removeCacheAtlas(const std::string& name);
    static bool inCacheAtlas(const std::string& name);
    /// Where an image's sprite belongs to such an atlas, it gets the sprite of that name from the loaded one.
    static void setImageSprite(const Ref<Image>& image);
    static inline bool toggle_1 = false;  // whether `setImageSprite` acts

    // An atlas goes with the resource that brought it, so neither a frame nor the end of a scene has anything to do.
    static void Update() {}
    static void disposeAtlasByScene(const std::string& scene) {}

private:
    /// That of a name in lower case, made if there is none.
    static Ref<GuiStatisticsItem2> recordOf(const std::string& name);

    static FirstUse<Dictionary> atlasCache;
    static std::vector<std::string> commonAtlas, haveCacheAtlass;
};

}  // namespace dorvo
