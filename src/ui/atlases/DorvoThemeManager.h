#pragma once
#include "engine/object/FirstUse.h"
#include "ui/atlases/UIAtlas.h"

namespace dorvo {

class ResTempData;

/// Finds the loaded atlases by name. `GuiStatistics` knows who uses them.
class DorvoThemeManager : public Object {
public:
    static void describe(ClassOf<DorvoThemeManager>& it);

    static void init();
    static void initSharedAtlas();

    /// Takes the atlas on a scene object that was loaded for a request.
    static void putAtlas(const Ref<ResTempData>& request, const Ref<Object>& object);
    /// Takes it under a key as that is written, and counts no use. A key that is taken is an error.
    static void putAtlas2(const std::string& key, const Ref<Object>& object);
    static bool containerAtlas(const std::string& key);
    /// Lets the request's scene hold an atlas, whoever has loaded it, and by whatever path. False when it is gone or
    /// about to go: it has to be loaded anew.
    static bool hold(const Ref<UIAtlas>& atlas, const Ref<ResTempData>& request);
    /// Forgets it, and gives its memory back unless something keeps it.
    static void removeAtlas(const std::string& key);
    /// Removes those whose key lacks any of the fragments in `keepCacheAtlas_a`.
    static void disposeAllAtlas();

    /// By its name or a path that ends with it, in any case, with or without "atlas" at its end and the region in
    /// front. None when it isn't loaded.
    static Ref<UIAtlas> getAtlas(const std::string& key);
    static std::vector<std::string> logs();
    /// Tells the log and the scripts that a panel's atlas is wrong.
    static void openErrorConfirmWin(const Ref<Object>& panel);

    static FirstUse<Dictionary> dict;             // the atlases by key
    static std::vector<std::string> sharedAtlas;  // paths, for the scripts
    /// The names of those that are never released.
    static std::vector<std::string>& commonAtlas_a();
    static std::vector<std::string> keepCacheAtlas_a;

private:
    static Ref<UIAtlas> _getAtlas(const std::string& key);
    static void putAgain(ResTempData& request, const Ref<UIAtlas>& first, const Ref<Object>& object);
    static void take(UIAtlas& atlas, ResTempData& request);

    static inline bool inited_ = false;
};

}  // namespace dorvo
