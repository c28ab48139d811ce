#pragma once
#include "engine/object/Callback.h"

namespace dorvo {

class DorvoEvent;
class DorvoPopupwinData;
class ResLoader;
class ResTempData;
class SceneObject;

/// Brings what one pop-up needs: its atlases, one after the other, and then a copy of its template. An atlas that fails
/// is left out. It answers exactly once, perhaps before `start` returns.
class PopupLoader : public Object {
public:
    static void describe(ClassOf<PopupLoader>& it);
    /// With the object, none when that couldn't be had, and the request for the template.
    using Answer = Callback<void(PopupLoader&, const Ref<SceneObject>&, const Ref<ResTempData>&)>;
    PopupLoader(const Ref<DorvoPopupwinData>& request, const Answer& answer);

    void start();
    /// In every frame. A loader that gives up, or whose resources are taken away, says nothing: this notices it.
    void watch();
    const Ref<DorvoPopupwinData>& request() const { return request_; }

private:
    Ref<ResTempData> newLoad() const;
    void load(const Ref<ResLoader>& loader, const Ref<ResTempData>& wanted);
    void loadNext();
    void loadPopwinAtlas(const std::string& path);
    void loadPopwinAB();
    void bindToClass(const SceneObject& preloaded) const;
    void onLoaderEnd(DorvoEvent&) { goOn(); }
    void goOn();
    void onTemplate(const Ref<Object>& object, ResTempData& loaded);
    void finish(const Ref<SceneObject>& object);

    Ref<DorvoPopupwinData> request_;
    Answer answer_;
    Ref<ResLoader> loader_;
    Ref<ResTempData> template_;  // none while the atlases load
};

}  // namespace dorvo
