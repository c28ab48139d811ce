#pragma once
#include "engine/object/ClassOf.h"

// The JSON files of shaped faces. Their keys are the fields, in this order.
namespace dorvo {

/// How far a slider moves one bone: one number for each axis.
struct RolePinchBoneInfo : Object {
    static void describe(ClassOf<RolePinchBoneInfo>& it);
    std::string path;
    std::vector<std::string> axis;
    std::vector<float> minValue, maxValue, defaultValue;
};

/// One detail of a region, such as the corners of the mouth.
struct RolePinchFaceInfo : Object {
    static void describe(ClassOf<RolePinchFaceInfo>& it);
    std::string index, partDetailName, desNames, control;
    std::vector<std::string> bonePaths;
    std::vector<Ref<RolePinchBoneInfo>> boneInfos;
};

/// The file of a region of the face.
struct RolePinchFaceInfoList : Object {
    static void describe(ClassOf<RolePinchFaceInfoList>& it);
    std::string partName, animationName;
    std::vector<std::string> bonePathsInAll, partDetailNames, partIconNames;
    std::vector<Ref<RolePinchFaceInfo>> list;
};

/// Numbers the bones of all regions. One that two regions move has two numbers.
struct HeadBonePathList : Object {
    static void describe(ClassOf<HeadBonePathList>& it);
    std::vector<std::string> path;
};

struct ScaleInfo : Object {
    static void describe(ClassOf<ScaleInfo>& it);
    float x = 0, y = 0, z = 0;
};

struct PositionInfo : Object {
    static void describe(ClassOf<PositionInfo>& it);
    float x = 0, y = 0, z = 0;
};

/// Hue, saturation, value, and one more.
struct HSVInfo : Object {
    static void describe(ClassOf<HSVInfo>& it);
    float x = 0, y = 0, z = 0, w = 0;
};

/// A bone by its number, with its local scale and position.
struct HeadInfo : Object {
    static void describe(ClassOf<HeadInfo>& it);
    std::int32_t a = 0;
    Ref<ScaleInfo> b;
    Ref<PositionInfo> c;
};

/// The file of one face.
struct HeadInfoList : Object {
    static void describe(ClassOf<HeadInfoList>& it);
    std::vector<Ref<HeadInfo>> list;
    std::vector<float> sliderValues;
    std::vector<std::int32_t> makeUpItems;
    std::vector<Ref<HSVInfo>> makeUpHsvs;
};

// The program itself reads and writes none of the rest.

struct RoleFaceInfo : Object {
    static void describe(ClassOf<RoleFaceInfo>& it);
    std::string key_id, bpart, spart, icon, para, def_frame, small_frame, big_frame, animation;
};

struct RoleFaceInfoList : Object {
    static void describe(ClassOf<RoleFaceInfoList>& it);
    std::vector<Ref<RoleFaceInfo>> list;
};

struct RoleLimitValue : Object {
    static void describe(ClassOf<RoleLimitValue>& it);
    float frame = 0, value = 0;
};

struct RoleBoneEntity : Object {
    static void describe(ClassOf<RoleBoneEntity>& it);
    std::string axisName, path;
    std::vector<Ref<RoleLimitValue>> limitValues;
};

struct RoleBoneInfo : Object {
    static void describe(ClassOf<RoleBoneInfo>& it);
    std::vector<Ref<RoleBoneEntity>> infoList;
};

}  // namespace dorvo
