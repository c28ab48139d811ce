/*
 * Fills the error window once from its request and wires its button to close it; without a request
 * it does neither.
 */
#include "ui/popups/GameErrorPopwin.h"

#include "core/DorvoEventEnum.h"
#include "engine/object/ClassOf.h"
#include "ui/widgets/DorvoButton.h"
#include "ui/widgets/DorvoTextArea.h"

namespace dorvo {

void GameErrorPopwin::onStart() {
    if (!popData) return;
    const std::string rule = std::string(35, '-') + "\n";
    auto textOf = [](const Value& value) { return value.isNone() ? "" : value.toText(); };
    // Each part follows a line of 35 dashes, and a value that is none leaves its part blank
    // instead of printing a placeholder.
    if (text()) text()->appendText(rule + textOf(popData->data) + "\n" + rule + textOf(popData->data2));
    if (!btn()) return;
    btn()->addEventListener(DorvoEventEnum::onClickEvent, {this, &GameErrorPopwin::onClick});
    btn()->callMouseEvent();  // the error may have come before the render queue has a budget
}

void GameErrorPopwin::onClick(DorvoEvent&) { closePopupwin(popData->popSign()); }

void GameErrorPopwin::describe(ClassOf<GameErrorPopwin>& it) { it.extends<DorvoPopupwin>(); }
DORVO_CLASS(GameErrorPopwin);

}  // namespace dorvo
