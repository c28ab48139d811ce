/*
 * Registers two pairs of classes, each a list with a version and the entries it holds, and looks
 * up entries by name in the first pair. The pairs are separate types with no conversion between
 * them here.
 */
#include "update/ExternalJSON.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

// Compares names exactly, in list order, so the earliest of several equal names wins. Null entries
// are skipped. Each call walks the list anew, which adds up when many names are looked up.
Ref<Tolvane::ExternalJSONItem> Tolvane::ExternalJSON::getItem(const std::string& Name) const {
    for (const Ref<ExternalJSONItem>& item : External)
        if (item && item->Name == Name) return item;
    return nullptr;
}

void Tolvane::ExternalJSONItem::describe(ClassOf<ExternalJSONItem>& it) {
    it.extends<Object>();
    it.property("Name", &ExternalJSONItem::Name);
    it.property("Crc", &ExternalJSONItem::Crc);
    it.property("SegCrc", &ExternalJSONItem::SegCrc);
    it.property("Size", &ExternalJSONItem::Size);
    it.property("Ver", &ExternalJSONItem::Ver);
    it.property("Path", &ExternalJSONItem::Path);
    it.property("Type", &ExternalJSONItem::Type);
}
DORVO_CLASS(Tolvane::ExternalJSONItem);

void Tolvane::ExternalJSON::describe(ClassOf<ExternalJSON>& it) {
    it.extends<Object>();
    it.operation("getItem", &ExternalJSON::getItem);
    it.property("MaxVersion", &ExternalJSON::MaxVersion);
    it.property("External", &ExternalJSON::External);
}
DORVO_CLASS(Tolvane::ExternalJSON);

// Unlike the item above, this one has a CommonName and no Path, Type or SegCrc.
void ExternalPatchVO::describe(ClassOf<ExternalPatchVO>& it) {
    it.extends<Object>();
    it.property("Name", &ExternalPatchVO::Name);
    it.property("CommonName", &ExternalPatchVO::CommonName);
    it.property("Crc", &ExternalPatchVO::Crc);
    it.property("Size", &ExternalPatchVO::Size);
    it.property("Ver", &ExternalPatchVO::Ver);
}
DORVO_CLASS(ExternalPatchVO);

void ExternalPatchJson::describe(ClassOf<ExternalPatchJson>& it) {
    it.extends<Object>();
    // A number here, but text in Tolvane::ExternalJSON, so the two can't be compared without
    // converting one.
    it.property("MaxVersion", &ExternalPatchJson::MaxVersion);
    it.property("External", &ExternalPatchJson::External);
}
DORVO_CLASS(ExternalPatchJson);

}  // namespace dorvo
