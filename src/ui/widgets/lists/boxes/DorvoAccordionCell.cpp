/*
 * Opens and closes one cell and keeps its header, arrow and content in step with isExpand. A click
 * goes through toggle, which may first close the other cells, and then through setExpand, which
 * scripts and the accordion also call directly. setExpand stores the state, has showState draw it
 * and at last reports it to the accordion. Before either acts, joinAccordion makes sure that acc
 * and index have been filled in.
 */
#include "ui/widgets/lists/boxes/DorvoAccordionCell.h"

#include <cmath>

#include "core/DorvoEventEnum.h"
#include "engine/ui/Text.h"
#include "engine/ui/layout/LayoutElement.h"
#include "ui/widgets/DorvoButton.h"
#include "ui/widgets/lists/boxes/DorvoAccordion.h"

namespace dorvo {

void DorvoAccordionCell::myAwake() {
    DorvoComponent::myAwake();
    if (button()) {
        button()->addEventListener(DorvoEventEnum::onClickEvent, {this, &DorvoAccordionCell::_onClickHandle});
        // A template may name a header that stands elsewhere.
        Ref<Transform> text = button()->transform().find("Text"), arrow = button()->transform().find("Image");
        if (text && !title.known()) title = Ref<Text>(text->sceneObject().get<Text>());
        if (arrow) objSprArrow = arrow->owner();
    }
    if (!content()) return;
    contentHeight = content()->wantedSize(1).flexible;
    content()->sceneObject().setActive(isExpand);
}

void DorvoAccordionCell::setIndex(std::int32_t place) {
    forceInit();
    index = place;
}

void DorvoAccordionCell::setLabel(const std::string& label) {
    if (title()) title()->setText(label);
}

void DorvoAccordionCell::setNormalColor(Color32 color) {
    _normalColor = color;
    if (title()) title()->setColor(color);
}

/// Nobody may have used the accordion before its cell is.
void DorvoAccordionCell::joinAccordion() {
    // The accordion's myAwake is what sets acc, index and showType here, so forcing it is enough.
    // A cell that has its accordion, or whose parent is none, skips this and works alone.
    Ref<Transform> parent = acc || hasEnded() ? nullptr : transform().parent();
    if (auto* accordion = parent ? parent->sceneObject().get<DorvoAccordion>() : nullptr) accordion->forceInit();
}

void DorvoAccordionCell::toggle() {
    joinAccordion();
    // The others close first, so their shrink events come before this cell's own event: with cell
    // 0 open, a click on cell 2 reports 0 as shrunk and then 2 as opened. Cells that are closed
    // already return early and send nothing.
    if (acc && acc->isTogether) acc->setOtherExpand(false, Ref<DorvoAccordionCell>(this));
    setExpand(!isExpand);
}

void DorvoAccordionCell::setExpand(bool open) {
    forceInit();
    joinAccordion();
    // The order counts: an ended cell keeps its state, while one with a content height such as
    // 0.6, cut to 0, does store the new state but shows and sends nothing.
    if (hasEnded() || std::exchange(isExpand, open) == open || std::trunc(contentHeight) == 0) return;
    showState();
    // Sent last, so that listeners find the cell already drawn in its new state.
    if (acc) open ? acc->sendAccordionEvent(index) : acc->sendAccordionShrinkEvent(index);
}

void DorvoAccordionCell::showState() {
    if (button()) button()->setSelected(isExpand);
    // The header of an open cell must go on taking clicks, as the next one closes it.
    if (button() && isExpand) button()->setEnabled(true);
    if (content()) content()->sceneObject().setActive(isExpand);
    if (content() && isExpand) content()->setPreferredSize(1, std::trunc(contentHeight));
    if (title()) title()->setColor(isExpand ? selectColor : _normalColor);
    if (objSprArrow())
        objSprArrow()->transform().setLocalEulerAngles({0, 0, !isExpand ? 0 : showType == 0 ? -90 : -180});
}

void DorvoAccordionCell::describe(ClassOf<DorvoAccordionCell>& it) {
    using Self = DorvoAccordionCell;
    it.extends<DorvoComponent>();
    it.operation("setExpand", &Self::setExpand);
    it.operation("setLabel", &Self::setLabel);
    it.operation("_onClickHandle", +[](Self& self, std::optional<Value>) { self.toggle(); });
    it.property("acc", &Self::acc);
    it.property("index", &Self::index);
    // Reaches the same number as `index`, but setting it goes through setIndex, which initializes
    // the cell first.
    it.property("Index", +[](Self& self) { return self.index; }, &Self::setIndex);
    it.property("normalColor", &Self::normalColor, &Self::setNormalColor);
    it.field("_normalColor", &Self::_normalColor);
    it.field("selectColor", &Self::selectColor);
    it.field("isExpand", &Self::isExpand);
    it.field("contentHeight", &Self::contentHeight);
    it.field("showType", &Self::showType);
    it.field("button", &Self::button);
    it.field("title", &Self::title);
}
DORVO_CLASS(DorvoAccordionCell);

}  // namespace dorvo
