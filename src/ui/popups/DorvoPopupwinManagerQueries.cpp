/*
 * Answers questions about the pop-ups by scanning the manager's lists afresh on each call and
 * changing nothing. The searches by key, id, class, start time and order go through `greatest`,
 * which gives each open window a rank and takes 0 to mean that it doesn't count; `newest` turns a
 * yes-or-no test into such a rank. Questions about requests that still load read the pending list,
 * and those about masks read the layers, whose masks may not exist yet.
 */
#include <algorithm>

#include "ui/popups/DorvoPopupwin.h"
#include "ui/popups/DorvoPopupwinManager.h"

namespace dorvo {

/// The first of those with the greatest rank above 0.
template <class Rank>
Ref<DorvoPopupwin> DorvoPopupwinManager::greatest(Rank rank) const {
    // Of equal ranks `max_element` keeps the first, so ranks 0, 1, 1 give the second window.
    auto best = std::ranges::max_element(open_, {}, rank);
    // An empty list gives the end, which has to be ruled out before the rank is read.
    return best != open_.end() && rank(*best) > 0 ? best->window : nullptr;
}

template <class Test>
Ref<DorvoPopupwin> DorvoPopupwinManager::newest(Test test) const {
    // A window that fails the test ranks 0, one that passes ranks by its start time: if the first
    // of 90, 70, 70 fails, the second wins. A passing window needs its `popData`, which is read
    // unchecked, and stays unfound with a start time of 0.
    return greatest([&](const Open& open) { return test(*open.window) ? open.window->popData->startTime : 0; });
}

Ref<DorvoPopupwin> DorvoPopupwinManager::getPopupwin(const std::string& sign) const {
    // With ranks of just 1 and 0 the greatest is simply the first match.
    return greatest([&](const Open& open) { return int(open.key == sign); });
}
Ref<DorvoPopupwin> DorvoPopupwinManager::getPopwinByPopId(std::int32_t id) const {
    return greatest([&](const Open& open) { return int(open.id == id); });
}
Ref<DorvoPopupwin> DorvoPopupwinManager::getPopwinByPopCls(const std::string& popCls) const {
    return greatest([&](const Open& open) { return int(open.popCls == popCls); });
}

Ref<DorvoPopupwin> DorvoPopupwinManager::getNewestOpenPopwin() const {
    return newest([](const DorvoPopupwin&) { return true; });
}
Ref<DorvoPopupwin> DorvoPopupwinManager::getNewestOpenModelPopwin() const {
    // A modal window with `have3DScene` is passed over; `commHave3DScene` alone doesn't exclude
    // one.
    return newest([](const DorvoPopupwin& window) { return window.isModel && !window.have3DScene; });
}
Ref<DorvoPopupwin> DorvoPopupwinManager::getNewestOpenHave3DPopwin() const {
    return newest([](const DorvoPopupwin& window) { return window.have3DScene || window.commHave3DScene; });
}
Ref<DorvoPopupwin> DorvoPopupwinManager::getNewestOpenFullscrrenPopwin() const {
    return newest([](const DorvoPopupwin& window) { return window.isFullscreen; });
}
Ref<DorvoPopupwin> DorvoPopupwinManager::getNewestOpenHideScenePopwin() const {
    return newest([](const DorvoPopupwin& window) { return window.hideScene; });
}

Ref<DorvoPopupwin> DorvoPopupwinManager::getMaxConfirmPopId() const {
    // Ranks by id instead of start time, so the order of loading doesn't matter. Dialogs 7 and 9
    // beside an ordinary window 12 rank 7, 9 and 0, which gives 9.
    return greatest([](const Open& open) { return open.window->isConfirm ? open.id : 0; });
}

Ref<DorvoPopupwin> DorvoPopupwinManager::getModelPopWin() const {
    // Searches from the back, so the last opened wins whatever its start time. A window under an
    // inactive parent doesn't count.
    auto last = std::find_if(open_.rbegin(), open_.rend(), [](const Open& open) {
        return open.window->isModel && open.window->sceneObject().isActiveInHierarchy();
    });
    return last == open_.rend() ? nullptr : last->window;
}

Ref<DorvoPopupwin> DorvoPopupwinManager::getMaxSortPopwins() const {
    // Dialogs compete here too. A window whose panel stands at 0 or below isn't returned, even if
    // it is the only one.
    return greatest([](const Open& open) { return open.window->panel()->sortingOrder; });
}

bool DorvoPopupwinManager::isOpen(const DorvoPopupwin& window) const {
    // Compares the objects themselves, so another window under the same key isn't mistaken for
    // this one.
    return std::ranges::any_of(open_, [&](const Open& open) { return open.window.behind() == &window; });
}

bool DorvoPopupwinManager::isPendingById(std::int32_t id) const {
    return std::ranges::any_of(pending_, [&](const Pending& pending) { return pending.id == id; });
}

bool DorvoPopupwinManager::isPending(const std::string& sign) const {
    return std::ranges::count(pending_, sign, &Pending::key) > 0;
}

bool DorvoPopupwinManager::checkOpenPopwin(const std::string& sign) const {
    Ref<DorvoPopupwin> window = getPopupwin(sign);
    return window && window->sceneObject().isActiveInHierarchy();
}

bool DorvoPopupwinManager::getMaxSortPopIsFullscreen() const {
    Ref<DorvoPopupwin> window = getMaxSortPopwins();
    return window && window->isFullscreen;
}

bool DorvoPopupwinManager::have3DScenePop() const {
    return std::ranges::any_of(open_, [](const Open& open) { return open.window->have3DScene; });
}

bool DorvoPopupwinManager::isDialogInView() const {
    return std::ranges::any_of(open_,
                               [](const Open& open) { return open.window->isConfirm && open.window->isInView(); });
}

std::int32_t DorvoPopupwinManager::getMaxOrderOpenPopwin() const {
    // Stays 0 when no ordinary window is open, which gives the numbering a base to start from.
    std::int32_t order = 0;
    for (const Open& open : open_)
        if (!open.window->isConfirm) order = std::max(order, open.window->sortingOrder);
    return order;
}

std::int32_t DorvoPopupwinManager::getNoConfirmPopTotal() const {
    return std::ranges::count_if(open_, [](const Open& open) { return !open.window->isConfirm; });
}

std::int32_t DorvoPopupwinManager::getPendingTotal() const {
    return std::ranges::count(pending_, false, &Pending::isConfirm);
}

std::int32_t DorvoPopupwinManager::getFullscreenPopTotal() const {
    return std::ranges::count_if(open_, [](const Open& open) { return open.window->isFullscreen; });
}

bool DorvoPopupwinManager::getTextureVisbile() const {
    // Before the containers are built the masks are null and count as hidden.
    for (const PopupLayers::Layer* layer : {&layers_.windows, &layers_.tools, &layers_.dialogs})
        if (layer->mask && layer->mask->sceneObject().isActive()) return true;
    return false;
}

bool DorvoPopupwinManager::checkModelShow() const { return layers_.windows.mask && layers_.windows.mask->isShow(); }

}  // namespace dorvo
