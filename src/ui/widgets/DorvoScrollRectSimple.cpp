#include "ui/widgets/DorvoScrollRectSimple.h"

#include "engine/object/ClassOf.h"
#include "engine/time/Clock.h"
#include "ui/widgets/DorvoScrollRect.h"

namespace dorvo {

void DorvoScrollRectSimple::onCreated() { firstFrame_ = Clock::frame(); }

void DorvoScrollRectSimple::onLateUpdate() {
    if (Clock::frame() - firstFrame_ > DorvoScrollRect::quietFrames) ScrollRect::onLateUpdate();
}

void DorvoScrollRectSimple::describe(ClassOf<DorvoScrollRectSimple>& it) { it.extends<ScrollRect>(); }
DORVO_CLASS(DorvoScrollRectSimple);

}  // namespace dorvo
