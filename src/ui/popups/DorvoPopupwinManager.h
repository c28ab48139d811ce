#pragma once
#include <map>

#include "core/DorvoManaBase.h"
#include "ui/popups/DorvoPopupwinCache.h"
#include "ui/popups/DorvoPopupwinData.h"
#include "ui/popups/PopupLayers.h"

namespace dorvo {

class DorvoAssetLoader;
class DorvoBehaviour;
class PopupLoader;

/// Opens, stacks and closes the game's pop-up windows.
///
/// A request is pending while it loads, and then its window is open under the request's key until it is closed. One
/// that fails leaves nothing behind but an error in the log. Each window that opens and closes is announced by the app
/// events "popupwinShowEvent" and "popupwinHideEvent". The queries stand in `DorvoPopupwinManagerQueries.cpp`.
class DorvoPopupwinManager : public DorvoManaBase {
public:
    static void describe(ClassOf<DorvoPopupwinManager>& it);
    static const Ref<DorvoPopupwinManager>& Instance();
    void onUpdate() override;

    // The containers.
    /// Builds them, once there is a UI root.
    void initCont();
    const PopupLayers& layers() const { return layers_; }
    const Ref<DorvoPanel>& getTopContainerComp() const { return layers_.tools.container; }
    /// Above the windows and below the dialogs.
    void addToToolContainer(const Ref<SceneObject>& object);
    /// Puts the UI's layers back in their order.
    void movePopwinFront() { layers_.restoreOrder(); }

    // Opening.
    /// The opener learns of the window through the request's callback or the event. Nothing for a key that is open or
    /// pending; dialogs get a key of their own each.
    void openPopupwin(const Ref<DorvoPopupwinData>& request);
    /// Makes a window ahead, for the next opening of its template, and tells the scripts when it is ready.
    void cachePopwin(const Ref<DorvoPopupwinData>& request);
    /// None when there is none, or not yet.
    Ref<SceneObject> takePreloaded(const std::string& popSign);
    /// Adds a component by name; none when that is no behaviour.
    static Ref<DorvoBehaviour> registerBehaviour(const Ref<SceneObject>& object, const std::string& className);

    // Closing. The last window of a class takes the class's resources with it.
    /// Nothing for an empty key and for a window that isn't open.
    void closePopupwin(const std::string& sign, bool announce) { _closePopupwin(getPopupwin(sign), announce); }
    void _closePopupwin(const Ref<DorvoPopupwin>& window, bool announce);
    void closePopwinByPopId(std::int32_t id) { _closePopupwin(getPopwinByPopId(id), true); }
    /// All but the dialogs and the templates that are named, with one event for all.
    void closeAllPopWins(const std::vector<std::string>& except = {});
    /// A cell that goes some time after the windows of its class.
    void addPopCache(const std::string& popCls, const Ref<DorvoComponent>& cell) { cells_.add(popCls, cell); }

    // What shows.
    /// Each mask lies directly below the last opened of the modal windows in view that use it, or is hidden.
    void settleMasks();
    /// Deactivates the full-screen windows below one, or all of them for none.
    void hideAllFullscreenPop(const Ref<DorvoPopupwin>& above);
    void removeWaitingOpenPopwin(const Ref<DorvoPopupwin>& window);
    void swapConfirmToTop();

    // Finding a window; none when there is none.
    Ref<DorvoPopupwin> getPopupwin(const std::string& sign) const;
    Ref<DorvoPopupwin> getPopwinByPopId(std::int32_t id) const;
    Ref<DorvoPopupwin> getPopwinByPopCls(const std::string& popCls) const;
    // Of those that opened in one frame, the first counts as the newest.
    Ref<DorvoPopupwin> getNewestOpenPopwin() const;
    Ref<DorvoPopupwin> getNewestOpenModelPopwin() const;
    Ref<DorvoPopupwin> getNewestOpenHave3DPopwin() const;
    Ref<DorvoPopupwin> getNewestOpenFullscrrenPopwin() const;
    Ref<DorvoPopupwin> getNewestOpenHideScenePopwin() const;
    /// The dialog that was asked for last.
    Ref<DorvoPopupwin> getMaxConfirmPopId() const;
    /// A modal one that is active.
    Ref<DorvoPopupwin> getModelPopWin() const;
    /// The one with the greatest order.
    Ref<DorvoPopupwin> getMaxSortPopwins() const;

    // Questions.
    bool isOpen(const DorvoPopupwin& window) const;
    bool isPending(const std::string& sign) const;
    bool isPendingById(std::int32_t id) const;
    /// Open and active.
    bool checkOpenPopwin(const std::string& sign) const;
    bool getMaxSortPopIsFullscreen() const;
    bool have3DScenePop() const;
    bool isDialogInView() const;
    /// The key of the window that owns the 3D scene, or empty.
    static inline std::string have3DScenePopSign;
    // Dialogs don't count in these.
    std::int32_t getMaxOrderOpenPopwin() const;
    std::int32_t getNoConfirmPopTotal() const;
    std::int32_t getPopTotal2() const { return getNoConfirmPopTotal(); }
    std::int32_t getPendingTotal() const;
    std::int32_t getPopTotal() const { return std::max(getPopTotal2(), getPendingTotal()); }
    std::int32_t getFullscreenPopTotal() const;
    /// Open or pending, dialogs included.
    std::int32_t getShowPopupTotal() const { return static_cast<std::int32_t>(open_.size() + pending_.size()); }
    // The masks.
    const Ref<DorvoPanel>& getModelTexture() const { return layers_.windows.mask; }
    const Ref<DorvoPanel>& getTopModelTexture() const { return layers_.tools.mask; }
    const Ref<DorvoPanel>& getConfModelTexture() const { return layers_.dialogs.mask; }
    /// Any of them shows.
    bool getTextureVisbile() const;
    /// That of the windows does.
    bool checkModelShow() const;

private:
    /// As it was when the window opened: a request may be filled anew and used again.
    struct Names {
        std::string key, popSign, popCls;
        std::int32_t id = 0;
    };
    struct Open : Names {
        Ref<DorvoPopupwin> window;
        bool wasInView = true;  // in the last frame
    };
    struct Pending : Names {
        bool isConfirm;
        Ref<PopupLoader> loader;
    };
    struct Preload {
        Ref<DorvoAssetLoader> loader;
        Ref<SceneObject> object;
    };

    void createResEnd(PopupLoader& loader, const Ref<SceneObject>& object, const Ref<ResTempData>& loaded);
    void giveUp(const Names& names, const Ref<SceneObject>& object, const std::string& why);
    void prepare(DorvoPopupwin& window, const Ref<DorvoPopupwinData>& request, const std::string& key);
    void stack(DorvoPopupwin& window);
    void announceOpening(const Ref<DorvoPopupwin>& window, ResTempData& loaded);
    void onPreloaded(const Ref<Object>& object, ResTempData& loaded);
    void releasePreload(const std::string& popSign);
    void uncoverNewest();
    void watchDisabledWindows();
    bool isClassInUse(const std::string& popCls) const;
    void releaseClass(const std::string& popCls);
    template <class Rank>
    Ref<DorvoPopupwin> greatest(Rank rank) const;
    template <class Test>
    Ref<DorvoPopupwin> newest(Test test) const;

    static Ref<DorvoPopupwinManager> sinstance;
    static inline std::int32_t popId = 0;  // the last one given out

    PopupLayers layers_;
    std::vector<Open> open_;  // in the order in which they opened
    std::vector<Pending> pending_;
    std::map<std::string, Preload> preloads_;  // by template
    DorvoPopupwinCache cells_;
};

}  // namespace dorvo
