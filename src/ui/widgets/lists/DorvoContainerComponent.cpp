/*
 * Shows a data list through item renderers and reuses the items already below the container. A new
 * list goes from setDataProviderLua() through fetchTemplate() to showList(), which makes the
 * children free again, takes one per entry while they last, and fills it at once or queues it in
 * laterRenders. Items move between _deactiveChildren and _activeChildren, and initItemRender()
 * records each change so that onUpdate() can show or hide the item afterwards. Filling and hooks
 * can run code that begins another list, so the longer steps compare list ids before they go on.
 */
#include "ui/widgets/lists/DorvoContainerComponent.h"

#include <algorithm>

#include "app/DorvoGame.h"
#include "core/DorvoEventEnum.h"
#include "core/DorvoTimeUtils.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "engine/ui/controls/ScrollRect.h"
#include "engine/ui/layout/ContentSizeFitter.h"
#include "script/DorvoCallLuaFun.h"
#include "script/DorvoCallLuaTool.h"
#include "ui/CompGroup.h"
#include "ui/DorvoUITools.h"
#include "ui/widgets/lists/DorvoItemRender.h"
#include "ui/widgets/lists/DorvoSelectWrapBase.h"
#include "ui/widgets/lists/ItemTemplate.h"

namespace dorvo {
namespace {

using Item = DorvoContainerComponent::Item;

constexpr std::int32_t renderMaxOnce = 5;  // items that a first list fills in a frame

bool isGone(const Item& item) { return !item || item->hasEnded(); }

// The pointer to member lets one search serve both activeID and dataID. Ended items are passed
// over, and no match gives null.
Item firstWith(const std::vector<Item>& items, std::int32_t DorvoItemRender::* number, std::int32_t wanted) {
    auto found =
        std::ranges::find_if(items, [&](const Item& item) { return !isGone(item) && *item.*number == wanted; });
    return found == items.end() ? nullptr : *found;
}

}  // namespace

DorvoContainerComponent::DorvoContainerComponent() = default;
DorvoContainerComponent::~DorvoContainerComponent() = default;

void DorvoContainerComponent::myAwake() {
    DorvoComponent::myAwake();
    beginList();
    // beginList() has just taken over nextCount_. The count goes back to 0 because a given list is
    // shown by showList(), which calls beginList() again; until then only initShowDataNum can
    // provide entries.
    entryCount_ = 0;
    selectWrap = createSelectWarpMode();
    restResize();
    setLayout();
    if (!initShowAllItem) return;
    entryCount_ = std::max(initShowDataNum, 0);
    showFirstEntries();
}

void DorvoContainerComponent::onEnd() {
    // The loop owns the list and the member is already empty, so calls made from here can't change
    // what is being walked.
    for (const Item& item : std::exchange(_activeChildren, {})) {
        if (isGone(item)) continue;
        item->stopTweenAnim();
        if (item->isLifted()) item->Dispose();  // it isn't below the container now
    }
    entryCount_ = childID = 0;
    if (!DorvoGame::quited) {
        if (template_) template_->release();
        // The id is swapped for 0 as it is handed over, so the container no longer refers to the
        // removed data.
        DorvoCallLuaTool::removeByIdFromCS(std::exchange(dataProviderPID, 0));
    }
    DorvoComponent::onEnd();
}

const ClassInfo& DorvoContainerComponent::itemRendererClass() const { return classOf<DorvoItemRender>(); }

Ref<SceneObject> DorvoContainerComponent::getChildContent() {
    forceInit();
    return owner();
}

Ref<ScrollRect> DorvoContainerComponent::getScrollRectComponent() {
    forceInit();
    return nullptr;
}

std::unique_ptr<DorvoSelectWrapBase> DorvoContainerComponent::createSelectWarpMode() {
    return std::make_unique<DorvoSelectWarpNoScoll>(*this);
}

void DorvoContainerComponent::setAutoResize(bool resize) {
    forceInit();
    _autoResize = resize;
    restResize();
}

void DorvoContainerComponent::restResize() {
    using Fit = ContentSizeFitter::Fit;
    Ref<SceneObject> content = getChildContent();
    if (ContentSizeFitter* fitter = content ? content->get<ContentSizeFitter>() : nullptr)
        for (int axis : {0, 1}) fitter->setFit(axis, _autoResize ? Fit::preferred : Fit::unconstrained);
}

// A new list ----------------------------------------------------------------------------------------------------------

void DorvoContainerComponent::setDataProviderLua(std::int32_t pid, std::int32_t dataLength) {
    if (hasEnded()) return;
    dataProviderPID = pid;
    // A negative length counts as an empty list.
    nextCount_ = std::max(dataLength, 0);
    forceInit();
    // Only lists with entries are counted, so an empty one given earlier doesn't use up the
    // gradual filling of the first real list. The frame is noted for firstFrameBudget().
    if (dataLength > 0 && ++listsGiven_ == 1) renderFirstDataFrame = Clock::frame();
    fetchTemplate();
}

void DorvoContainerComponent::fetchTemplate() {
    // A list that arrives during a drag is put off; onUpdate() comes back here once the item is
    // dropped.
    listWaitsForDrop_ = _bDraging;
    if (_bDraging || hasEnded() || !getChildContent()) return;
    std::vector<Item> children = childItems();
    for (const Item& item : children) item->stopTweenAnim();
    // dataProviderPID may already belong to the new list, so items still waiting from the old one
    // must not be filled while the template is being fetched.
    laterRenders.clear();
    if (s_createItemRenderer.empty()) return LogError("DorvoItemRenderLoad Error s_createItemRenderer is empty");
    if (!template_) template_ = create<ItemTemplate>();
    if (!template_->object() && !children.empty()) return LogError("渲染器没有删除");
    template_->fetch(s_createItemRenderer, bindPop.value_or(""), loadItemRendererAsync,
                     {this, &DorvoContainerComponent::showList});
}

void DorvoContainerComponent::showList() {
    // The hook may begin another list, in which case the id no longer matches and this run must
    // leave the newer list alone.
    ListId list = currentList();
    onBeforeSetLuaData();
    if (!isCurrent(list)) return;
    beginList();
    // beginList() raises listId_, so the id has to be taken again for the checks below.
    list = currentList();
    showFirstEntries();
    if (!isCurrent(list)) return;
    trace("setDataProviderLua,", entryCount_, sceneObject().name());
    onSetLuaData();
    if (isCurrent(list)) restResize();
}

void DorvoContainerComponent::onSetLuaData() { sendEvent(DorvoEventEnum::onCompleteEvent); }

void DorvoContainerComponent::beginList() {
    ++listId_;
    entryCount_ = nextCount_.value_or(0);
    removeAllItemData();
}

void DorvoContainerComponent::removeAllItemData() {
    childID = 0;
    _activeChildren.clear();
    _deactiveChildren.clear();
    laterRenders.clear();
    // The free queue is rebuilt in child order, so entry 0 gets the first child. Each item is
    // recorded as changed but not hidden yet: one that is filled again before the next update has
    // a container by then and is shown.
    for (const Item& item : childItems()) {
        initItemRender(item, -1, -1);
        _deactiveChildren.push_back(item);
    }
}

void DorvoContainerComponent::showFirstEntries() {
    ListId list = currentList();
    std::int32_t budget = firstFrameBudget();
    // Filling an item can run a script that begins another list, so the id is checked before each
    // entry.
    for (std::int32_t dataID = 0; isCurrent(list) && dataID < entryCount_; ++dataID) {
        Item item = takeFreeItem();
        // Without a free item the remaining entries get none here.
        if (!item) return;
        use(item, dataID);
        if (dataID < budget)
            setItemDataValue(item);
        else
            laterRenders.push_back(item);
    }
}

/// How many entries are filled at once.
std::int32_t DorvoContainerComponent::firstFrameBudget() {
    // With a Lua class set, the first list is spread only in the frame in which it was given; if
    // its template arrives later, the entries are filled at once.
    bool isFirst = listsGiven_ == 1 && (itemRendererClassLua.empty() || renderFirstDataFrame == Clock::frame());
    if (!isFirst || !spreadsFirstList() || entryCount_ <= renderMaxOnce) return entryCount_;
    // If getDeltaTimeFrame() gives 2, the budget is 3: of 12 entries, 0 to 2 are filled now, and
    // the next two updates fill 5 and 4.
    std::int32_t budget = std::max(0, renderMaxOnce - DorvoTimeUtils::getDeltaTimeFrame());
    trace("grid component init data", Clock::frame(), budget);
    return budget;
}

void DorvoContainerComponent::onUpdate() {
    if (listWaitsForDrop_ && !_bDraging) fetchTemplate();
    for (std::int32_t left = renderMaxOnce; left > 0 && !laterRenders.empty() && !hasEnded(); --left) {
        Item item = laterRenders.front();
        // Taken off the queue before the fill, which may itself change laterRenders.
        laterRenders.pop_front();
        setItemDataValue(item);
        // Recorded again because an earlier update may have hidden the item while it had no
        // container; now that it is filled it has to be shown.
        changedItems_.push_back(item);
    }
    // Changes recorded while showing or hiding go into the emptied member and wait for the next
    // update.
    for (const Item& item : std::exchange(changedItems_, {}))
        if (!hasEnded() && !isGone(item)) item->container() ? item->show() : item->hide();
}

// Items come and go ---------------------------------------------------------------------------------------------------

Item DorvoContainerComponent::itemOf(SceneObject& child) const {
    Ref<Component> item = child.get(itemRendererClass());
    // A child without the renderer component gets one here, so plain children can serve as items
    // too.
    return as<DorvoItemRender>(item ? item : child.add(itemRendererClass()));
}

std::vector<Item> DorvoContainerComponent::childItems() {
    std::vector<Item> all;
    Ref<SceneObject> content = getChildContent();
    // Children that are being destroyed can still be below the content and must not be handed out
    // again.
    for (std::int32_t i = 0; content && i < content->transform().childCount(); ++i)
        if (SceneObject& child = content->transform().child(i)->sceneObject(); !child.isDying())
            all.push_back(itemOf(child));
    return all;
}

Item DorvoContainerComponent::copyTemplate() {
    Ref<SceneObject> content = getChildContent();
    if (!content || !template_ || !template_->object()) return nullptr;
    return itemOf(*DorvoUITools::copyAndAdd(template_->object(), Ref<Transform>(&content->transform())));
}

bool DorvoContainerComponent::refusesWhileDragging(const char* operation) const {
    if (_bDraging) log::information(std::string("<---- draging can not ") + operation + " ---->");
    return _bDraging;
}

void DorvoContainerComponent::dropEndedItems() {
    std::erase_if(_activeChildren, isGone);
    std::erase_if(_deactiveChildren, isGone);
}

bool DorvoContainerComponent::hasFreeItem() const { return !std::ranges::all_of(_deactiveChildren, isGone); }

Item DorvoContainerComponent::takeFreeItem() {
    dropEndedItems();
    // Null means that the container has ended, a drag is going on or no item is free, so callers
    // have to check the result.
    if (hasEnded() || refusesWhileDragging("addItem") || _deactiveChildren.empty()) return nullptr;
    Item item = _deactiveChildren.front();
    _deactiveChildren.pop_front();
    return item;
}

Item DorvoContainerComponent::addItemImm(std::int32_t dataID) {
    Item item = takeFreeItem();
    if (item) addItemImmByItem(item, dataID);
    return item;
}

// The item must already be out of the free queue, as takeFreeItem() leaves it; otherwise it would
// be in both lists.
void DorvoContainerComponent::addItemImmByItem(const Item& item, std::int32_t dataID) {
    use(item, dataID);
    setItemDataValue(item);
}

void DorvoContainerComponent::use(const Item& item, std::int32_t dataID) {
    // Numbers run from 0 for each list and aren't reused within it: after 0, 1 and 2, removing 1
    // makes the next item 3.
    initItemRender(item, childID++, dataID);
    _activeChildren.push_back(item);
}

bool DorvoContainerComponent::removeItem(const Item& item) {
    // The order matters: the item leaves the active list only after the drag check, so a refusal
    // changes nothing. An item that isn't active also gives false.
    if (isGone(item) || refusesWhileDragging("removeItem") || std::erase(_activeChildren, item) == 0) return false;
    initItemRender(item, -1, -1);
    _deactiveChildren.push_back(item);
    return true;
}

void DorvoContainerComponent::updateDataID(const Item& item, std::int32_t dataID) {
    if (isGone(item)) return;
    // The item keeps its activeID and its place among the active items; only the entry it shows
    // changes.
    initItemRender(item, item->activeID, dataID);
    setItemDataValue(item);
}

void DorvoContainerComponent::initItemRender(const Item& item, std::int32_t activeID, std::int32_t dataID) {
    item->setDragEnable(dragItemEnable);
    item->activeID = activeID;
    item->dataID = dataID;
    item->setName(itemRendererClass().name + "|" + std::to_string(dataID));
    // A dataID of -1 marks a free item. Without a container, the next onUpdate() hides it.
    if (dataID == -1) item->setContainer(nullptr);
    // An item still waiting under its old number must not be filled later with the new one by
    // accident of its place in the queue.
    std::erase(laterRenders, item);
    if (std::ranges::find(changedItems_, item) == changedItems_.end()) changedItems_.push_back(item);
}

void DorvoContainerComponent::setItemDataValue(const Item& item) {
    if (hasEnded() || isGone(item)) return;
    std::string window = bindPop.value_or("");
    // Set before the fill, and also what onUpdate() reads to decide that the item is shown, even
    // when its script fails.
    item->setContainer(Ref<DorvoComponent>(this));
    if (!itemRendererClassLua.empty()) item->setFromLua(true);
    if (!window.empty()) item->setBindPop(window);
    if (initShowAllItem) trace("data error _initShowAllItem");
    // An entry that its script can't show is no reason to leave the others empty.
    World::guard("filling an item", this, [&] {
        // An item is registered with the container's Lua class only while it has none of its own;
        // otherwise it just receives the index and the data id.
        if (itemRendererClassLua.empty() || !item->itemRendererClassLua.empty())
            return item->setValueByIndex(item->dataID, dataProviderPID);
        DorvoCallLuaFun::registerItemRendererBehaviour(item, itemRendererClassLua, item->dataID, window,
                                                       dataProviderPID);
    });
}

// Finding and sorting -------------------------------------------------------------------------------------------------

Item DorvoContainerComponent::findItem(std::int32_t activeID) {
    forceInit();
    return firstWith(_activeChildren, &DorvoItemRender::activeID, activeID);
}

Item DorvoContainerComponent::findItemByDataID(std::int32_t dataID) {
    forceInit();
    return firstWith(_activeChildren, &DorvoItemRender::dataID, dataID);
}

std::string DorvoContainerComponent::getNameByIndex(std::int32_t activeID) {
    Item item = findItem(activeID);
    return item ? item->getName() : "";
}

bool DorvoContainerComponent::refreshByIndex(std::int32_t dataID) {
    Item item = findItemByDataID(dataID);
    if (!item) return false;
    item->callBindLuaFun("reflash");
    return true;
}

void DorvoContainerComponent::sortByDataID(bool bRest) {
    forceInit();
    if (hasEnded() || refusesWhileDragging("sortByPosID")) return;
    // The sort reads dataID through each reference, so null and ended items have to go first.
    dropEndedItems();
    std::ranges::stable_sort(_activeChildren, {}, [](const Item& item) { return item->dataID; });
    Ref<SceneObject> content = bRest ? getChildContent() : nullptr;
    if (!content) return;
    // Walks a copy, because moving an item to another parent may run code that changes the active
    // list.
    for (const Item& item : std::vector(_activeChildren)) {
        item->transform().setParent(Ref<Transform>(&content->transform()), true);
        // Moving each to the end in turn leaves the children in sorted order: dataIDs 2, 0, 1
        // become 0, 1, 2, after any children that aren't active.
        item->transform().moveToLast();
    }
}

// Sorting puts every active item below the content again, the returned one included, so the item
// itself isn't needed. It is refused while _bDraging is set, so the drag must be over by then.
void DorvoContainerComponent::putBack(DorvoItemRender&) { sortByDataID(true); }

Ref<CompGroup> DorvoContainerComponent::getAllChildToCompGroup() {
    forceInit();
    // Only the first call gathers the children; later ones return the same group.
    if (group || hasEnded()) return group;
    group = create<CompGroup>();
    for (const Item& item : childItems()) group->add(item);
    return group;
}

// The selection -------------------------------------------------------------------------------------------------------

void DorvoContainerComponent::setSelectedIndex(std::int32_t dataID) {
    forceInit();
    // With three entries, 2 is accepted and 3 is ignored. Negative numbers pass.
    if (hasEnded() || dataID >= entryCount_) return;
    // Stored first, since the wrap's setSelectedIndex() takes no number and _laterSelectedIndex()
    // reads this member.
    _selectedIndex = dataID;
    if (selectWrap) selectWrap->setSelectedIndex();
    sendEvent(DorvoEventEnum::onChangeEvent, dataID);
}

void DorvoContainerComponent::_laterSelectedIndex() {
    forceInit();
    setAllSelectedFalse();
    if (Item item = findItemByDataID(_selectedIndex))
        setSelect(*item);
    else
        LogWarning("not select item", _selectedIndex);
}

void DorvoContainerComponent::setAllSelectedFalse() {
    // A copy again, as setSelected() may lead to changes in the active list.
    for (const Item& item : std::vector(_activeChildren))
        if (!isGone(item)) item->setSelected(false);
}

void DorvoContainerComponent::setSelect(DorvoItemRender& item) { item.setSelected(true); }

void DorvoContainerComponent::describe(ClassOf<DorvoContainerComponent>& it) {
    using Self = DorvoContainerComponent;
    it.extends<DorvoComponent>();
    it.operation("setDataProviderLua", &Self::setDataProviderLua);
    it.operation("getDataProviderPID", &Self::getDataProviderPID);
    it.operation("refreshByIndex", &Self::refreshByIndex);
    it.operation("simulationAddData", &Self::forceInit);
    it.operation("onUpdate", &Self::onUpdate);
    it.operation("findItem", &Self::findItem);
    it.operation("findItemByDataID", &Self::findItemByDataID);
    it.operation("getNameByIndex", &Self::getNameByIndex);
    it.operation("sortByDataID", &Self::sortByDataID);
    it.operation("getChildContent", &Self::getChildContent);
    it.operation("getScrollRectComponent", &Self::getScrollRectComponent);
    it.operation("getAllChildToCompGroup", &Self::getAllChildToCompGroup);
    it.operation("_laterSelectedIndex", &Self::_laterSelectedIndex);
    it.operation("dragBegin", &Self::dragBegin);
    it.operation("dragEnd", &Self::dragEnd);
    it.operation("isDraging", &Self::isDraging);

    // Properties with a setter run its effects, so writing selectedIndex sends the change event.
    // The _autoResize field below is written directly and reaches the fitter with the next
    // restResize().
    it.property("selectedIndex", &Self::selectedIndex, &Self::setSelectedIndex);
    it.property("autoResize", &Self::autoResize, &Self::setAutoResize);
    it.property("dragItemEnable", &Self::dragItemEnable);
    it.property("initShowAllItem", &Self::initShowAllItem);
    it.property("renderItemAnimEnable", &Self::renderItemAnimEnable);
    it.field("s_createItemRenderer", &Self::s_createItemRenderer);
    it.field("itemRendererClassLua", &Self::itemRendererClassLua);
    it.field("_autoResize", &Self::_autoResize);
    it.field("_dragItemEnable", &Self::dragItemEnable);
    it.field("_initShowAllItem", &Self::initShowAllItem);
    it.field("initShowDataNum", &Self::initShowDataNum);
    it.field("_renderItemAnimEnable", &Self::renderItemAnimEnable);
    it.field("renderItemAnimDist", &Self::renderItemAnimDist);
    it.field("renderItemAnimType", &Self::renderItemAnimType);
    it.variable("loadItemRendererAsync", &loadItemRendererAsync);
    it.holds(&Self::template_, &Self::group, &Self::_activeChildren, &Self::_deactiveChildren, &Self::laterRenders,
             &Self::changedItems_);
}
DORVO_CLASS(DorvoContainerComponent);

}  // namespace dorvo
