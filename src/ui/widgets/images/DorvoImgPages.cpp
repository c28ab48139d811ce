/*
 * Turns touch-move events into a page number: waking makes the picture a hit target and subscribes
 * onSlide(), which steps currSelIndex by one and falls back to 0 outside the range of textures.
 */
#include "ui/widgets/images/DorvoImgPages.h"

#include "core/DorvoEventEnum.h"
#include "engine/ui/Graphic.h"
#include "ui/DorvoInputManager.h"

namespace dorvo {

void DorvoImgPages::myAwake() {
    DorvoComponent::myAwake();
    if (picture()) picture()->setHitTarget(true);
    listenerAppEvent(DorvoEventEnum::touchMoveEvent, {this, &DorvoImgPages::onSlide});
}

void DorvoImgPages::onSlide(DorvoEvent& event) {
    using Dir = DorvoInputManager::Dir;
    std::int64_t index = currSelIndex;
    if (event.data.text() == "Right" || event.data.int32() == Dir::Right)
        ++index;
    else if (event.data.text() == "Left" || event.data.int32() == Dir::Left)
        --index;
    // The step is counted in 64 bits, so it can't overflow before this check. Left from page 0
    // gives -1 and ends at 0 again, as does an empty list.
    currSelIndex = index >= 0 && index < std::ssize(textures) ? static_cast<std::int32_t>(index) : 0;
}

void DorvoImgPages::describe(ClassOf<DorvoImgPages>& it) {
    it.extends<DorvoComponent>();
    it.field("isAsset", &DorvoImgPages::isAsset);
    it.field("textures", &DorvoImgPages::textures);
    it.field("currSelIndex", &DorvoImgPages::currSelIndex);
    it.operation("addImage", +[](DorvoImgPages&, Arguments) {});  // its pages come with its template
}
DORVO_CLASS(DorvoImgPages);

}  // namespace dorvo
