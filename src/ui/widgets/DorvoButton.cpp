/*
 * Keeps the look of one button and turns touches on it into shrinking and long-press events. A
 * source passes from `setSource` to `showSource`, or first through `loadAtlas`, whose loader
 * events lead back there; `source_` and `lacksAtlas_` together say how far it has come. Gray is a
 * change of material, and `firstMaterial_` is the way back from it. The selected look and the
 * tutorial each put the button's own values aside and return them later, so what was put aside
 * must not be overwritten by a second call.
 */
#include "ui/widgets/DorvoButton.h"

#include "config/DorvoCore.h"
#include "core/DorvoEventEnum.h"
#include "engine/object/ClassOf.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Button.h"
#include "resources/DorvoLoader.h"
#include "resources/ResTempData.h"
#include "ui/DorvoUITools.h"
#include "ui/UIMaterialManager.h"
#include "ui/atlases/DorvoThemeManager.h"
#include "ui/atlases/SpriteSource.h"
#include "ui/needsHits.h"

namespace dorvo {
namespace {

using Transition = Selectable::Transition;

constexpr std::int32_t framesOfLongPress = 10;

void setAlphaOf(const Ref<Image>& image, float alpha) {
    // A missing image is passed over, and an alpha that is already right doesn't set the color
    // again.
    if (!image || image->color().a == alpha) return;
    Color color = image->color();
    color.a = alpha;
    image->setColor(color);
}

// The state is a template argument because the lambdas become plain function pointers and so can't
// capture it.
template <DorvoButton::State state>
void describeState(ClassOf<DorvoButton>& it, const char* sprite, const char* source) {
    it.property(
        sprite, +[](DorvoButton& self) { return self.stateSprite(state); },
        +[](DorvoButton& self, Ref<Sprite> shown) { self.setStateSprite(state, shown); });
    it.operation(source, +[](DorvoButton& self, std::string text) { self.setStateSource(state, text); });
}

}  // namespace

void DorvoButton::myAwake() {
    DorvoComponent::myAwake();
    // A copy of a gray button has an image with the gray material. Taken as the first material,
    // that would leave it gray for good, so the one from `onCopied` stays.
    const bool wasGray = isGray_ && UIMaterialManager::isChanged(*this);  // a copy may be
    if (image() && !wasGray) firstMaterial_ = image()->material();
    checkMaterialKeyword();
    if (button()) setEnabled(button()->isInteractable());
    // `setEnabled` has just ended the gray of a button that is interactable. One that was made
    // gray by `toGray` alone gets it back here.
    if (wasGray) toGray(true);
    // A button that appears while the tutorial runs hides its presses from the start.
    if (DorvoCore::s_bFreshmanHelp) saveState();
}

void DorvoButton::onCopied(const Component& original) {
    const auto& from = static_cast<const DorvoButton&>(original);
    isGray_ = from.isGray_;
    firstMaterial_ = from.firstMaterial_;
    // The last value marks the put-aside sprite as copied, so that `showPressed` checks once
    // whether it still belongs to this image.
    unselected_ = {from.unselected_.own, from.unselected_.pressed, true};
    // While the original's state is saved, its engine button carries the changed pressed look, and
    // the copy has that too. It gets the saved values instead, and its own `isSaved_` stays false.
    if (Button* copied = from.isSaved_ ? sceneObject().get<Button>() : nullptr) {
        copied->setColors(from.savedColors_);  // as new: it saves its own
        copied->setSpriteState(from.savedSprites_);
    }
    if (from.isShrunk_) transform().setLocalScale(Vector3(1));  // no finger will ever leave it
}

void DorvoButton::onEnd() {
    stopFrame();
    DorvoComponent::onEnd();
}

std::string DorvoButton::label() const { return labelText() ? labelText()->text() : label_; }

void DorvoButton::setLabel(const std::string& label) {
    if (labelText())
        labelText()->setText(label);
    else
        label_ = label;
}

// Sprites -------------------------------------------------------------------------------------------------------------

Ref<Image> DorvoButton::targetImage() const { return button() ? button()->image() : nullptr; }
bool DorvoButton::swapsSprites() const { return button() && button()->transition() == Transition::spriteSwap; }

/// A loader that has turned a request down, dropped it or given up says nothing of that, and neither does an atlas that
/// goes with its scene.
bool DorvoButton::isCurrent(const std::optional<std::string>& source) const {
    // No source and an empty one are different here, though neither needs an atlas.
    if (source != source_) return false;
    // While the atlas is missing, the source is current only as long as its loader has a load
    // open. Otherwise setting the same source again starts a new load.
    if (lacksAtlas_) return atlasloader && atlasloader->openLoad() != 0;
    return source_.value_or("").empty() || DorvoThemeManager::hold(atlas_, newRequest());
}

/// For the scene that keeps what this widget shows.
Ref<ResTempData> DorvoButton::newRequest() const {
    Ref<ResTempData> request = DorvoUITools::createResData();
    bindScene(*request, loadBindScene);
    return request;
}

void DorvoButton::setSource(const std::optional<std::string>& source) {
    forceInit();
    if (hasEnded()) return;
    std::optional<std::string> wanted = source;
    // Brought into its final form before it is compared, since `source_` holds that form.
    if (wanted) wanted = SpriteSource::withRegion(*wanted);
    if (isCurrent(wanted)) return sendEvent(DorvoEventEnum::onCompleteEvent);
    // Set before anything is shown or loaded, as `showSource` and `loadAtlas` read it from the
    // member. An empty source asks for no atlas and leaves the sprite that shows.
    source_ = wanted;
    lacksAtlas_ = !source_.value_or("").empty();
    if (lacksAtlas_ && !showSource()) loadAtlas();
}

/// False while its atlas is missing.
bool DorvoButton::showSource() {
    SpriteSource source(source_.value_or(""));
    spriteName_ = source.spriteName.value_or(spriteName_);
    Ref<UIAtlas> atlas = DorvoThemeManager::getAtlas(source.atlasKey);
    if (!atlas) return false;
    DorvoThemeManager::hold(atlas_ = atlas, newRequest());
    lacksAtlas_ = false;
    const Ref<Sprite> sprite = atlas->getSpriteOrFirst(spriteName_);
    if (!sprite) {
        LogWarning("the atlas has no such sprite", *source_, sceneObject().name());
        // Forgotten, so that the same source can be set again. The result is still true: the atlas
        // is there, and loading it once more wouldn't bring the sprite.
        source_.reset();
        return true;
    }
    // The sprite goes to the image that the engine button targets, but material and alpha to the
    // image on this object. They needn't be the same.
    setNormalSprite(sprite);
    checkMaterialKeyword();
    setAlpha(1);
    show();
    sendEvent(DorvoEventEnum::onCompleteEvent);
    return true;
}

void DorvoButton::loadAtlas() {
    const Ref<ResTempData> request = newRequest();
    SpriteSource(*source_).askForAtlas(*request);
    // One loader serves all sources, and its listeners are added only when it is made, so that a
    // later request doesn't add them again. A disposed one is replaced.
    if (!atlasloader || atlasloader->isDispose) {
        atlasloader = create<DorvoLoader>();
        atlasloader->fromImage = true;
        atlasloader->addEventListener(DorvoEventEnum::onCompleteEvent, {this, &DorvoButton::onAtlasLoaded});
        atlasloader->addEventListener(DorvoEventEnum::onErrorEvent, {this, &DorvoButton::onAtlasError});
    }
    atlasloader->load(request);
}

void DorvoButton::onAtlasLoaded(DorvoEvent&) {
    // The source may have changed since the request. `showSource` goes by the present one, and if
    // that one's atlas is still missing it changes no sprite and sends nothing.
    if (targetImage() && !source_.value_or("").empty()) showSource();
}

void DorvoButton::onAtlasError(DorvoEvent&) {
    LogWarning("load atlas error", source_.value_or(""));
    if (std::exchange(lacksAtlas_, false)) source_.reset();  // one that was set since, and shows, stays
}

Ref<Sprite> DorvoButton::normalSprite() const {
    Ref<Image> target = targetImage();
    return target ? target->sprite() : nullptr;
}

void DorvoButton::setNormalSprite(const Ref<Sprite>& sprite) {
    if (Ref<Image> target = targetImage()) target->setSprite(sprite);
}

Ref<Sprite> DorvoButton::stateSprite(State state) const {
    return swapsSprites() ? button()->spriteState().*state : nullptr;
}

void DorvoButton::setStateSprite(State state, const Ref<Sprite>& sprite) {
    if (!swapsSprites()) return;
    // Changed in a copy and set as a whole, so the other states keep their sprites.
    SpriteState sprites = button()->spriteState();
    sprites.*state = sprite;
    button()->setSpriteState(sprites);
}

// Unlike `setSource`, this neither loads an atlas nor remembers the text. When the atlas isn't
// there, the caller has to set it again later.
void DorvoButton::setStateSource(State state, const std::string& text) {
    forceInit();
    SpriteSource source(text);
    Ref<UIAtlas> atlas = DorvoThemeManager::getAtlas(source.atlasKey);
    if (!atlas) return;
    DorvoThemeManager::hold(atlas, newRequest());
    setStateSprite(state, atlas->getSprite(source.spriteName.value_or("")));
}

void DorvoButton::setTransition(std::int32_t transition) {
    // Checked before the cast; a number outside 0 to 3 changes nothing.
    if (button() && transition >= 0 && transition <= 3) button()->setTransition(static_cast<Transition>(transition));
}

// Looks ---------------------------------------------------------------------------------------------------------------

void DorvoButton::setAlpha(float alpha) {
    setAlphaOf(image(), alpha);
    // Kept even without an image, so `alpha` returns what was set and not what shows.
    alpha_ = alpha;
}

float DorvoButton::buttonNormalAlpha() const {
    Ref<Image> target = targetImage();
    return target ? target->color().a : 1;
}

void DorvoButton::setButtonNormalAlpha(float alpha) { setAlphaOf(targetImage(), alpha); }

void DorvoButton::checkMaterialKeyword() {
    if (image()) _checkMaterialKeyword(image());
}

void DorvoButton::setSelected(bool selected) {
    // With no transition there is no pressed look, and the base class isn't told of the selection
    // either.
    if (hasEnded() || !button() || button()->transition() == Transition::none) return;
    showPressed(*button(), selected, unselected_);
    DorvoComponent::setSelected(selected);
}

void DorvoButton::showPressed(const Button& button, bool pressed, Unpressed& unpressed) {
    Ref<Image> target = button.image();
    if (!target) return;
    // Say the original put A aside and showed B. If the copy still shows B, A is kept and returns
    // when it is released. If the copy was given C, A is dropped: released, it keeps C, and
    // pressed, it puts C aside. The flag is cleared at the first look, so this is asked only once.
    if (std::exchange(unpressed.isCopied, false) && target->sprite() != unpressed.pressed) unpressed.own = nullptr;
    if (button.transition() == Transition::tint) {
        target->setColor(pressed ? button.colors().pressed : button.colors().normal);
    } else if (button.transition() == Transition::spriteSwap && pressed) {
        if (!unpressed.own) unpressed.own = target->sprite();  // pressed twice, it shows the pressed one
        target->setSprite(unpressed.pressed = button.spriteState().pressed);
    } else if (button.transition() == Transition::spriteSwap && unpressed.own) {
        // Emptied as it is put back, so that the next press puts aside whatever sprite shows then.
        target->setSprite(std::exchange(unpressed.own, nullptr));
    }
}

// Enabling also ends a gray that `toGray` had set by itself.
void DorvoButton::setEnabled(bool enabled) {
    if (hasEnded() || !button()) return;
    button()->setInteractable(enabled);
    if (image()) image()->setHitTarget(enabled);
    toGray(!enabled);
}

// Without an engine button it counts as enabled.
bool DorvoButton::isEnable() const { return !button() || button()->isInteractable(); }

void DorvoButton::toGray(bool gray) {
    if (hasEnded() || !image()) return;
    // Remembered for copies and for `restoreMaterials`, which can't tell it from the material.
    isGray_ = gray;
    // The gray material depends on whether the image has a separate alpha texture, so an image
    // that gains or loses one needs another call.
    image()->setMaterial(gray ? grayMaterial(image()->alphaTexture() != nullptr) : firstMaterial_);
    if (!gray) checkMaterialKeyword();
}

// The tutorial --------------------------------------------------------------------------------------------------------

void DorvoButton::saveState() {
    // The flag keeps a second call from saving the changed look over the real one. Without a
    // button it isn't set, so a later call can still save.
    if (!button() || std::exchange(isSaved_, true)) return;
    savedColors_ = button()->colors();
    savedSprites_ = button()->spriteState();
    if (button()->transition() == Transition::tint) {
        ColorBlock colors = savedColors_;
        // With the pressed color equal to the normal one, a press changes nothing that can be
        // seen. For swapped sprites the normal sprite serves as the pressed one in the same way.
        colors.pressed = colors.normal;
        button()->setColors(colors);
    } else if (swapsSprites()) {
        setStateSprite(&SpriteState::pressed, normalSprite());
        restoreMaterials();
    }
}

void DorvoButton::recoverState() {
    // Does nothing unless a state is saved. Colors or state sprites that were set since
    // `saveState` are replaced by the saved ones.
    if (!button() || !std::exchange(isSaved_, false)) return;
    if (button()->transition() == Transition::tint) {
        button()->setColors(savedColors_);
    } else if (swapsSprites()) {
        button()->setSpriteState(savedSprites_);
        restoreMaterials();
    }
}

void DorvoButton::restoreMaterials() {
    // First the plain material, then the gray if it is due. The other way round, a gray button
    // whose target is its own image would lose its gray.
    if (Ref<Image> target = targetImage()) target->setMaterial(firstMaterial_);
    toGray(isGray_);
}

// Presses -------------------------------------------------------------------------------------------------------------

void DorvoButton::_callMouseEvt(const std::string& name) {
    // `setEnabled` may have switched the hits off, or the template may never have had them; a
    // listener for such an event needs them on.
    if (image() && needsHits(name)) image()->setHitTarget(true);
    DorvoComponent::_callMouseEvt(name);
}

void DorvoButton::createClickEvent() {
    DorvoComponent::createClickEvent();
    hearPresses();
}

void DorvoButton::createMouseDownHandle() {
    DorvoComponent::createMouseDownHandle();
    hearPresses();
}

void DorvoButton::createMouseUpHandle() {
    DorvoComponent::createMouseUpHandle();
    hearPresses();
}

// Whichever kind of listener is asked for, the button needs all three events: down shrinks it, and
// up or exit ends that, as a finger may slide off before it is lifted.
void DorvoButton::hearPresses() {
    _addCallback(EventKind::down, {this, &DorvoButton::onPress});
    _addCallback(EventKind::up, {this, &DorvoButton::onRelease});
    _addCallback(EventKind::exit, {this, &DorvoButton::onLeave});
}

void DorvoButton::onPress(BaseEventData&) {
    if (hasEnded() || !isEnable()) return;
    if (continueMouseDownBool) {
        // `stopFrame` removes the listener but leaves the count, so each press has to start it
        // anew.
        heldFrames_ = 0;
        // A second press without a release between them keeps the listener it has; another one
        // would count each frame twice.
        if (holdListener_ == 0)
            holdListener_ = addFrameListener({this, &DorvoButton::onHeldFrame}, "DorvoButton/" + sceneObject().name());
    }
    // Only the shrinking is left out here. The long press has already begun and runs without it.
    if (!enbaleClickScale || DorvoCore::s_bFreshmanHelp) return;
    transform().setLocalScale({0.9f, 0.9f, 1});
    isShrunk_ = true;
}

/// One that was disabled under the finger doesn't stay small either.
void DorvoButton::onRelease(BaseEventData&) {
    // Before the check below, so that the frame listener goes even when the widget has ended.
    stopFrame();
    if (hasEnded()) return;
    // The exchange stands first, so the flag is cleared whatever the second condition says.
    if (std::exchange(isShrunk_, false) || (isEnable() && enbaleClickScale)) transform().setLocalScale(Vector3(1));
}

void DorvoButton::onHeldFrame(const Arguments&) {
    if (++heldFrames_ >= framesOfLongPress) sendEvent(DorvoEventEnum::continueMouseDownEvent);
}

void DorvoButton::stopFrame() {
    forceInit();
    // The id is set to 0, which means no listener, so a repeated call removes nothing.
    if (holdListener_ != 0) removeFrameListener(std::exchange(holdListener_, 0));
}

void DorvoButton::describe(ClassOf<DorvoButton>& it) {
    it.extends<DorvoComponent>();
    it.field("_button", &DorvoButton::button);
    it.field("_labelComp", &DorvoButton::labelText);
    it.field("_btnImg", &DorvoButton::image);
    it.field("_enbaleClickScale", &DorvoButton::enbaleClickScale);
    it.field("continueMouseDownBool", &DorvoButton::continueMouseDownBool);
    it.field("loadBindScene", &DorvoButton::loadBindScene);
    // The same field as `_enbaleClickScale` above: both names reach one value, and the one that is
    // read last counts.
    it.field("enbaleClickScale", &DorvoButton::enbaleClickScale);
    it.property("atlasloader", &DorvoButton::atlasloader);
    // A script may pass no text, which becomes an empty label.
    it.property(
        "label", &DorvoButton::label,
        +[](DorvoButton& self, std::optional<std::string> label) { self.setLabel(label.value_or("")); });
    it.property("source", &DorvoButton::source, &DorvoButton::setSource);
    it.property("alpha", &DorvoButton::alpha, &DorvoButton::setAlpha);
    it.property("buttonNormalAlpha", &DorvoButton::buttonNormalAlpha, &DorvoButton::setButtonNormalAlpha);
    it.property("normalSprite", &DorvoButton::normalSprite, &DorvoButton::setNormalSprite);
    describeState<&SpriteState::highlighted>(it, "hoverSprite", "set_hoverSprite_source");
    describeState<&SpriteState::pressed>(it, "pressedSprite", "set_pressedSprite_source");
    describeState<&SpriteState::disabled>(it, "disabledSprite", "set_disabledSprite_source");
    it.operation("setTransition", &DorvoButton::setTransition);
    it.operation("checkMaterialKeyword", &DorvoButton::checkMaterialKeyword);
    it.operation("toGray", &DorvoButton::toGray);
    it.operation("stopFrame", &DorvoButton::stopFrame);
    // Both names lead to the same method, as do the two of `recoverState`.
    for (const char* name : {"saveState", "_saveState"}) it.operation(name, &DorvoButton::saveState);
    for (const char* name : {"recoverState", "_recoverState"}) it.operation(name, &DorvoButton::recoverState);
    it.holds(&DorvoButton::atlas_, &DorvoButton::firstMaterial_, &DorvoButton::unselected_,
             &DorvoButton::savedSprites_);
}
DORVO_CLASS(DorvoButton);

}  // namespace dorvo
