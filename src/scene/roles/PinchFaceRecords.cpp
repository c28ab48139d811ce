/*
 * Registers the fields of the face records under the names that serve as keys in their JSON files.
 * The records nest through references: a file of a region holds its details and these hold their
 * bones, while the file of a face holds numbered bones and the settings for sliders and make-up.
 * RoleHeadData fills and writes some of them through these descriptions. A member may be renamed
 * freely, but a changed string no longer matches the files that exist.
 */
#include "scene/roles/PinchFaceRecords.h"

namespace dorvo {

// The four lists run in parallel: minValue[1], maxValue[1] and defaultValue[1] belong to axis[1].
void RolePinchBoneInfo::describe(ClassOf<RolePinchBoneInfo>& it) {
    it.extends<Object>();
    it.field("path", &RolePinchBoneInfo::path);
    it.field("axis", &RolePinchBoneInfo::axis);
    it.field("minValue", &RolePinchBoneInfo::minValue);
    it.field("maxValue", &RolePinchBoneInfo::maxValue);
    it.field("defaultValue", &RolePinchBoneInfo::defaultValue);
}
DORVO_CLASS(RolePinchBoneInfo);

void RolePinchFaceInfo::describe(ClassOf<RolePinchFaceInfo>& it) {
    it.extends<Object>();
    it.field("index", &RolePinchFaceInfo::index);
    it.field("partDetailName", &RolePinchFaceInfo::partDetailName);
    it.field("desNames", &RolePinchFaceInfo::desNames);
    it.field("control", &RolePinchFaceInfo::control);
    it.field("bonePaths", &RolePinchFaceInfo::bonePaths);
    it.field("boneInfos", &RolePinchFaceInfo::boneInfos);
}
DORVO_CLASS(RolePinchFaceInfo);

// RoleHeadData reads only bonePathsInAll from this record. The order of that list decides the
// numbers of the bones when a face is saved.
void RolePinchFaceInfoList::describe(ClassOf<RolePinchFaceInfoList>& it) {
    it.extends<Object>();
    it.field("partName", &RolePinchFaceInfoList::partName);
    it.field("animationName", &RolePinchFaceInfoList::animationName);
    it.field("bonePathsInAll", &RolePinchFaceInfoList::bonePathsInAll);
    it.field("partDetailNames", &RolePinchFaceInfoList::partDetailNames);
    it.field("partIconNames", &RolePinchFaceInfoList::partIconNames);
    it.field("list", &RolePinchFaceInfoList::list);
}
DORVO_CLASS(RolePinchFaceInfoList);

// The place in the list is the number of the bone, which HeadInfo stores as a. A changed order
// would make saved faces move other bones.
void HeadBonePathList::describe(ClassOf<HeadBonePathList>& it) {
    it.extends<Object>();
    it.field("path", &HeadBonePathList::path);
}
DORVO_CLASS(HeadBonePathList);

// Has the same keys as PositionInfo. Only the key in HeadInfo, b or c, tells which of the two is
// meant.
void ScaleInfo::describe(ClassOf<ScaleInfo>& it) {
    it.extends<Object>();
    it.field("x", &ScaleInfo::x);
    it.field("y", &ScaleInfo::y);
    it.field("z", &ScaleInfo::z);
}
DORVO_CLASS(ScaleInfo);

void PositionInfo::describe(ClassOf<PositionInfo>& it) {
    it.extends<Object>();
    it.field("x", &PositionInfo::x);
    it.field("y", &PositionInfo::y);
    it.field("z", &PositionInfo::z);
}
DORVO_CLASS(PositionInfo);

// When a face is saved, x, y and z are copied together and w separately, so a further field would
// need its own step there.
void HSVInfo::describe(ClassOf<HSVInfo>& it) {
    it.extends<Object>();
    it.field("x", &HSVInfo::x);
    it.field("y", &HSVInfo::y);
    it.field("z", &HSVInfo::z);
    it.field("w", &HSVInfo::w);
}
DORVO_CLASS(HSVInfo);

// When a face is loaded, b and c are each optional: without one of them the bone keeps its scale
// or its position.
void HeadInfo::describe(ClassOf<HeadInfo>& it) {
    it.extends<Object>();
    it.field("a", &HeadInfo::a);
    it.field("b", &HeadInfo::b);
    it.field("c", &HeadInfo::c);
}
DORVO_CLASS(HeadInfo);

// One file serves two readers: LoadBoneTransData uses list, and LoadSettingsData passes on the
// other three.
void HeadInfoList::describe(ClassOf<HeadInfoList>& it) {
    it.extends<Object>();
    it.field("list", &HeadInfoList::list);
    it.field("sliderValues", &HeadInfoList::sliderValues);
    it.field("makeUpItems", &HeadInfoList::makeUpItems);
    it.field("makeUpHsvs", &HeadInfoList::makeUpHsvs);
}
DORVO_CLASS(HeadInfoList);

// All fields are text, the three frames too, unlike the number in RoleLimitValue.
void RoleFaceInfo::describe(ClassOf<RoleFaceInfo>& it) {
    it.extends<Object>();
    it.field("key_id", &RoleFaceInfo::key_id);
    it.field("bpart", &RoleFaceInfo::bpart);
    it.field("spart", &RoleFaceInfo::spart);
    it.field("icon", &RoleFaceInfo::icon);
    it.field("para", &RoleFaceInfo::para);
    it.field("def_frame", &RoleFaceInfo::def_frame);
    it.field("small_frame", &RoleFaceInfo::small_frame);
    it.field("big_frame", &RoleFaceInfo::big_frame);
    it.field("animation", &RoleFaceInfo::animation);
}
DORVO_CLASS(RoleFaceInfo);

void RoleFaceInfoList::describe(ClassOf<RoleFaceInfoList>& it) {
    it.extends<Object>();
    it.field("list", &RoleFaceInfoList::list);
}
DORVO_CLASS(RoleFaceInfoList);

void RoleLimitValue::describe(ClassOf<RoleLimitValue>& it) {
    it.extends<Object>();
    it.field("frame", &RoleLimitValue::frame);
    it.field("value", &RoleLimitValue::value);
}
DORVO_CLASS(RoleLimitValue);

void RoleBoneEntity::describe(ClassOf<RoleBoneEntity>& it) {
    it.extends<Object>();
    it.field("axisName", &RoleBoneEntity::axisName);
    it.field("path", &RoleBoneEntity::path);
    it.field("limitValues", &RoleBoneEntity::limitValues);
}
DORVO_CLASS(RoleBoneEntity);

// The key is infoList here, not list as in RoleFaceInfoList.
void RoleBoneInfo::describe(ClassOf<RoleBoneInfo>& it) {
    it.extends<Object>();
    it.field("infoList", &RoleBoneInfo::infoList);
}
DORVO_CLASS(RoleBoneInfo);

}  // namespace dorvo
