#pragma once
#include "ui/Parking.h"
#include "ui/widgets/lists/DorvoDragComponent.h"

namespace dorvo {

class TweenAlpha;
class TweenPosition;

/// One slot of a list, grid or chat. It holds no data, only the index of an entry, and its script object fills it. As
/// the list scrolls it shows other entries, so whatever belongs to an entry is kept by the scripts.
class DorvoItemRender : public DorvoDragComponent {
public:
    static void describe(ClassOf<DorvoItemRender>& it);

    // Its entry.
    virtual void setValue(const Value& value) { data = value; }
    virtual std::string getName() { return ""; }
    // They have its script object fill it. `dataPid` is the proxy id of the whole list.
    void setValueByIndex(std::int32_t entry, std::int32_t dataPid);
    void setChatValueByIndex(std::int32_t entry, std::int32_t dataPid);
    /// Tells its script object when the scripts have made it; else it sends "selectedEvent".
    void setSelected(bool isSelected) override;

    // Whether it shows. It is parked, not deactivated.
    void show(bool isFirst = false) override;
    void hide() override;
    bool isShow() const override;
    void onCopied(const Component& original) override {
        parking_.follow(static_cast<const DorvoItemRender&>(original).parking_, *this);
    }
    void _forceHide() { parking_.forceHide(*this); }

    // Its place in its parent.
    /// Where it is, or where it will show.
    Vector3 place() const { return parking_.place(*this); }
    /// Goes there now, or when it shows next.
    void moveTo(Vector2 place);
    void setCachePos(float x, float y, float z) { parking_.setReturnPlace({x, y, z}); }
    /// Back to its cell, after a drag.
    void resetPos();
    /// Takes `infoContent` below itself, which then shows if `isSelect`.
    void showInfoConten();

    // Ways to come in.
    /// From the left, once in its life.
    void playTweenAnim1(std::int32_t distance);
    /// Hides it until `playTweenAnim2` lets it rise and fade in.
    void readyPlayTweenAnim2();
    void playTweenAnim2();
    void stopTweenAnim();

    std::int32_t activeID = -1;        // the number that its owner gave it; -1 while it is free
    std::int32_t dataID = -1;          // the entry that it shows
    std::int32_t row = -1, col = -1;   // its cell in a scrolling container
    std::string itemRendererClassLua;  // the script class that has taken it over; empty until one has
    bool selected = false;
    std::int32_t itemType = 1;          // for the scripts
    bool alreadyRefreshHeight = false;  // a chat has measured it for its entry
    // In a table.
    Ref<Transform> infoContent;
    std::int32_t cellHeight = 0;  // how far below it the panel hangs
    bool isSelect = false;        // its panel is open

protected:
    /// False for a class that is shown and hidden like any widget.
    virtual bool show_opt() const { return true; }
    void onEnd() override;
    void onBeginDragImpl() override;
    void onEndDragImpl() override;

private:
    Ref<TweenPosition> comeFrom(Vector3 offset, float seconds);

    Parking parking_{false};
    Ref<TweenPosition> slideIn_, rise_;
    Ref<TweenAlpha> fadeIn_;
};

}  // namespace dorvo
