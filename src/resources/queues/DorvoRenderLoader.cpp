/*
 * Lets the widgets of a group load one at a time. start() goes back to the beginning, startNext()
 * looks for the next usable member, listens for its end and starts it, and that event leads back
 * to startNext(). `current` and `currentIndex` mark the place in `loaders`, so whatever changes
 * the list has to keep them in step.
 */
#include "resources/queues/DorvoRenderLoader.h"

#include <algorithm>

#include "base/ToolUtils.h"
#include "core/DorvoEventEnum.h"
#include "core/DorvoTimeUtils.h"
#include "ui/DorvoComponent.h"

namespace dorvo {
namespace {

constexpr std::int32_t framesBetweenStarts = 5;  // sooner than that, a script is starting it in a loop

/// None when it is gone.
Ref<DorvoComponent> widgetOf(const Ref<IDorvoRenderLoader>& member) {
    Ref<DorvoComponent> widget = as<DorvoComponent>(member);
    return widget && !widget->isDispose ? widget : nullptr;
}

}  // namespace

void DorvoRenderLoader::add(const Ref<IDorvoRenderLoader>& member) {
    if (widgetOf(member) && std::ranges::count(loaders, member) == 0) loaders.push_back(member);
}

void DorvoRenderLoader::remove(const Ref<IDorvoRenderLoader>& member) {
    auto place = std::ranges::find(loaders, member.object(), &Ref<IDorvoRenderLoader>::object);
    if (place == loaders.end()) return;
    // Held here because erase() drops the list's own reference and invalidates `place`.
    const Ref<IDorvoRenderLoader> leaving = *place;
    // With currentIndex 2, taking out place 1 moves the loading member from 2 to 1, and the index
    // follows it.
    if (place - loaders.begin() <= currentIndex) --currentIndex;  // or the next would be passed over
    loaders.erase(place);
    if (leaving && leaving == current) leaving->removeLoadInQueue();
}

void DorvoRenderLoader::start() {
    if (!ToolUtils::isRelease()) {
        const std::int32_t now = DorvoTimeUtils::frameCount(), last = std::exchange(reflashDataTime_, now);
        // After a start in frame 100, one in frame 105 is reported and one in 106 isn't. A `last`
        // of 0 means there was none before. The run goes ahead either way.
        if (last > 0 && now - last <= framesBetweenStarts) DorvoDebug::LogError("DorvoRenderLoader too much", group);
    }
    DorvoDebug::loadLog("start group queue", group);
    currentIndex = -1;
    haveRunned = true;
    startNext();
}

void DorvoRenderLoader::startNext() {
    current = nullptr;
    while (++currentIndex < std::ssize(loaders)) {
        const Ref<DorvoComponent> widget = widgetOf(loaders[currentIndex]);
        if (!widget || widget->loadGroup.empty()) continue;
        // Set before the start, as a load that ended within that call would come back here and
        // move on.
        current = loaders[currentIndex];
        widget->addEventListener(DorvoEventEnum::onCompleteEvent, {this, &DorvoRenderLoader::onLoadEnd});
        return current->startLoadInQueue();
    }
}

void DorvoRenderLoader::stop() {
    for (const Ref<IDorvoRenderLoader>& member : loaders)
        if (Ref<DorvoComponent> widget = widgetOf(member))
            widget->removeEventListener(DorvoEventEnum::onCompleteEvent, {this, &DorvoRenderLoader::onLoadEnd});
    current = nullptr;
    currentIndex = -1;
}

void DorvoRenderLoader::Dispose() {
    // stop() empties `current`, so the member to be told is kept here.
    const Ref<IDorvoRenderLoader> loading = current;
    stop();  // first, or the end of that load would start the next
    loaders.clear();
    if (loading) loading->removeLoadInQueue();
}

void DorvoRenderLoader::describe(ClassOf<DorvoRenderLoader>& it) {
    it.extends<Object>();
    it.holds(&DorvoRenderLoader::loaders, &DorvoRenderLoader::current);
}
DORVO_CLASS(DorvoRenderLoader);

}  // namespace dorvo
