/*
 * Ties the pointer events of a widget to three virtual handlers, which subclasses override to
 * react to a press, a release and a drag. Nothing is heard until a subclass asks for it.
 */
#include "scene/models/DorvoShowCompBase.h"

namespace dorvo {

void DorvoShowCompBase::_createEventDownUpOut() {
    _addCallback(EventKind::down, {this, &DorvoShowCompBase::onPress});
    _addCallback(EventKind::up, {this, &DorvoShowCompBase::onRelease});
    _addCallback(EventKind::drag, {this, &DorvoShowCompBase::onMouseMove});
}

void DorvoShowCompBase::_removeEventDownUpOut() {
    _removeCallback({this, &DorvoShowCompBase::onPress});
    _removeCallback({this, &DorvoShowCompBase::onRelease});
    _removeCallback({this, &DorvoShowCompBase::onMouseMove});
}

// The callbacks point at this object, so they are taken off before the base class ends.
void DorvoShowCompBase::onEnd() {
    _removeEventDownUpOut();
    DorvoComponent::onEnd();
}

void DorvoShowCompBase::describe(ClassOf<DorvoShowCompBase>& it) { it.extends<DorvoComponent>(); }
DORVO_CLASS(DorvoShowCompBase);

}  // namespace dorvo
