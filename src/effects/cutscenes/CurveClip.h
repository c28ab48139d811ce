#pragma once
#include <vector>

#include "engine/object/ClassOf.h"

namespace dorvo {

enum class CurveEnum { localPosX, localPosY, localPosZ, eulerX, eulerY, eulerZ, fov = 12 };

/// One curve as a text: keys separated by ";", each of time, value, the tangents before and behind it, and a mode,
/// separated by ",". A tangent "i" makes a step.
struct CurveDataStruct {
    CurveEnum curveEnum;
    std::string curveData;
};

/// A stretch of a cut-scene's time line, with the curves that hold there.
class CurveClip : public Object {
public:
    static void describe(ClassOf<CurveClip>& it);

    void setSegmentTime(float start, float end);
    /// Its end belongs to the next.
    bool checkInSegment(float time) const { return _startTime <= time && time < _endTime; }
    float getStartTime() const { return _startTime; }
    float getEndTime() const { return _endTime; }

    std::int32_t _originalId = 0;
    std::vector<CurveDataStruct> _curveDataList;

private:
    float _startTime = 0, _endTime = 0;
};
using ModelData = CurveClip;

/// A clip of the camera.
class VYData : public CurveClip {
public:
    static void describe(ClassOf<VYData>& it);
    explicit VYData(std::int32_t curveType = 0, std::int32_t originalId = 0) : _curveType(curveType) {
        _originalId = originalId;
    }

    std::int32_t getCurveType() const { return _curveType; }
    const std::string& getCurveData() const { return _curveData; }
    /// From the text of an element with "start" and "end", whose children have "type" and "value".
    void ParseXml(const std::string& element);

    std::int32_t _curveType;
    std::string _curveData;
};

}  // namespace dorvo
