#pragma once
#include <deque>
#include <memory>

#include "ui/DorvoComponent.h"
#include "ui/widgets/lists/IItemOwner.h"

namespace dorvo {

class CompGroup;
class DorvoSelectWrapBase;
class ItemTemplate;

/// Base of every list, grid, tab bar and menu. The data stays in the scripts, which hand over only its proxy id and its
/// length. The container gives each of its items the index of an entry, and has the scripts fill it.
///
///     list.itemRendererClassLua = "FriendRow"
///     list:setDataProviderLua(proxyId, #friends)   -- "onCompleteEvent" follows when the items stand
///
/// It takes its children for items at its first use and not at its start, so that scripts can prepare it over several
/// frames.
///
/// Filling an item and every event run scripts, which may dispose of the container or give it another list. Whatever
/// goes on after them first asks whether its list `isCurrent`.
class DorvoContainerComponent : public DorvoComponent, public IItemOwner {
public:
    using Item = Ref<DorvoItemRender>;
    static void describe(ClassOf<DorvoContainerComponent>& it);
    DorvoContainerComponent();
    ~DorvoContainerComponent() override;
    void onStart() override {}

    // The list.
    /// Shows it as soon as the template is there and no item is being dragged.
    void setDataProviderLua(std::int32_t pid, std::int32_t dataLength);
    std::int32_t getDataProviderPID() {
        forceInit();
        return dataProviderPID;
    }
    /// Of the list that it shows.
    std::int32_t entryCount() const { return entryCount_; }
    /// Calls "reflash" of the item that shows an entry. False when none does.
    bool refreshByIndex(std::int32_t dataID);
    /// Fills the items that wait for it, and shows and hides those that have come and gone.
    void onUpdate() override;

    // The items.
    /// Those that show an entry.
    const std::vector<Item>& items() const { return _activeChildren; }
    Item findItem(std::int32_t activeID);
    Item findItemByDataID(std::int32_t dataID);
    std::string getNameByIndex(std::int32_t activeID);
    /// With `bRest` the children of the content take that order too.
    void sortByDataID(bool bRest);
    /// The object whose children they are.
    virtual Ref<SceneObject> getChildContent();
    virtual Ref<ScrollRect> getScrollRectComponent();
    /// The children that it has at the first call, as radio buttons.
    Ref<CompGroup> getAllChildToCompGroup();

    // The selection.
    std::int32_t selectedIndex() const { return _selectedIndex; }
    /// Sends "onChangeEvent". An index behind the last entry is ignored; one below 0 selects none.
    void setSelectedIndex(std::int32_t dataID);
    /// Marks the item of the selected entry, and no other.
    void _laterSelectedIndex();

    // While an item is dragged, none is added, removed or sorted.
    void dragBegin() {
        forceInit();
        _bDraging = true;
    }
    void dragEnd() {
        forceInit();
        _bDraging = false;
    }
    bool isDraging() const { return _bDraging; }
    void putBack(DorvoItemRender& item) override;

    /// It is as large as its items.
    bool autoResize() const { return _autoResize; }
    void setAutoResize(bool resize);

    std::string s_createItemRenderer;  // the path of the items' template
    std::string itemRendererClassLua;  // the script class of the items; without one each has its own bound object
    bool dragItemEnable = false;       // items follow the pointer
    bool initShowAllItem = false;      // so many of its own children show entries from the start:
    std::int32_t initShowDataNum = 0;
    // For the scripts.
    bool renderItemAnimEnable = false;
    std::int32_t renderItemAnimDist = 640, renderItemAnimType = 1;

    static inline bool loadItemRendererAsync = false;

protected:
    void myAwake() override;
    void onEnd() override;

    // What kind of container it is.
    virtual const ClassInfo& itemRendererClass() const;
    virtual std::unique_ptr<DorvoSelectWrapBase> createSelectWarpMode();
    virtual void setLayout() {}
    virtual void restResize();
    /// Its first list fills a few items in each frame, so that a window opens without a stall.
    virtual bool spreadsFirstList() const { return true; }
    virtual void setAllSelectedFalse();
    virtual void setSelect(DorvoItemRender& item);

    // A new list.
    /// The template is there. The children that it has take the first entries.
    virtual void showList();
    virtual void onBeforeSetLuaData() {}
    virtual void onSetLuaData();
    /// Frees all items, and takes the list that was given last for the one that it shows.
    void beginList();
    /// The entries that the scripts still have: a shorter list may be waiting.
    std::int32_t knownEntries() const { return std::min(entryCount_, nextCount_.value_or(entryCount_)); }
    using ListId = std::uint32_t;
    ListId currentList() const { return listId_; }
    bool isCurrent(ListId list) const { return list == listId_ && !hasEnded(); }
    /// A new child, which isn't in use yet. None while there is no template.
    Item copyTemplate();
    /// The items of all children, in use or not.
    std::vector<Item> childItems();

    // Items come and go. They show and hide at the next update.
    bool hasFreeItem() const;
    /// Fills a free item; none when none is free.
    Item addItemImm(std::int32_t dataID);
    void addItemImmByItem(const Item& item, std::int32_t dataID);
    bool removeItem(const Item& item);
    /// Frees the items of all children.
    void removeAllItemData();
    /// Fills an item in use with another entry.
    void updateDataID(const Item& item, std::int32_t dataID);
    /// Forgets the items that the scripts have disposed of.
    void dropEndedItems();

private:
    void fetchTemplate();
    void showFirstEntries();
    std::int32_t firstFrameBudget();
    Item itemOf(SceneObject& child) const;
    Item takeFreeItem();
    void use(const Item& item, std::int32_t dataID);
    void initItemRender(const Item& item, std::int32_t activeID, std::int32_t dataID);
    void setItemDataValue(const Item& item);
    bool refusesWhileDragging(const char* operation) const;

    Ref<ItemTemplate> template_;
    std::unique_ptr<DorvoSelectWrapBase> selectWrap;
    Ref<CompGroup> group;
    std::int32_t dataProviderPID = 0;
    std::int32_t entryCount_ = 0;
    std::optional<std::int32_t> nextCount_;  // of the list that was given last
    ListId listId_ = 0;
    std::int32_t listsGiven_ = 0;  // that weren't empty
    std::int64_t renderFirstDataFrame = 0;
    bool listWaitsForDrop_ = false;

    std::vector<Item> _activeChildren;
    std::deque<Item> _deactiveChildren;
    std::deque<Item> laterRenders;    // in use, and not filled yet
    std::vector<Item> changedItems_;  // to be shown or hidden
    std::int32_t childID = 0;
    std::int32_t _selectedIndex = -1;
    bool _bDraging = false;
    bool _autoResize = false;
};

}  // namespace dorvo
