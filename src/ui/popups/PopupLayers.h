#pragma once
#include "engine/object/Object.h"

namespace dorvo {

class DorvoPanel;
class DorvoPopupwin;
class DorvoPopupwinData;
class Transform;

/// The three containers below the UI root, each with its mask. All are none before `build`.
///
/// Masks show and hide at once, past the render queue: no touch may slip through in between.
class PopupLayers {
public:
    struct Layer {
        Ref<DorvoPanel> container, mask;
    };

    /// Once.
    void build(const Ref<Transform>& root);
    /// From the back: the scene, the windows, the tools, the loading screen, the dialogs.
    void restoreOrder() const;

    // The request chooses the container, the window's own settings the mask.
    Ref<Transform> containerOf(const DorvoPopupwinData& request) const;
    const Ref<DorvoPanel>& maskOf(const DorvoPopupwin& window) const;
    /// Shows a window's mask directly below it; from another container, above all that is in its own.
    void putMaskBelow(DorvoPopupwin& window) const;

    Layer windows, tools, dialogs;
};

}  // namespace dorvo
