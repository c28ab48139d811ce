/*
 * Gives the list tests a small script side and a way to judge what a list shows. The constructor
 * installs Lua hooks that fill items and record events, make builds a list in a scroll view and
 * stores its parts in the fields, and fill gives it entries and lets it settle. showsRightEntries
 * then compares the items in view with the places and texts that the entries ought to have. The
 * fields hold the list made last, so a second make redirects both fill and the check.
 */
#pragma once
#include <set>

#include "engine/ui/controls/ScrollRect.h"
#include "support/UiTest.h"
#include "ui/widgets/lists/DorvoItemRender.h"
#include "ui/widgets/lists/scrolling/DorvoScrollContainerBase.h"

namespace dorvo::testing {

/// The scripts' side of lists: each item's object writes its entry into the item's `data`, counts in `filled`, and then
/// calls `onFill`. `listen(widget, name)` notes events in `heard`.
class ListTest : public UiTest {
protected:
    // Width and height differ, so a mix-up of the two axes shows up as a wrong place.
    static constexpr std::int32_t cellWidth = 100, cellHeight = 80;

    ListTest() {
        // Each item gets a bind name made unique by a counter, and `items` maps that name back to
        // the item when the list calls callBindLua to refill, refresh or select it. Data is
        // written as "pid:entry", so a leftover of an earlier list can be told from the same entry
        // of a new one. It is written before onFill runs, so an error in onFill leaves it correct.
        // Deselecting isn't noted. The final "ready" proves that the whole script ran.
        EXPECT_EQ(lua(R"(
            filled, heard, dropped, onFill = 0, "", "", function() end
            local items, count = {}, 0
            local function fill(item, entry, pid)
                filled, item.data = filled + 1, pid .. ":" .. entry
                onFill(item, entry)
            end
            DorvoLuaHooks, LuaDataProxy = DorvoLuaHooks or {}, LuaDataProxy or {}
            function DorvoLuaHooks.registerItemRendererBehaviour(item, class, entry, window, pid)
                count = count + 1
                item:setBindLua(class .. "_" .. count .. "_ui")
                items[item:getBindLua()] = item
                item:addEventListener("onClickEvent", function() heard = heard .. "click" .. item.dataID .. " " end)
                fill(item, entry, pid)
            end
            function LuaDataProxy.callBindLua(name, operation, a, b)
                if operation == "setValueByIndex" then fill(items[name], a, b) end
                if operation == "reflash" or (operation == "setSelected" and a) then
                    heard = heard .. operation .. items[name].dataID .. " "
                end
            end
            function LuaDataProxy.removeByIdFromCS(pid) dropped = dropped .. pid end
            function listen(widget, name)
                widget:addEventListener(name, function(event) heard = heard .. name .. tostring(event.data) .. " " end)
            end
            return "ready")"),
                  "ready");
    }

    /// A container with its bottom left corner at (0, 100), which the scripts know as `list`.
    template <class T, class View = ScrollRect>
    Ref<T> make(std::int32_t columns, std::int32_t rows) {
        Ref<SceneObject> object = box("list", {0, 100, float(columns * cellWidth), float(rows * cellHeight)});
        content = SceneObject::makeRect("content", object->rectTransform())->rectTransform();
        // Anchors and pivot at the top left make anchoredPosition the scroll offset itself: y
        // grows when scrolling down, x falls when scrolling right.
        content->setAnchorMin({0, 1}), content->setAnchorMax({0, 1}), content->setPivot({0, 1});
        view = object->add<View>();
        view->setContent(content);
        Ref<T> made = object->add<T>();
        made->setViewportCol(columns), made->setViewportRow(rows);
        made->setItemWidth(cellWidth), made->setItemHeight(cellHeight);
        // The line break is part of the path on purpose: lists have to accept stray white space
        // there.
        made->s_createItemRenderer = "component/list/\nitemRenderer";
        made->itemRendererClassLua = "Row";
        list = made;
        give("list", made);
        return made;
    }

    // A different pid makes the new entries distinguishable from those shown before.
    void fill(std::int32_t entries, std::int32_t pid = 1) {
        list->setDataProviderLua(pid, entries);
        settle();
    }
    // Reading empties the record, so a check sees what happened since the last one. filled() works
    // the same way.
    std::string heard() { return lua("local all = heard; heard = ''; return all"); }
    std::string filled() { return lua("local all = filled; filled = 0; return all"); }

    /// Every cell in view has a shown item that was filled with its entry, and no other item lies there.
    ::testing::AssertionResult showsRightEntries() {
        std::set<std::int32_t> seen;
        Vector2 scrolled = content->anchoredPosition() * Vector2(-1, 1);
        // Vertical lists count along rows, horizontal ones down columns. With three to a line,
        // entry 7 lies at (100, 160) in a vertical list and at (200, 80) in a horizontal one. The
        // direction comes from the view, which a list sets when it completes, so the check belongs
        // after that.
        auto cornerOf = [&](std::int32_t entry) {
            std::int32_t columns = list->viewportCol(), rows = list->viewportRow();
            return view->vertical ? Vector2(entry % columns * cellWidth, entry / columns * cellHeight)
                                  : Vector2(entry / rows * cellWidth, entry % rows * cellHeight);
        };
        // A cell that reaches into the view by one unit or less doesn't count, so rounding at an
        // edge neither demands an item nor forbids one.
        auto isInView = [&](Vector2 corner) {
            Vector2 place = corner - scrolled;
            return place.x > 1 - cellWidth && place.x < list->getViewWidth() - 1 && place.y > 1 - cellHeight &&
                   place.y < list->getViewHeight() - 1;
        };
        for (const Ref<DorvoItemRender>& item : content->sceneObject().getBelow<DorvoItemRender>()) {
            Vector3 place = item->getLocalPosition();
            // Hidden items stay active but are moved away from z 0. Item y runs downwards as
            // negative numbers, hence the sign.
            if (place.z != 0 || !isInView({place.x, -place.y})) continue;
            std::string entry = std::to_string(list->getDataProviderPID()) + ":" + std::to_string(item->dataID);
            // The insertion fails for an entry already seen, which catches two items lying in the
            // same cell.
            if (item->data.toText() != entry || Vector2(place.x, -place.y) != cornerOf(item->dataID) ||
                !seen.insert(item->dataID).second)
                return ::testing::AssertionFailure() << entry << " shows " << item->data.toText() << " or is misplaced";
        }
        // The loop above judges the items that exist; this one finds cells in view that have none.
        for (std::int32_t entry = 0; entry < list->entryCount(); ++entry)
            if (isInView(cornerOf(entry)) && !seen.contains(entry))
                return ::testing::AssertionFailure() << "entry " << entry << " is missing";
        return ::testing::AssertionSuccess();
    }

    Ref<DorvoScrollContainerBase> list;
    Ref<ScrollRect> view;
    Ref<RectTransform> content;
};

}  // namespace dorvo::testing
