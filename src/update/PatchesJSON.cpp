/*
 * Registers the fields of the patch list's three record types by name, so that `PatchesVO::read`
 * can fill a `PatchesJSON` from parsed text with `json::fill`.
 */
#include "update/PatchesJSON.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

void Tolvane::PatchesJSONItem::describe(ClassOf<PatchesJSONItem>& it) {
    it.extends<Object>();
    it.property("Name", &PatchesJSONItem::Name);
    it.property("Size", &PatchesJSONItem::Size);
    it.property("Crc", &PatchesJSONItem::Crc);
}
DORVO_CLASS(Tolvane::PatchesJSONItem);

void Tolvane::PackagesJSONItem::describe(ClassOf<PackagesJSONItem>& it) {
    // Name, Size and Crc come from this base, so just the two fields that a segmented package adds
    // are registered here.
    it.extends<PatchesJSONItem>();
    it.property("SegCrc", &PackagesJSONItem::SegCrc);
    it.property("ver", &PackagesJSONItem::ver);
}
DORVO_CLASS(Tolvane::PackagesJSONItem);

void Tolvane::PatchesJSON::describe(ClassOf<PatchesJSON>& it) {
    it.extends<Object>();
    it.property("MaxVersion", &PatchesJSON::MaxVersion);
    it.property("Patch", &PatchesJSON::Patch);
    it.property("Package", &PatchesJSON::Package);
}
DORVO_CLASS(Tolvane::PatchesJSON);

}  // namespace dorvo
