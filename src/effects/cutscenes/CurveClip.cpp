/*
 * Fills the clips of a cut-scene with their time span and curve texts, and lets scripts read them.
 * The keys stay text here; ObjectCurve parses them when it loads a clip.
 */
#include "effects/cutscenes/CurveClip.h"

#include <pugixml.hpp>

namespace dorvo {

void CurveClip::setSegmentTime(float start, float end) {
    _startTime = start;
    _endTime = end;
}

// Sets the times anew but appends the curves, so a second call on the same clip keeps those of the
// first.
void VYData::ParseXml(const std::string& element) {
    pugi::xml_document document;
    if (!document.load_buffer(element.data(), element.size()))
        throw FormatError("a camera clip must be an XML element");
    pugi::xml_node clip = document.document_element();
    setSegmentTime(clip.attribute("start").as_float(), clip.attribute("end").as_float());
    // Text and comments between the elements are passed over. A missing "type" reads as 0, which
    // is localPosX.
    for (pugi::xml_node curve : clip.children())
        if (curve.type() == pugi::node_element)
            _curveDataList.push_back(
                {static_cast<CurveEnum>(curve.attribute("type").as_int()), curve.attribute("value").value()});
}

void CurveClip::describe(ClassOf<CurveClip>& it) {
    it.extends<Object>();
    it.operation("setSegmentTime", &CurveClip::setSegmentTime);
    it.operation("checkInSegment", &CurveClip::checkInSegment);
    it.operation("getStartTime", &CurveClip::getStartTime);
    it.operation("getEndTime", &CurveClip::getEndTime);
}
DORVO_CLASS(CurveClip);

void VYData::describe(ClassOf<VYData>& it) {
    it.extends<CurveClip>();
    it.constructor<std::int32_t, std::int32_t>();
    it.operation("getCurveType", &VYData::getCurveType);
    it.operation("getCurveData", &VYData::getCurveData);
    it.operation("ParseXml", &VYData::ParseXml);
}
DORVO_CLASS(VYData);

}  // namespace dorvo
