/*
 * Lets one slot of a list show changing entries: calls that fill it go on to its script object,
 * while showing and hiding normally go through parking_, which also keeps the place to return to.
 * Three tweens bring it in, made at first use and kept: a slide, and a rise with a fade that
 * readyPlayTweenAnim2 prepares and playTweenAnim2 starts. When the item itself is dragged, its
 * owner is told of the lift and the drop and is then asked to put it back.
 */
#include "ui/widgets/lists/DorvoItemRender.h"

#include "effects/tweeners/TweenAlpha.h"
#include "effects/tweeners/TweenPosition.h"
#include "engine/scene/GetOrAdd.h"
#include "ui/DorvoPanel.h"
#include "ui/widgets/lists/IItemOwner.h"

namespace dorvo {
namespace {

// Rise and fade start together, so an item stands in its place for the last 0.1 s of its fade.
constexpr float slideSeconds = 0.3f, riseSeconds = 0.2f, fadeSeconds = 0.3f;
constexpr float riseDistance = 50;

}  // namespace

void DorvoItemRender::onEnd() {
    stopTweenAnim();
    // Disposed of in mid-drag, it gets no onEndDragImpl, so the owner would never hear that the
    // lift is over.
    if (isLifted() && itemOwner()) itemOwner()->onItemDropped();
    DorvoDragComponent::onEnd();
}

// Its entry -----------------------------------------------------------------------------------------------------------

void DorvoItemRender::setValueByIndex(std::int32_t entry, std::int32_t dataPid) {
    callBindLuaFun("setValueByIndex", entry, dataPid);
}

void DorvoItemRender::setChatValueByIndex(std::int32_t entry, std::int32_t dataPid) {
    callBindLuaFun("setChatValueByIndex", entry, dataPid);
}

void DorvoItemRender::setSelected(bool isSelected) {
    // Stored before the call, so a script that reads `selected` in its handler finds the new
    // state.
    selected = isSelected;
    if (isFromLua())
        callBindLuaFun("setSelected", isSelected, Value());
    else
        DorvoDragComponent::setSelected(isSelected);
}

// Whether it shows, and where -----------------------------------------------------------------------------------------

void DorvoItemRender::show(bool isFirst) { show_opt() ? parking_.show(*this) : DorvoDragComponent::show(isFirst); }
// show, hide and isShow must take the same branch, so an override of show_opt has to give a
// constant answer.
void DorvoItemRender::hide() { show_opt() ? parking_.hide(*this) : DorvoDragComponent::hide(); }
bool DorvoItemRender::isShow() const { return show_opt() ? parking_.isShown(*this) : DorvoDragComponent::isShow(); }

void DorvoItemRender::moveTo(Vector2 place) {
    Vector3 position(place, 0);
    parking_.setReturnPlace(position);
    // Its way in moves along, or that would end in the cell of an earlier entry.
    Vector3 stillToGo(0);
    // Both ends of a tween shift by the same amount, even when it is disabled, since a prepared
    // rise starts later. The way left is measured before `to` changes. Say an item slides from x
    // -640 to 0, is at -160, and is sent from y -100 to -200: it has 160 to go, so it is set to
    // (-160, -200) and still ends at (0, -200).
    for (TweenPosition* tween : {slideIn_.get(), rise_.get()}) {
        if (!tween) continue;
        if (tween->isEnabled()) stillToGo = tween->to - transform().localPosition();
        tween->from += position - std::exchange(tween->to, position);
    }
    if (isShow()) transform().setLocalPosition(position - stillToGo);
}

void DorvoItemRender::onBeginDragImpl() {
    if (itemOwner()) itemOwner()->onItemLifted();
}

void DorvoItemRender::onEndDragImpl() {
    // The owner hears of the drop before resetPos asks it for the place.
    if (itemOwner()) itemOwner()->onItemDropped();
    resetPos();
}

void DorvoItemRender::resetPos() {
    if (itemOwner()) itemOwner()->putBack(*this);
}

void DorvoItemRender::showInfoConten() {
    Ref<Transform> info = infoContent;
    if (!info) return;
    info->setParent(getTransform());
    Vector3 position = info->localPosition();
    // Local y grows upwards, so with a cellHeight of 80 the panel hangs at -80.
    info->setLocalPosition({position.x, -cellHeight, position.z});
    info->sceneObject().setActive(false);
    if (isSelect) info->sceneObject().setActive(true);
}

// Ways to come in -----------------------------------------------------------------------------------------------------

Ref<TweenPosition> DorvoItemRender::comeFrom(Vector3 offset, float seconds) {
    Ref<TweenPosition> tween = TweenPosition::Begin(owner(), seconds, place());
    // Counted from place() and not from the transform, as a parked item is elsewhere. With its
    // place at x 100, a slide over 640 starts at -540.
    tween->from = tween->to + offset;
    return tween;
}

void DorvoItemRender::playTweenAnim1(std::int32_t distance) {
    if (slideIn_ || hasEnded()) return;
    slideIn_ = comeFrom({-static_cast<float>(distance), 0, 0}, slideSeconds);
    slideIn_->PlayForward();
}

void DorvoItemRender::readyPlayTweenAnim2() {
    if (hasEnded()) return;
    setPanel(getOrAdd<DorvoPanel>(sceneObject()));
    if (!rise_) {
        rise_ = comeFrom({0, -riseDistance, 0}, riseSeconds);
        rise_->setEnabled(false);
    }
    if (!fadeIn_) {
        fadeIn_ = TweenAlpha::Begin(owner(), fadeSeconds, 1);
        fadeIn_->from = 0;
        fadeIn_->setEnabled(false);
    }
    _forceHide();
}

void DorvoItemRender::playTweenAnim2() {
    show();
    if (rise_) rise_->PlayForward();
    if (fadeIn_) fadeIn_->PlayForward();
}

void DorvoItemRender::stopTweenAnim() {
    // The list needs its type spelled out, because the pointers are of two different tween
    // classes.
    for (UITweener* tween : std::initializer_list<UITweener*>{slideIn_.get(), rise_.get(), fadeIn_.get()})
        if (tween) tween->setEnabled(false);
    // A fade cut short would leave the item half transparent.
    if (fadeIn_ && !hasEnded() && panel()) panel()->setAlpha(1);
}

void DorvoItemRender::describe(ClassOf<DorvoItemRender>& it) {
    it.extends<DorvoDragComponent>();
    it.operation("setValue", &DorvoItemRender::setValue);
    it.operation("getName", &DorvoItemRender::getName);
    it.operation("setValueByIndex", &DorvoItemRender::setValueByIndex);
    it.operation("setChatValueByIndex", &DorvoItemRender::setChatValueByIndex);
    it.operation("setCachePos", &DorvoItemRender::setCachePos);
    it.operation("resetPos", &DorvoItemRender::resetPos);
    it.operation("showInfoConten", &DorvoItemRender::showInfoConten);
    it.operation("playTweenAnim1", &DorvoItemRender::playTweenAnim1);
    it.operation("readyPlayTweenAnim2", &DorvoItemRender::readyPlayTweenAnim2);
    it.operation("playTweenAnim2", &DorvoItemRender::playTweenAnim2);
    it.operation("stopTweenAnim", &DorvoItemRender::stopTweenAnim);

    it.property("activeID", &DorvoItemRender::activeID);
    it.property("dataID", &DorvoItemRender::dataID);
    it.property("row", &DorvoItemRender::row);
    it.property("col", &DorvoItemRender::col);
    it.property("itemRendererClassLua", &DorvoItemRender::itemRendererClassLua);
    it.property("selected", &DorvoItemRender::selected);
    it.property("alreadyRefreshHeight", &DorvoItemRender::alreadyRefreshHeight);
    it.field("itemType", &DorvoItemRender::itemType);
    it.field("infoContent", &DorvoItemRender::infoContent);
    it.field("cellHeight", &DorvoItemRender::cellHeight);
    it.field("isSelect", &DorvoItemRender::isSelect);
    it.holds(&DorvoItemRender::slideIn_, &DorvoItemRender::rise_, &DorvoItemRender::fadeIn_);
}
DORVO_CLASS(DorvoItemRender);

}  // namespace dorvo
