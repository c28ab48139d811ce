/*
 * Collects lines, cleaned one by one, into a single string and shows it as the content's text,
 * rebuilding after each batch or clear.
 */
#include "ui/widgets/DorvoTextList.h"

#include "engine/object/ClassOf.h"
#include "engine/ui/Text.h"
#include "ui/GuiTools.h"

namespace dorvo {

void DorvoTextList::appendList(const std::vector<std::string>& lines) {
    for (const std::string& line : lines) {
        // The test is for a value, not for characters: after an empty first line, "a" gives a line
        // break and then "a".
        if (joined_)
            *joined_ += '\n';
        else
            joined_.emplace();
        *joined_ += GuiTools::replaceIllegalText(line);
    }
    // One rebuild serves the whole batch, and an empty batch changes nothing.
    if (!lines.empty()) build();
}

void DorvoTextList::clear() {
    joined_.reset();
    build();
}

void DorvoTextList::build() {
    if (Ref<Text> label = contentText()) label->setText(joined_.value_or(""));
}

void DorvoTextList::describe(ClassOf<DorvoTextList>& it) {
    it.extends<DorvoScrollView>();
    it.operation("onStart", &DorvoTextList::onStart);
    it.operation(
        "appendText",
        +[](DorvoTextList& self, std::optional<std::string> line) { self.appendText(line.value_or("")); });
    it.operation("appendList", &DorvoTextList::appendList);
    it.operation("clear", &DorvoTextList::clear);
}
DORVO_CLASS(DorvoTextList);

}  // namespace dorvo
