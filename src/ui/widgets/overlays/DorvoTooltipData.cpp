/*
 * Makes a plain data object available to scripts, which can construct it and reach its fields as
 * properties. Nothing here checks the values or acts on them. Scripts go by the quoted names, so a
 * member renamed in C++ has to keep its string.
 */
#include "ui/widgets/overlays/DorvoTooltipData.h"

namespace dorvo {

void DorvoTooltipData::describe(ClassOf<DorvoTooltipData>& it) {
    it.extends<Object>();
    it.constructor();
    it.property("dataPID", &DorvoTooltipData::dataPID);
    it.property("data", &DorvoTooltipData::data);
    it.property("tip", &DorvoTooltipData::tip);
    it.property("itemRendererClassLua", &DorvoTooltipData::itemRendererClassLua);
    it.property("tool", &DorvoTooltipData::tool);
    it.property("scrollBar", &DorvoTooltipData::scrollBar);
    it.property("type", &DorvoTooltipData::type);
    it.property("info", &DorvoTooltipData::info);
    it.property("manual", &DorvoTooltipData::manual);
    it.property("fromPos", &DorvoTooltipData::fromPos);
    it.property("widthOffset", &DorvoTooltipData::widthOffset);
    it.property("heightOffset", &DorvoTooltipData::heightOffset);
    it.property("useGlobal", &DorvoTooltipData::useGlobal);
    it.property("target", &DorvoTooltipData::target);
}
DORVO_CLASS(DorvoTooltipData);

}  // namespace dorvo
