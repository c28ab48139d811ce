#include "ui/DorvoUIRoot.h"

#include <cmath>

#include "app/GameMain.h"
#include "config/DorvoCore.h"
#include "engine/animation/Animation.h"
#include "engine/assets/Resources.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Material.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasScaler.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "launch/Loading.h"
#include "launch/UILoading.h"
#include "resources/ShaderManager.h"
#include "ui/DorvoPanel.h"
#include "ui/DorvoPopupwinManager.h"

namespace dorvo {
namespace {

void place(RectTransform& rect, Vector2 pivot, Vector2 position, Vector2 size) {
    rect.setAnchorMin({0.5f, 0.5f});
    rect.setAnchorMax({0.5f, 0.5f});
    rect.setPivot(pivot);
    rect.setAnchoredPosition(position);
    rect.setSizeDelta(size);
}

}  // namespace

constinit Ref<DorvoUIRoot> DorvoUIRoot::root;
constinit Ref<SceneObject> DorvoUIRoot::delUIobj;
constinit Ref<CanvasScaler> DorvoUIRoot::scaler;
constinit Ref<Canvas> DorvoUIRoot::uiCanvas;
std::int32_t DorvoUIRoot::c_DesignScreenWidth = 640;
std::int32_t DorvoUIRoot::c_DesignScreenHeight = 1136;

void DorvoUIRoot::Block::sort(std::int32_t order, std::int32_t pictureOrder) const {
    if (auto* canvas = rect->sceneObject().get<Canvas>()) canvas->setSortingOrder(order);
    if (!picture || pictureOrder < 0) return;
    if (auto* canvas = picture->sceneObject().get<Canvas>()) canvas->setSortingOrder(pictureOrder);
}

/// Both or none: a block without its counterpart isn't laid out.
std::pair<DorvoUIRoot::Block, DorvoUIRoot::Block> DorvoUIRoot::findBlocks(const char* first, const char* second) {
    std::pair<Block, Block> blocks;
    Ref<Transform> found[] = {transform().find(first), transform().find(second)};
    if (!found[0] || !found[1]) return blocks;
    auto material = [](const char* name) {
        Ref<Material> made = create<Material>(ShaderManager::Find("dorvo/DorvoUINoDepthTestShader"));
        made->setName(name);
        return made;
    };
    Ref<Material> plain = material("blockNoDepthTest"), raw = material("blockNoDepthTestRawImage");
    Block* block = &blocks.first;
    for (const Ref<Transform>& one : found) {
        block->rect = as<RectTransform>(one);
        if (auto* image = one->sceneObject().get<Image>()) image->setMaterial(plain);
        if (Ref<Transform> picture = one->find("img")) {
            block->picture = as<RectTransform>(picture);
            if (auto* image = picture->sceneObject().get<RawImage>()) image->setMaterial(raw);
        }
        block = &blocks.second;
    }
    return blocks;
}

Ref<SceneObject> DorvoUIRoot::addContainer(const char* name) {
    return SceneObject::makeRect(name, Ref<Transform>(&transform()));
}

void DorvoUIRoot::onStart() {
    root = Ref<DorvoUIRoot>(this);
    if (started) return;
    startBeh();
    m_rootRT = sceneObject().rectTransform();
    sides_ = findBlocks("leftBlock", "rightBlock");
    ends_ = findBlocks("topBlock", "bottomBlock");
    scaler = Ref<CanvasScaler>(sceneObject().get<CanvasScaler>());
    uiCanvas = Ref<Canvas>(sceneObject().get<Canvas>());
    if (uiCanvas) uiCanvas->pixelPerfect = uiCanvas->overridesPixelPerfect = false;

    delUIobj = addContainer("delUIobj");
    DorvoPopupwinManager::Instance()->initCont();
    sceneContainer = addContainer("sceneContainer");
    sceneContainer->add<DorvoPanel>();
    if (Ref<SceneObject> old = SceneObject::find("batsp")) old->destroy();
    GameMain::s_UIRootStart = true;
    if (Ref<SceneObject> opening = Resources::load<SceneObject>("anim/popAnim"))
        DorvoCore::popAnim = Ref<Animation>(opening->copy()->get<Animation>());
    cacheUIContainer = addContainer("cacheUIContainer");
    movePopwinFront();  // the scene container was made after those of the windows
    onUpdate();
}

void DorvoUIRoot::onUpdate() {
    if (!m_rootRT) return;
    Rect size = m_rootRT->rect();
    if (Vector2(size.width, size.height) == lastSize_) return;
    lastSize_ = {size.width, size.height};
    if (bCanvasScalerWidth) resetWidthScale();
    else resetHeightScale();
    // No room beside the design in this way: the next frame tries the other.
    if ((bCanvasScalerWidth ? screenLeftWidth : screenTopHeight) >= 0) return;
    bCanvasScalerWidth = !bCanvasScalerWidth;
    lastSize_ = Vector2(0);
}

void DorvoUIRoot::resetWidthScale() {
    if (scaler) scaler->setMatch(1);
    screenTopHeight = 0;
    float halfWidth = c_DesignScreenWidth / 2, halfHeight = c_DesignScreenHeight / 2;
    if (sides_.first.rect) {
        Vector2 size((m_rootRT->rect().width - c_DesignScreenWidth) * 0.5f, c_DesignScreenHeight);
        place(*sides_.first.rect, {1, 1}, {-halfWidth, halfHeight}, size);
        place(*sides_.second.rect, {0, 1}, {halfWidth, halfHeight}, size);
        for (const Block* block : {&sides_.first, &sides_.second}) {
            if (block->picture) block->picture->setSizeDelta({size.x, size.y + 1});
            block->sort(999, -1);
        }
        screenLeftWidth = std::ceil(size.x);
    }
    if (ends_.first.rect)
        for (const Block* block : {&ends_.first, &ends_.second}) block->rect->setSizeDelta({c_DesignScreenWidth, 0});
}

void DorvoUIRoot::resetHeightScale() {
    if (scaler) scaler->setMatch(0);
    screenLeftWidth = 0;
    float halfHeight = c_DesignScreenHeight / 2;
    if (ends_.first.rect) {
        Vector2 size(c_DesignScreenWidth, (m_rootRT->rect().height - c_DesignScreenHeight) * 0.5f);
        place(*ends_.first.rect, {0.5f, 0}, {0, halfHeight}, size);
        place(*ends_.second.rect, {0.5f, 1}, {0, -halfHeight}, size);
        for (const Block* block : {&ends_.first, &ends_.second}) block->sort(999, 1000);
        screenTopHeight = std::ceil(size.y);
    }
    if (sides_.first.rect)
        for (const Block* block : {&sides_.first, &sides_.second}) block->rect->setSizeDelta({0, c_DesignScreenHeight});
}

bool DorvoUIRoot::checkClickInLeftOrRight(float x, float y) {
    for (const Block* block : {&sides_.first, &sides_.second})
        if (block->rect && block->rect->contains({x, y}, DorvoCore::uiCamera.get())) return true;
    return false;
}

void DorvoUIRoot::showUILoading() {
    if (loading_) return loading_->show(false);
    Ref<Transform> screen = transform().find("uiLoadingLogin(Clone)");
    if (!screen) return;
    loading_ = Ref<UILoading>(screen->sceneObject().get<UILoading>());
    if (!loading_) return;
    loading_->show(false);
    loading_->showBG(showLoadingBackground_, false);
    Loading::Instance()->onLoginUIOK();
}

void DorvoUIRoot::showUILoadingBG(bool show) {
    showLoadingBackground_ = show;
    if (loading_) loading_->showBG(show, false);
}

void DorvoUIRoot::hideUILoading() {
    if (!loading_) return;
    loading_->sceneObject().destroy();
    loading_ = nullptr;
    if (GameMain::Instance()) GameMain::Instance()->login.closePackages();
}

void DorvoUIRoot::movePopwinFront() { DorvoPopupwinManager::Instance()->movePopwinFront(); }

void DorvoUIRoot::describe(ClassOf<DorvoUIRoot>& it) {
    it.extends<DorvoBehaviour>();
    it.function("Instance", &Instance);
    it.operation("onStart", &DorvoUIRoot::onStart);
    it.operation("resetWidthScale", &DorvoUIRoot::resetWidthScale);
    it.operation("resetHeightScale", &DorvoUIRoot::resetHeightScale);
    it.operation("checkClickInLeftOrRight", &DorvoUIRoot::checkClickInLeftOrRight);
    it.operation("checkClickInLeftOrRight", +[](DorvoUIRoot& self, Vector2 point) {
        return self.checkClickInLeftOrRight(point.x, point.y);
    });
    it.operation("getCanvsScaler", &DorvoUIRoot::getCanvsScaler);
    it.operation("showUILoading", &DorvoUIRoot::showUILoading);
    it.operation("hideUILoading", &DorvoUIRoot::hideUILoading);
    it.operation("getUILoading", &DorvoUIRoot::getUILoading);
    it.operation("showUILoadingBG", &DorvoUIRoot::showUILoadingBG);
    it.operation("movePopwinFront", &DorvoUIRoot::movePopwinFront);
    it.variable("root", &DorvoUIRoot::root);
    it.variable("c_DesignScreenWidth", &DorvoUIRoot::c_DesignScreenWidth);
    it.variable("c_DesignScreenHeight", &DorvoUIRoot::c_DesignScreenHeight);
    it.variable("delUIobj", &DorvoUIRoot::delUIobj);
    it.variable("scaler", &DorvoUIRoot::scaler);
    it.variable("uiCanvas", &DorvoUIRoot::uiCanvas);
    it.property("m_rootRT", &DorvoUIRoot::m_rootRT);
    it.property("screenLeftWidth", &DorvoUIRoot::screenLeftWidth);
    it.property("screenTopHeight", &DorvoUIRoot::screenTopHeight);
    it.property("bCanvasScalerWidth", &DorvoUIRoot::bCanvasScalerWidth);
    it.property("cacheUIContainer", &DorvoUIRoot::cacheUIContainer);
    it.property("sceneContainer", &DorvoUIRoot::sceneContainer);
}
DORVO_CLASS(DorvoUIRoot);

}  // namespace dorvo
