#include "ui/DorvoComponent.h"

#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "core/DorvoEventEnum.h"
#include "effects/tweens/DorvoTweenShake.h"
#include "engine/animation/Animation.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/scene/GetOrAdd.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/ScrollRect.h"
#include "engine/ui/events/EventTrigger.h"
#include "engine/ui/layout/ContentSizeFitter.h"
#include "resources/ResTempData.h"
#include "ui/DorvoPanel.h"
#include "ui/DorvoUIRoot.h"
#include "ui/DragRebasing.h"
#include "ui/GuiTools.h"
#include "ui/UIMaterialManager.h"

namespace dorvo {
namespace {

constexpr float farthestPlace = 20000;

/// The corners go clockwise from the bottom left.
Rect fromTopLeft(const std::array<Vector3, 4>& corners) {
    return {corners[1].x, corners[1].y, corners[2].x - corners[1].x, corners[2].y - corners[3].y};
}

/// Templates name the material without a depth test; the shared one takes its place.
template <class T>
void shareNoDepthTest(const SceneObject& object, const Ref<Material>& shared) {
    for (const Ref<T>& graphic : object.getBelow<T>(true))
        if (graphic->material()->name() == "uiNoDepthTest") graphic->setMaterial(shared);
}

}  // namespace

void DorvoComponent::myAwake() {
    if (!ToolUtils::isPC() || !owner()) return;
    Vector3 place = transform().localPosition();
    if (std::max({place.x, place.y, place.z}) > farthestPlace)
        LogError("component position is max " + GuiTools::GetHierarchy(owner()));
}

void DorvoComponent::onEnd() {
    stopWaitingForAnim();
    animation_ = nullptr;
}

void DorvoComponent::sendEvent(const std::string& name, const Value& data, const Value& data2) {
    if (!haveEventListener(name)) return;
    Ref<DorvoEvent> event = create<DorvoEvent>(name, data, data2);
    event->target = static_cast<Object*>(this);
    dispatchEvent(event);
}

void DorvoComponent::bindScene(ResTempData& request, const std::string& loadBindScene) const {
    bool isGeneral = request.scene.empty() || request.scene == "ui";
    if (!loadBindScene.empty())
        request.scene = loadBindScene;
    else if (isGeneral && bindPop && !bindPop->empty())
        request.scene = *bindPop;
}

// Switches ------------------------------------------------------------------------------------------------------------

void DorvoComponent::setSelected(bool selected) {
    if (disSelectEnabled) sendEvent(DorvoEventEnum::selectedEvent, selected);
}

void DorvoComponent::setRaycastTarget(bool target) {
    if (std::exchange(raycastTarget_, target) == target) return;
    if (Graphic* graphic = sceneObject().get<Graphic>()) graphic->setHitTarget(target);
}

// Size and place ------------------------------------------------------------------------------------------------------

Vector2 DorvoComponent::getSize() {
    if (!rectTransform()) return Vector2(0);
    Rect rect = rectTransform()->rect();
    return {rect.width, rect.height};
}

void DorvoComponent::setSize(Vector2 size) {
    if (rectTransform()) setSizeDelta(size);
}

void DorvoComponent::addRectTransform() { setRectTransform(getOrAdd<RectTransform>(sceneObject())); }

Vector3 DorvoComponent::localToGlobalPoint() { return transform().toWorld({rectTransform()->rect().center(), 0}); }

Vector3 DorvoComponent::PointVec2ToVec3() {
    Vector2 fraction = rectTransform()->rect().center() / Vector2(Screen::width(), Screen::height());
    return DorvoCore::battleMiddleCam->viewportToWorld({fraction, 0});
}

Vector3 DorvoComponent::getScreenPointToWorldPointInRectangle(Vector2 screenPoint, const Ref<Camera>& camera) {
    return rectTransform()->toWorldPoint(screenPoint, camera.get()).value_or(Vector3(0));
}

Vector2 DorvoComponent::getScreenPointToLocalPointInRectangle(Vector2 screenPoint, const Ref<Camera>& camera) {
    return rectTransform()->toLocalPoint(screenPoint, camera.get()).value_or(Vector2(0));
}

void DorvoComponent::SetInsetAndSizeFromParentEdge(std::int32_t edge, float inset, float size) {
    if (edge >= 0 && edge <= 3) rectTransform()->setInset(static_cast<RectTransform::Edge>(edge), inset, size);
}

Rect DorvoComponent::getRectInParent() { return fromTopLeft(rectTransform()->localCorners()); }

Rect DorvoComponent::getRectInWorld() {
    std::array<Vector3, 4> corners = rectTransform()->worldCorners();
    for (Vector3& corner : corners) corner = uiroot()->transform().toLocal(corner);
    return fromTopLeft(corners);
}

const Ref<RectTransform>& DorvoComponent::getGridContent() {
    if (gridContent_) return gridContent_;
    if (ScrollRect* view = sceneObject().get<ScrollRect>()) gridContent_ = view->content();
    return gridContent_;
}

void DorvoComponent::addContentSizeFitter(std::int32_t horizontal, std::int32_t vertical) {
    Ref<ContentSizeFitter> fitter = getOrAdd<ContentSizeFitter>(sceneObject());
    for (int axis : {0, 1}) {
        std::int32_t fit = axis == 0 ? horizontal : vertical;
        if (fit >= 0 && fit <= 2) fitter->setFit(axis, static_cast<ContentSizeFitter::Fit>(fit));
    }
}

// Looks ---------------------------------------------------------------------------------------------------------------

float DorvoComponent::fillAmount() { return panel() && panel().get() != this ? panel()->fillAmount() : -1; }

void DorvoComponent::setFillAmount(float amount) {
    if (panel() && panel().get() != this) panel()->setFillAmount(amount);
}

void DorvoComponent::addShakeUI(float range, float seconds) {
    getOrAdd<DorvoTweenShake>(sceneObject())->play(range, seconds);
}

// Hiding by alpha -----------------------------------------------------------------------------------------------------

/// What a renderer has while it shows. One that is hidden already, by this widget or by another above it, has 0 now:
/// saved as that, it would never come back.
float DorvoComponent::shownAlpha(const CanvasRenderer& renderer) const {
    if (renderer.alpha() != 0) return renderer.alpha();
    if (isAlphaHidden_) return savedAlpha(renderer);
    for (Ref<Transform> node(&renderer.transform()); node; node = node->parent())
        for (const Ref<DorvoComponent>& widget : node->sceneObject().getAll<DorvoComponent>())
            if (widget->isAlphaHidden_) return widget->savedAlpha(renderer);
    return 0;
}

float DorvoComponent::savedAlpha(const CanvasRenderer& renderer) const {
    if (!hidePopSaveAlpha || !savedAlphas_) return 1;
    auto saved = savedAlphas_->find(renderer.sceneObject().instanceId());
    return saved == savedAlphas_->end() ? 1 : saved->second;
}

void DorvoComponent::saveAlphas() {
    std::map<std::int32_t, float> alphas;
    for (const Ref<CanvasRenderer>& renderer : sceneObject().getBelow<CanvasRenderer>(true))
        alphas[renderer->sceneObject().instanceId()] = shownAlpha(*renderer);
    savedAlphas_ = std::move(alphas);
}

void DorvoComponent::saveMyAwakAlpha() {
    if (flag1 && hidePopSaveAlpha && !savedAlphas_) saveAlphas();
}

void DorvoComponent::hideRenderAlpha() {
    if (!flag1) return;
    if (hidePopSaveAlpha) saveAlphas();
    for (const Ref<CanvasRenderer>& renderer : sceneObject().getBelow<CanvasRenderer>(true)) renderer->setAlpha(0);
    isAlphaHidden_ = true;
}

void DorvoComponent::showRenderAlpha() {
    if (!flag1) return;
    saveMyAwakAlpha();
    for (const Ref<CanvasRenderer>& renderer : sceneObject().getBelow<CanvasRenderer>(true))
        renderer->setAlpha(savedAlpha(*renderer));
    isAlphaHidden_ = false;
}

// Materials -----------------------------------------------------------------------------------------------------------

Ref<Material> DorvoComponent::grayMaterial(bool splitAlpha) {
    const UIMaterialManager& shared = *UIMaterialManager::instance();
    return splitAlpha ? shared.getMaterialUIGrayETC1() : shared.getMaterialUIGray();
}

void DorvoComponent::_checkMaterialKeyword(const Ref<Image>& image) {
    if (image && image->sprite()) UIMaterialManager::suitMaterial(*image, *image->sprite());
}

void DorvoComponent::checkChildrenImageETC() {
    shareNoDepthTest<RawImage>(sceneObject(), UIMaterialManager::instance()->getMaterialuiNoDepthTestRawImage());
    for (const Ref<Image>& image : sceneObject().getBelow<Image>(true)) _checkMaterialKeyword(image);
}

void DorvoComponent::checkChildrenImageTextETCMat() {
    shareNoDepthTest<Text>(sceneObject(), UIMaterialManager::instance()->getMaterialuiNoDepthTestText());
    checkChildrenImageETC();
}

// Clips ---------------------------------------------------------------------------------------------------------------

void DorvoComponent::playAnim(const std::string& animName, bool loop) {
    if (hasEnded()) return;
    if (!animation_) animation_ = Ref<Animation>(sceneObject().get<Animation>());
    if (!animation_) return;
    if (Ref<Transform> parent = transform().parent()) parent->sceneObject().setActive(true);
    forceShow();
    animation_->setEnabled(true);
    stopAnim(animName);
    currAnimPlay = animName;
    // A clip that can't be played has ended at once. Started again and again, it would never leave this call.
    bool plays = animation_->play(currAnimPlay) && animation_->isPlaying();
    animLoop_ = loop && plays;
    Ref<RunningRoutine> wait = start(waitAnimEnd(Ref<DorvoComponent>(this)));
    if (wait && wait->isRunning()) animationWait_ = wait;
}

Routine DorvoComponent::waitAnimEnd(Ref<DorvoComponent> self) {
    while (self->animation_ && self->animation_->isPlaying()) co_await nextFrame();
    Ref<RunningRoutine> own = self->animationWait_;
    self->waitAnimtorEnd();
    // A listener may have stopped the clip, or started another.
    if (self->animLoop_ && own && self->animationWait_ == own) self->playAnim(std::string(self->currAnimPlay), true);
}

void DorvoComponent::stopAnim(const std::string& animName) {
    if (!animation_) return;
    animation_->stop(animName);
    stopWaitingForAnim();
}

void DorvoComponent::stopWaitingForAnim() {
    if (Ref<RunningRoutine> wait = std::exchange(animationWait_, nullptr)) wait->stop();
}

void DorvoComponent::waitAnimtorEnd() { sendEvent(DorvoEventEnum::onCompleteEvent); }

void DorvoComponent::describe(ClassOf<DorvoComponent>& it) {
    it.extends<DorvoBehaviour>();
    it.operation("forceInit", &DorvoComponent::forceInit);
    it.operation("setEnabled", &DorvoComponent::setEnabled);
    it.operation("isEnable", &DorvoComponent::isEnable);
    it.operation("setSelected", &DorvoComponent::setSelected);
    it.property("raycastTarget", &DorvoComponent::raycastTarget, &DorvoComponent::setRaycastTarget);

    it.operation("getSize", &DorvoComponent::getSize);
    it.operation("setSize", &DorvoComponent::setSize);
    it.operation("getSpriteSize", &DorvoComponent::getSpriteSize);
    it.operation("getOriginalSize", &DorvoComponent::getOriginalSize);
    it.operation("addRectTransform", &DorvoComponent::addRectTransform);
    it.operation("localToGlobalPoint", &DorvoComponent::localToGlobalPoint);
    it.operation("PointVec2ToVec3", &DorvoComponent::PointVec2ToVec3);
    it.operation("getScreenPointToWorldPointInRectangle", &DorvoComponent::getScreenPointToWorldPointInRectangle);
    it.operation("getScreenPointToLocalPointInRectangle", &DorvoComponent::getScreenPointToLocalPointInRectangle);
    it.operation("SetInsetAndSizeFromParentEdge", &DorvoComponent::SetInsetAndSizeFromParentEdge);
    it.operation("getRectInParent", &DorvoComponent::getRectInParent);
    it.operation("getRectInWorld", &DorvoComponent::getRectInWorld);
    it.operation("addContentSizeFitter", &DorvoComponent::addContentSizeFitter);
    it.property("width", &DorvoComponent::width, &DorvoComponent::setWidth);
    it.property("height", &DorvoComponent::height, &DorvoComponent::setHeight);

    it.operation("setColor", +[](DorvoComponent& self, Color color) { self.setColor(color); });
    it.operation("MakePixelPerfect", &DorvoComponent::MakePixelPerfect);
    it.operation("addShakeUI", &DorvoComponent::addShakeUI);
    it.property("fillAmount", &DorvoComponent::fillAmount, &DorvoComponent::setFillAmount);
    it.operation("_checkMaterialKeyword", +[](DorvoComponent&, Ref<Image> image) { _checkMaterialKeyword(image); });
    // An image without a sprite is drawn rightly with any material.
    it.operation("_checkImageSpriteEmptyUseMaterial", +[](DorvoComponent&, Ref<Image>) {});
    it.operation("checkChildrenImageETC", &DorvoComponent::checkChildrenImageETC);
    it.operation("checkChildrenImageTextETCMat", &DorvoComponent::checkChildrenImageTextETCMat);
    it.operation("playAnim", &DorvoComponent::playAnim);
    it.operation("stopAnim", &DorvoComponent::stopAnim);
    it.operation("waitAnimtorEnd", &DorvoComponent::waitAnimtorEnd);

    it.operation("needCheckLoad", &DorvoComponent::needCheckLoad);
    it.operation("startLoadInQueue", &DorvoComponent::startLoadInQueue);
    it.operation("stopLoadInQueue", &DorvoComponent::stopLoadInQueue);
    it.operation("removeLoadInQueue", &DorvoComponent::removeLoadInQueue);

    it.operation("callMouseEvent", &DorvoComponent::callMouseEvent);
    it.operation("addDragView", &DorvoComponent::addDragEvent);
    it.operation("removeEventTrigger", &DorvoComponent::removeEventTrigger);
    it.operation("disposeClickEvt", &DorvoComponent::disposeClickEvt);
    it.property("keepMouseDownTime", &DorvoComponent::keepMouseDownTime, &DorvoComponent::setKeepMouseDownTime);
    it.property("bindSoundId", &DorvoComponent::bindSoundId, &DorvoComponent::setBindSoundId);
    it.property("EnableCheckDensitivity", &DorvoComponent::EnableCheckDensitivity);
    it.property("IsMouseEventWithoutDelay", &DorvoComponent::IsMouseEventWithoutDelay);
    it.field("_EnableCheckDensitivity", &DorvoComponent::EnableCheckDensitivity);
    it.field("_IsMouseEventWithoutDelay", &DorvoComponent::IsMouseEventWithoutDelay);

    it.field("disSelectEnabled", &DorvoComponent::disSelectEnabled);
    it.field("hidePopSaveAlpha", &DorvoComponent::hidePopSaveAlpha);
    it.field("sortingOrder", &DorvoComponent::sortingOrder);
    it.field("depth", &DorvoComponent::depth);
    it.field("loadGroup", &DorvoComponent::loadGroup);
    it.field("currAnimPlay", &DorvoComponent::currAnimPlay);
    it.field("IsFocus", &DorvoComponent::IsFocus);
    it.field("childCount", &DorvoComponent::childCount);
    it.field("tips", &DorvoComponent::tips);
    it.property("isDragTarget", &DorvoComponent::isDragTarget);
    it.variable("flag_11", &flag_11);
    it.variable("flag1", &flag1);
    it.holds(&DorvoComponent::eventTrigger_, &DorvoComponent::parentItem_, &DorvoComponent::parentDorvoScrollRect_,
             &DorvoComponent::parentScrollRect_, &DorvoComponent::parentRebasing_, &DorvoComponent::gridContent_,
             &DorvoComponent::animation_, &DorvoComponent::animationWait_);
    it.takeAnyNumber({"fillAmount"});
}
DORVO_CLASS(DorvoComponent);

}  // namespace dorvo
