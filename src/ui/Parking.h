#pragma once
#include <optional>

#include "engine/object/Math.h"

namespace dorvo {

class DorvoComponent;

/// Hides a widget by moving it to where no camera sees and no finger hits it. It stays active, so that showing it again
/// wakes nothing and lays nothing out.
class Parking {
public:
    static constexpr float far = 1002;

    explicit Parking(bool shown) : shown_(shown) {}

    bool isShown(const DorvoComponent& widget) const;
    void show(DorvoComponent& widget);
    void hide(DorvoComponent& widget);
    /// Also one that was never shown.
    void forceHide(DorvoComponent& widget);

    /// A copy is as new. Only while it still lies where its original is parked it is away too, and returns to where
    /// that would, or to where it has been moved meanwhile.
    void follow(const Parking& original, DorvoComponent& copy);

    /// Where it is, or where it will be when it shows again.
    Vector3 place(const DorvoComponent& widget) const;
    void setReturnPlace(Vector3 place) { _cachePos = place, copiedAt_.reset(); }

private:
    bool isAwayAsCopied(const DorvoComponent& widget) const;
    bool isLeftAsCopied(const DorvoComponent& widget) const;

    bool shown_;
    Vector3 _cachePos{far};
    std::optional<Vector2> copiedAt_;  // where a copy was parked with its original
    Vector3 leftAt_{0};                // the same place in the world
};

}  // namespace dorvo
