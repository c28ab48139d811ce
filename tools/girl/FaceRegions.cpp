/*
 * Writes the texts that tell which bones belong to which region of her face, and then the face she
 * is made with, taken from the head of the written skeleton.
 */
#include "FaceRegions.h"

#include "Skeleton.h"
#include "engine/assets/Resources.h"
#include "engine/data/Json.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/scene/SceneObject.h"
#include "scene/roles/PinchFaceRecords.h"
#include "scene/roles/RoleHeadData.h"

namespace dorvo::girl {

void writeFaceRegions() {
    const std::string folder = Folders::packagedAssets() + "/resources/assets/game/data/json/";
    const std::pair<std::string, std::vector<Bone>> regions[] = {
        {"chunchi", {mouth}}, {"lianxing", {chin, cheekL, cheekR}}, {"meimu", {eyeL, eyeR}}, {"shanting", {nose}}};
    for (const auto& [name, bones] : regions) {
        Ref<RolePinchFaceInfoList> region = create<RolePinchFaceInfoList>();
        region->partName = name;
        for (Bone bone : bones) region->bonePathsInAll.push_back(joints[bone].name);
        RoleHeadData::SaveToText(json::write(region), folder + "face_" + name + ".json");
    }
    // Loaded from the packaged resources, so the skeleton must already be there.
    const Ref<SceneObject> skeleton = Resources::load<SceneObject>("dressup/girl/skeleton");
    RoleHeadData::SaveBoneTransData(folder, skeleton->transform().find(pathOf(head))->sceneObject(), {}, {}, {});
    // `SaveBoneTransData` leaves its result under the first name; the built-in face goes by the
    // second.
    Files::move(folder + "face_head_buildin.json", folder + "buildin001.json");
}

}  // namespace dorvo::girl
