/*
 * Manages the renderers of a chat: copies them from one loaded template, lends them to lines and
 * has the scripts fill them. An idle renderer waits in `cache_items`, one that shows a line is in
 * `items`, and addRenderer moves it from the first to the second. startLoadItemAB must have
 * brought the template before addRenderer returns one. A derived chat then calls initItemRender to
 * fill the line and uses measure when it lays the lines out.
 */
#include "ui/widgets/chat/DorvoChatTextAreaBase.h"

#include <algorithm>

#include "engine/scene/GetOrAdd.h"
#include "engine/scene/World.h"
#include "engine/ui/controls/ScrollRect.h"
#include "script/DorvoCallLuaFun.h"
#include "ui/DorvoUITools.h"
#include "ui/widgets/lists/DorvoItemRender.h"
#include "ui/widgets/lists/ItemTemplate.h"

namespace dorvo {

void DorvoChatTextAreaBase::myAwake() {
    DorvoTextImgAreaBase::myAwake();
    if (!scrollRect()) return;
    scrollRect()->onValueChanged().add({this, &DorvoChatTextAreaBase::onValueChanged});
    // The private _clear runs here instead of the virtual clear, so no override of a derived chat
    // runs while it awakes.
    _clear();
}

void DorvoChatTextAreaBase::onEnd() {
    if (template_) template_->release();
    items.clear();
    cache_items.clear();
    DorvoTextImgAreaBase::onEnd();
}

void DorvoChatTextAreaBase::clear() {
    forceInit();
    _clear();
}

void DorvoChatTextAreaBase::_clear() {
    items.clear();
    cache_items = gatherRenderers();
    for (const Ref<DorvoItemRender>& renderer : cache_items) {
        renderer->setContainer(this);
        renderer->alreadyRefreshHeight = false;
        resetRenderSize(renderer);
    }
}

Ref<ScrollRect> DorvoChatTextAreaBase::getScrollRectComponent() const { return scrollRect(); }

void DorvoChatTextAreaBase::enableScroll(bool on) {
    if (scrollRect()) scrollRect()->vertical = on;
}

void DorvoChatTextAreaBase::scrollTo(float position) {
    if (scrollRect()) scrollRect()->setNormalizedPosition(1, position);
}

void DorvoChatTextAreaBase::onItemDragBegin(PointerEventData& event) {
    if (scrollRect()) scrollRect()->onBeginDrag(event);
}

void DorvoChatTextAreaBase::onItemDrag(PointerEventData& event) {
    if (scrollRect()) scrollRect()->onDrag(event);
}

void DorvoChatTextAreaBase::onItemDragEnd(PointerEventData& event) {
    if (scrollRect()) scrollRect()->onEndDrag(event);
}

void DorvoChatTextAreaBase::startLoadItemAB() {
    forceInit();
    if (hasEnded()) return;
    if (s_createItemRenderer.empty()) return LogError("DorvoItemRenderLoad Error s_createItemRenderer is empty");
    // A repeated call fetches through the same ItemTemplate, which onEnd releases.
    if (!template_) template_ = create<ItemTemplate>();
    template_->fetch(s_createItemRenderer, bindPop.value_or(""), loadItemRendererAsync,
                     {this, &DorvoChatTextAreaBase::_onABItemLoadOK});
}

bool DorvoChatTextAreaBase::isItemRenderLoadOK() const { return template_ && template_->object(); }

// The renderers -------------------------------------------------------------------------------------------------------

Ref<DorvoItemRender> DorvoChatTextAreaBase::addRenderer(End end) {
    if (!getScrollRectTran()) return nullptr;
    Ref<DorvoItemRender> renderer = getItemRender(end == End::front);
    if (!renderer) {
        // The exchange keeps the flag set, so a chat that is asked for lines again and again logs
        // this once.
        if (!std::exchange(hasComplained_, true))
            LogWarning("a chat has no renderer for its line", s_createItemRenderer, maxTotal);
        return nullptr;
    }
    // A reused renderer may still be marked as ready from its former line; the mark must go before
    // a layout measures the new one.
    renderer->alreadyRefreshHeight = false;
    items.insert(end == End::front ? items.begin() : items.end(), renderer);
    renderer->sceneObject().setActive(true);
    // The order of the children follows the order of `items`.
    if (end == End::front)
        renderer->transform().moveToFront();
    else
        renderer->transform().moveToLast();
    numberItems();
    return renderer;
}

// Prefers an idle renderer, then a new copy while there are fewer than `maxTotal`, and last takes
// a line from the end away from the new one. With 10 of 10 in use, a line for the front takes the
// last of `items` and a line for the back takes the first. The result is in neither list, so the
// caller must insert it.
Ref<DorvoItemRender> DorvoChatTextAreaBase::getItemRender(bool fromBack) {
    if (!isItemRenderLoadOK()) return nullptr;
    // Ended renderers must go first, or one of them could be handed out.
    forgetEnded(cache_items);
    forgetEnded(items);
    if (cache_items.empty() && !isCreateEnd()) return createItemRenderer();
    std::vector<Ref<DorvoItemRender>>& source = cache_items.empty() ? items : cache_items;
    if (source.empty()) return nullptr;
    auto taken = cache_items.empty() && fromBack ? source.end() - 1 : source.begin();
    Ref<DorvoItemRender> renderer = *taken;
    source.erase(taken);
    return renderer;
}

Ref<DorvoItemRender> DorvoChatTextAreaBase::createItemRenderer() {
    Ref<SceneObject> object = DorvoUITools::copy(template_->object());
    Ref<DorvoItemRender> renderer = getOrAdd<DorvoItemRender>(*object);
    renderer->setContainer(this);
    resetRenderSize(renderer);
    addChild(object, getScrollRectTran(), true);
    return renderer;
}

bool DorvoChatTextAreaBase::initItemRender(const Ref<DorvoItemRender>& renderer, std::int32_t d) {
    const std::string window = bindPop.value_or("");
    renderer->setFromLua(true);
    if (!window.empty()) renderer->setBindPop(window);
    bool isFilled = false;
    World::guard("filling a line", this, [&] {
        // A renderer that already has its script class only takes the new value; otherwise it is
        // registered with the name of the template.
        if (!renderer->itemRendererClassLua.empty())
            renderer->setChatValueByIndex(d, 0);
        else
            DorvoCallLuaFun::registerChatItemRendererBehaviour(renderer, template_->object()->name(), d, window, 0);
        // Reached only when the script call returns, so one that throws leaves the answer false.
        isFilled = true;
    });
    return isFilled;
}

void DorvoChatTextAreaBase::resetRenderSize(const Ref<DorvoItemRender>& renderer) const {
    hangTopLeft(*renderer->rectTransform());
    if (Ref<RectTransform> content = getScrollRectTran())
        renderer->setSize({content->rect().width, static_cast<float>(cellHeight)});
}

std::int32_t DorvoChatTextAreaBase::measure(const Ref<DorvoItemRender>& renderer) const {
    // With `cellHeight` 80, a line of 50 counts as 80 and one of 130 as 130.
    return std::max(getItemRenderHeight(renderer), cellHeight);
}

std::int32_t DorvoChatTextAreaBase::getItemRenderHeight(const Ref<DorvoItemRender>& renderer) const {
    auto height = static_cast<std::int32_t>(renderer->height());
    // Each child gets the height found so far as its floor, so the result only grows.
    for (std::int32_t i = 0; i < renderer->getChildCount(); ++i)
        height = getItemMaxHeight(renderer->getChild(i), height);
    return height;
}

std::int32_t DorvoChatTextAreaBase::getItemMaxHeight(const Ref<Transform>& node, std::int32_t least) const {
    Ref<RectTransform> place = node->sceneObject().rectTransform();
    // Without a rectangle the node and all below it add nothing.
    if (!place) return least;
    const float y = place->anchoredPosition().y, height = place->rect().height;
    // y counts upwards: y -40, height 60 and pivot 0.5 put the lower edge at -70, so it reaches 70
    // down.
    std::int32_t lowest = std::max(least, -static_cast<std::int32_t>(y - height * place->pivot().y));
    for (std::int32_t i = 0; i < place->childCount(); ++i) {
        const std::int32_t inside = getItemMaxHeight(place->child(i), static_cast<std::int32_t>(height));
        // What a child reaches is counted inside this rectangle, so its own place is added: 90
        // inside at y -40 makes 130.
        lowest = std::max(lowest, inside - static_cast<std::int32_t>(y));
    }
    return lowest;
}

std::int32_t DorvoChatTextAreaBase::getTotalShowCell() const {
    std::int32_t shown = 0;
    // A child counts only when its parents are active too, so a hidden chat gives 0.
    for (std::int32_t i = 0; i < getCurContentItemNum(); ++i)
        shown += getScrollRectTran()->child(i)->sceneObject().isActiveInHierarchy();
    return shown;
}

// Follows the order of `items`, also for lines scrolled out of the view: 3, 4 and 5 give "3,4,5".
std::string DorvoChatTextAreaBase::getCurShowItemDataID() const {
    std::string ids;
    for (const Ref<DorvoItemRender>& renderer : items)
        if (renderer) ids += (ids.empty() ? "" : ",") + std::to_string(renderer->dataID);
    return ids;
}

void DorvoChatTextAreaBase::describe(ClassOf<DorvoChatTextAreaBase>& it) {
    using Self = DorvoChatTextAreaBase;
    it.extends<DorvoTextImgAreaBase>();
    it.operation("startLoadItemAB", &Self::startLoadItemAB);
    it.operation("isItemRenderLoadOK", &Self::isItemRenderLoadOK);
    it.operation("clear", &Self::clear);
    it.operation("getScrollRectComponent", &Self::getScrollRectComponent);
    it.operation("enableScroll", &Self::enableScroll);
    it.operation("scrollToBottom", &Self::scrollToBottom);
    it.operation("scrollToTop", &Self::scrollToTop);
    it.operation("onScroll", &Self::onScroll);
    it.operation("resetRenderSize", &Self::resetRenderSize);
    it.operation("getItemRenderHeight", &Self::getItemRenderHeight);
    it.operation("getItemMaxHeight", &Self::getItemMaxHeight);
    it.operation("getTotalShowCell", &Self::getTotalShowCell);
    it.operation("getCurShowItemDataID", &Self::getCurShowItemDataID);
    it.operation("isCreateEnd", &Self::isCreateEnd);
    it.field("s_createItemRenderer", &Self::s_createItemRenderer);
    it.field("maxTotal", &Self::maxTotal);
    it.field("cellHeight", &Self::cellHeight);
    it.field("lineHeight", &Self::lineHeight);
    it.field("itemRenderer", &Self::itemRenderer);
    // Static, so one value holds for all chats.
    it.variable("loadItemRendererAsync", &Self::loadItemRendererAsync);
    it.variable("flag124", &ItemTemplate::pooling);
    it.holds(&Self::cache_items, &Self::template_);
}
DORVO_CLASS(DorvoChatTextAreaBase);

}  // namespace dorvo
