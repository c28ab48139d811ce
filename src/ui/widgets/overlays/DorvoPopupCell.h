#pragma once
#include "ui/DorvoComponent.h"
#include "ui/Parking.h"

namespace dorvo {

/// A piece of a window that is kept for its next use. It hides by moving far away, at once, and stays active: that
/// costs no new layout when it comes back.
class DorvoPopupCell : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoPopupCell>& it);

    bool isShow() const override;
    void show(bool isFirst = false) override;
    void hide() override;
    void onCopied(const Component& original) override {
        parking_.follow(static_cast<const DorvoPopupCell&>(original).parking_, *this);
    }

    bool visibleChangeNoMove = false;  // it shows and hides as every widget does

private:
    Parking parking_{true};
};

}  // namespace dorvo
