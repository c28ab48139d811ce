#include "diagnostics/trials/DorvoTest_gui.h"

#include <glm/gtc/quaternion.hpp>

#include "config/DorvoCore.h"
#include "effects/tweeners/TweenAlpha.h"
#include "effects/tweeners/TweenHeight.h"
#include "effects/tweeners/TweenPosition.h"
#include "effects/tweeners/TweenRotation.h"
#include "effects/tweeners/TweenScale.h"
#include "effects/tweeners/TweenTransform.h"
#include "effects/tweeners/TweenWidth.h"
#include "engine/log/Log.h"
#include "engine/time/Clock.h"
#include "resources/ResManager.h"
#include "scene/DorvoRoleEffectEnum.h"
#include "scene/roles/DorvoRoleMaterial.h"
#include "ui/CompGroup.h"
#include "ui/DorvoPanel.h"
#include "ui/atlases/DorvoThemeManager.h"
#include "ui/widgets/DorvoTextLink.h"
#include "ui/widgets/chat/DorvoBarrageTextArea.h"
#include "ui/widgets/lists/DorvoContainerComponent.h"

namespace dorvo {
namespace {

constexpr float tweenTime = 0.5f;
constexpr std::int32_t brighten = 3;

constexpr const char* barrageLines[] = {"Hello!",
                                        "What a lovely dress",
                                        "好漂亮！",
                                        "<color=#e0508c>Pink</color> suits her",
                                        "Where is that hat from?",
                                        "一起玩吧",
                                        "10 out of 10",
                                        "예뻐요",
                                        "A long line, to see that it gets across before its slot is needed",
                                        "Bye"};

void play(const Ref<UITweener>& tweener) {
    if (tweener) tweener->PlayForward();
}

Quaternion quarterTurnOn(const Transform& from) {
    return glm::angleAxis(glm::radians(from.localEulerAngles().z + 90), Vector3(0, 0, 1));
}

Vector3 otherScale(const Transform& of, Vector3 small) { return of.localScale().x != 1 ? Vector3(1) : small; }

}  // namespace

constinit Ref<DorvoTest_gui> DorvoTest_gui::s_root;

void DorvoTest_gui::onStart() {
    if (!s_root) s_root = this;
    DorvoComponent::onStart();
    _addCallback(EventKind::click, {this, &DorvoTest_gui::onSelfClick});
}

void DorvoTest_gui::onEnabled() {
    DorvoComponent::onEnabled();
    if (auto* text = sceneObject().get<DorvoTextLink>()) text->onHrefClick()->add({this, &DorvoTest_gui::onLinkClick});
}

void DorvoTest_gui::onDisabled() {
    if (auto* text = sceneObject().get<DorvoTextLink>())
        text->onHrefClick()->remove({this, &DorvoTest_gui::onLinkClick});
    DorvoComponent::onDisabled();
}

void DorvoTest_gui::onLinkClick(const Value& name) { log::information("点击了 " + name.toText()); }

/// Using it fails, and says what is missing, when the scene has given the target none.
template <class T>
Ref<T> DorvoTest_gui::onTarget() const {
    return Ref<T>(testTarget->get<T>());
}

Ref<DorvoContainerComponent> DorvoTest_gui::container() const {
    return as<DorvoContainerComponent>(testTarget->get(ClassRegistry::require(testComponentName)));
}

void DorvoTest_gui::onTestClickHandle() {
    if (testTarget) container()->setSelectedIndex(testSelectID);
}

void DorvoTest_gui::onTestTab() {
    if (testTarget) container()->getAllChildToCompGroup()->setSelectedIndex(testSelectID);
}

void DorvoTest_gui::onTweenAlphaTest() {
    if (testTarget) play(TweenAlpha::Begin(testTarget, tweenTime, 0.1f));
}

void DorvoTest_gui::onTweenHeightTest() {
    if (testTarget) play(TweenHeight::Begin(testTarget, tweenTime, 200));
}

void DorvoTest_gui::onTweenWidthTest() {
    if (testTarget) play(TweenWidth::Begin(testTarget, tweenTime, 200));
}

void DorvoTest_gui::onTweenPositionTest() {
    if (!testTarget) return;
    play(TweenPosition::Begin(testTarget, tweenTime, testTarget->transform().localPosition() + Vector3(100, 0, 0)));
}

void DorvoTest_gui::onTweenRotationTest() {
    if (testTarget) play(TweenRotation::Begin(testTarget, tweenTime, quarterTurnOn(testTarget->transform())));
}

void DorvoTest_gui::onTweenScaleTest() {
    if (testTarget)
        play(TweenScale::Begin(testTarget, tweenTime, otherScale(testTarget->transform(), {0.2f, 0.2f, 1})));
}

void DorvoTest_gui::onTweenTransformTest() {
    if (!testTarget) return;
    Transform& own = transform();
    own.setLocalPosition(own.localPosition() + Vector3(50, 0, 0));
    own.setLocalRotation(quarterTurnOn(own));
    own.setLocalScale(otherScale(own, {0.5f, 1, 1}));
    play(TweenTransform::Begin(testTarget, tweenTime, &own));
}

void DorvoTest_gui::onBarrageClickHandle() {
    if (!testTarget) return;
    ResManager::init();
    DorvoCore::instance()->initAll();
    DorvoThemeManager::init();
    onTarget<DorvoBarrageTextArea>()->addMsg(barrageLines[Random::whole(0, std::size(barrageLines))]);
}

void DorvoTest_gui::onShaderClickHandle() {
    Ref<DorvoRoleMaterial> material = testTarget ? onTarget<DorvoRoleMaterial>() : nullptr;
    if (!material) return;  // each click on this object comes here, whatever is being tried
    switch (testSelectID) {
        case DorvoRoleEffectEnum::Effect_Default:
        case DorvoRoleEffectEnum::Effect_BlinnPhong:
            material->effectID = testSelectID;
            return material->resetEffect(false);
        case DorvoRoleEffectEnum::Effect_Dissolved: return material->playDissolved();
        case brighten: return material->playBright();
    }
}

void DorvoTest_gui::onTestRect() {
    if (!testTarget) return;
    Rect rect = onTarget<DorvoComponent>()->getRectInWorld();
    Ref<RectTransform> block = SceneObject::find("UI Root/screenBlock/function1")->rectTransform();
    block->setAnchorMin({0.5f, 0.5f});
    block->setAnchorMax({0.5f, 0.5f});
    block->setPivot({0, 1});
    block->setAnchoredPosition({rect.x, rect.y});
    block->setSizeDelta({rect.width, rect.height});
}

void DorvoTest_gui::describe(ClassOf<DorvoTest_gui>& it) {
    using Self = DorvoTest_gui;
    it.extends<DorvoComponent>();
    it.variable("s_root", &Self::s_root);
    it.field("testTarget", &Self::testTarget);
    it.field("testComponentName", &Self::testComponentName);
    it.field("testSelectID", &Self::testSelectID);
    it.operation("onTestClickHandle", &Self::onTestClickHandle);
    it.operation("onTestTab", &Self::onTestTab);
    it.operation("onTweenAlphaTest", &Self::onTweenAlphaTest);
    it.operation("onTweenHeightTest", &Self::onTweenHeightTest);
    it.operation("onTweenWidthTest", &Self::onTweenWidthTest);
    it.operation("onTweenPositionTest", &Self::onTweenPositionTest);
    it.operation("onTweenRotationTest", &Self::onTweenRotationTest);
    it.operation("onTweenScaleTest", &Self::onTweenScaleTest);
    it.operation("onTweenTransformTest", &Self::onTweenTransformTest);
    it.operation("onBarrageClickHandle", &Self::onBarrageClickHandle);
    it.operation("onShaderClickHandle", &Self::onShaderClickHandle);
    it.operation("onTestRect", &Self::onTestRect);
    it.operation("onFloatTipClickHandle", &Self::onFloatTipClickHandle);
}
DORVO_CLASS(DorvoTest_gui);

}  // namespace dorvo
