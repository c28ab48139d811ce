/*
 * Draws one tab as selected, enabled or gray, and remembers what it needs to undo each look.
 * myAwake takes the label's colour and the image's material as the normal look; setSelected and
 * toGray change away from it and back. A tab may be copied while it is selected or gray, so
 * onCopied brings over the original's normal look, which can't be read from the copy itself.
 * normalColor sorts out which of the two colours a copied label is showing.
 */
#include "ui/widgets/lists/boxes/DorvoTabbarBtn.h"

#include "core/DorvoEventEnum.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Button.h"
#include "script/DorvoCallLuaTool.h"
#include "ui/UIMaterialManager.h"

namespace dorvo {

void DorvoTabbarBtn::myAwake() {
    LabelledItem::myAwake();
    if (labelText()) _normalColor = labelText()->color();
    setMultiLine(_multiLine);
    // A material that was saved is kept while the image has a changed one; otherwise a copy of a
    // gray tab would take the gray material for its normal one.
    if (image() && !(saveMaterial.object() && UIMaterialManager::isChanged(*this))) saveMaterial = image()->material();
    checkMaterialKeyword();
    addEventListener(DorvoEventEnum::onMouseDownEvent, {this, &DorvoTabbarBtn::onPress});
}

void DorvoTabbarBtn::onCopied(const Component& original) {
    LabelledItem::onCopied(original);
    const auto& from = static_cast<const DorvoTabbarBtn&>(original);
    if (UIMaterialManager::isChanged(*this)) saveMaterial = from.saveMaterial;
    unselected_ = {from.unselected_.own, from.unselected_.pressed, true};
    // A copy of a selected tab shows the select colour, so both colours are noted. If the original
    // is itself such a copy and not selected, its own note is handed on.
    copied_ = from.selected ? std::pair(from._selectColor, from._normalColor) : from.copied_;
}

/// A sound of its own is played as for every widget.
void DorvoTabbarBtn::onPress(DorvoEvent&) {
    if (bindSoundId().value_or("").empty()) DorvoCallLuaTool::callLua("DorvoLuaHooks.tabButtonClick");
}

void DorvoTabbarBtn::setSelected(bool isSelected) {
    if (hasEnded()) return;
    if (!button()) return LogError("a tab needs a button", sceneObject().path());
    if (button()->transition() == Selectable::Transition::none) return;
    // A selected tab is disabled so that it takes no further clicks, and enabled again when
    // another state is set.
    setEnabled(!isSelected);
    DorvoButton::showPressed(*button(), isSelected, unselected_);
    // normalColor() is worked out before setNormalColor clears copied_, which it depends on. This
    // puts the label back to normal in both cases, so the select colour has to be set after it.
    setNormalColor(normalColor());
    if (isSelected && labelText()) labelText()->setColor(_selectColor);
    LabelledItem::setSelected(isSelected);
}

void DorvoTabbarBtn::setEnabled(bool enabled) {
    if (button()) button()->setEnabled(enabled);
}

// A tab without a button counts as enabled.
bool DorvoTabbarBtn::isEnable() const { return !button() || button()->isEnabled(); }

void DorvoTabbarBtn::toGray(bool gray) {
    if (hasEnded() || !image()) return;
    // The gray material is chosen by whether the image has a separate alpha texture. On the way
    // back the keyword check runs again, as it does after the material is saved in myAwake.
    image()->setMaterial(gray ? grayMaterial(image()->alphaTexture() != nullptr) : saveMaterial);
    if (!gray) checkMaterialKeyword();
}

void DorvoTabbarBtn::checkMaterialKeyword() { _checkMaterialKeyword(image()); }

Ref<Image> DorvoTabbarBtn::targetImage() const { return button() ? button()->image() : nullptr; }
float DorvoTabbarBtn::buttonNormalAlpha() const { return targetImage() ? targetImage()->color().a : 1; }

void DorvoTabbarBtn::setButtonNormalAlpha(float alpha) {
    Ref<Image> target = targetImage();
    if (!target) return;
    Color color = target->color();
    // Only the alpha changes; the colour that the image has now is kept.
    target->setColor({color.r, color.g, color.b, alpha});
}

void DorvoTabbarBtn::setSelectColor(Color32 color) {
    _selectColor = color;
    if (selected && labelText()) labelText()->setColor(color);
}

Color32 DorvoTabbarBtn::normalColor() {
    if (!labelText() || !copied_) return _normalColor;
    const Color32 shown = labelText()->color();
    // If the original was selected with (165, 189, 203) over a normal black, a label that still
    // shows the first gives black. A label that has been given any other colour since then gives
    // that colour.
    return shown == copied_->first ? copied_->second : shown;
}

void DorvoTabbarBtn::setNormalColor(Color32 color) {
    if (labelText()) labelText()->setColor(color);
    _normalColor = color;
    // The label has a colour of its own from here on, so the note about the original no longer
    // applies.
    copied_.reset();
}

void DorvoTabbarBtn::setMultiLine(bool wraps) {
    _multiLine = wraps;
    if (labelText())
        labelText()->setHorizontalOverflow(wraps ? HorizontalOverflow::wrap : HorizontalOverflow::overflow);
}

void DorvoTabbarBtn::describe(ClassOf<DorvoTabbarBtn>& it) {
    using Self = DorvoTabbarBtn;
    it.extends<LabelledItem>();
    it.operation("toGray", &Self::toGray);
    it.operation("checkMaterialKeyword", &Self::checkMaterialKeyword);
    it.operation(
        "onDestroyed", +[](Self& self) {
            // When scripts call this, the image loses its sprite before onDestroyed runs.
            if (self.image()) self.image()->setSprite(nullptr);
            self.onDestroyed();
        });
    it.property("buttonNormalAlpha", &Self::buttonNormalAlpha, &Self::setButtonNormalAlpha);
    it.property("selectColor", &Self::selectColor, &Self::setSelectColor);
    it.property("normalColor", &Self::normalColor, &Self::setNormalColor);
    it.property("multiLine", &Self::multiLine, &Self::setMultiLine);
    it.field("_multiLine", &Self::_multiLine);
    it.holds(&Self::saveMaterial, &Self::unselected_);
}
DORVO_CLASS(DorvoTabbarBtn);

}  // namespace dorvo
