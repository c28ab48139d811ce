#pragma once
#include <string>

#include "engine/object/Callback.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

class DorvoAssetLoader;
class DorvoEvent;

/// The object of which a list's or a chat's items are copies. It is loaded once, and shared with the others in the same
/// window that name the same path. Its widget `holds` it, and calls `release` at its end.
class ItemTemplate : public Object {
public:
    static void describe(ClassOf<ItemTemplate>& it);

    /// Inactive; none until it has come.
    const Ref<SceneObject>& object() const { return object_; }
    /// Calls `onReady` when it is there, perhaps at once. While it is on its way a second call only replaces `onReady`.
    /// A failure is logged, and the next call tries again.
    void fetch(const std::string& path, const std::string& window, bool async, const Callback<void()>& onReady);
    void release();

    static inline bool pooling = true;  // what is loaded is shared; "flag124" of the chat areas to scripts

private:
    void load(bool async);
    void onLoaded(DorvoEvent& event);
    void onFailed(DorvoEvent&);
    bool takeShared();
    void ready();
    void dropLoader();

    std::string path_, window_;
    Ref<SceneObject> object_;
    Ref<DorvoAssetLoader> loader_;
    Callback<void()> onReady_;
    bool isShared_ = false;
};

}  // namespace dorvo
