#pragma once
#include "core/DorvoDyBehaviour.h"

namespace dorvo {

class DorvoComponent;
class DorvoPanel;

/// Base of what serves the UI without living on a scene object: loaders and downloaders. One that serves a widget
/// hands its listeners on to it.
class DorvoDyComponent : public DorvoDyBehaviour {
public:
    static void describe(ClassOf<DorvoDyComponent>& it);

    /// The widget that it serves.
    virtual Ref<DorvoComponent> comp() const { return nullptr; }
    /// Finds the panel on its scene object, unless it has one.
    void getSceneObjectInfo();

    void addEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                          const std::string& sign = {}) override;
    void addEventListener(const std::string& name, std::int32_t proxyId, const std::string& sign = {}) override;
    void removeEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                             const std::string& sign = {}) override;
    void removeEventListener(const std::string& name, std::int32_t proxyId, const std::string& sign = {}) override;

    std::int32_t width = 0, height = 0;  // for owners and scripts
    Ref<DorvoPanel> panel;
};

}  // namespace dorvo
