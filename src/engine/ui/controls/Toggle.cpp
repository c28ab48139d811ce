/*
 * Keeps an on/off value, shows it through the alpha of a mark and switches off the others of its
 * group. Click and submit go through `flip` to `setOn`, which stores and shows the value, switches
 * off the others and tells its own listeners last. The group lists its toggles as plain pointers,
 * so a toggle must take itself out through `leaveGroup` before it is gone.
 */
#include "engine/ui/controls/Toggle.h"

#include "engine/object/ClassOf.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/controls/ToggleGroup.h"

namespace dorvo {

Toggle::~Toggle() { leaveGroup(); }

void Toggle::setOn(bool on) {
    if (on == on_) return;
    // Stored before the others go off, so their listeners already find this one on. With A on,
    // `setOn(true)` on B stores B, then A raises false, then B raises true.
    setOnQuietly(on);
    if (on && group_)
        for (const Ref<Toggle>& other : group_->toggles())
            if (other && other.get() != this) other->setOn(false);
    onValueChanged_->raise(on);
}

void Toggle::setOnQuietly(bool on) {
    on_ = on;
    if (mark_) mark_->canvasRenderer().setTint({1, 1, 1, on ? 1.0f : 0.0f});
}

void Toggle::setMark(const Ref<Graphic>& mark) {
    mark_ = mark;
    setOnQuietly(on_);
}

void Toggle::setGroup(const Ref<ToggleGroup>& group) {
    if (group.behind() == group_.behind()) return;
    leaveGroup();
    if (!group || isDestroyed()) return;
    group_ = group;
    group_->toggles_.push_back(this);
}
void Toggle::leaveGroup() {
    if (ToggleGroup* group = group_.behind()) std::erase(group->toggles_, this);
    group_ = nullptr;
}

void Toggle::onEnabled() {
    Selectable::onEnabled();
    setOnQuietly(on_);
}
void Toggle::dropListeners() {
    onValueChanged_->clear();
    leaveGroup();
}

bool Toggle::handles(EventKind kind) const {
    return kind == EventKind::click || kind == EventKind::submit || Selectable::handles(kind);
}

void Toggle::flip() {
    // A click on the one that is on does nothing in a group without `allowsOff`, or the group
    // could end up with none on.
    if (isInteractable() && !(on_ && group_ && !group_->allowsOff)) setOn(!on_);
}

void Toggle::describe(ClassOf<Toggle>& it) {
    it.extends<Selectable>();
    it.field("graphic", &Toggle::mark, &Toggle::setMark);
    it.field("group", &Toggle::group, &Toggle::setGroup);
    it.field("isOn", &Toggle::isOn, &Toggle::setOn);
    it.property("onValueChanged", +[](Toggle& self) { return self.onValueChanged_; });
}
DORVO_CLASS(Toggle);

}  // namespace dorvo
