/*
 * Saves the bones of a head with its slider and make-up settings as JSON, and applies such files
 * again. Saving joins the bone paths of four regions into one numbering and stores each bone by
 * number with its local scale and position. Loading turns the numbers back into paths with the
 * built-in numbering, so both have to agree on the order. The bones and the settings of a face are
 * loaded by separate calls from the same file.
 */
#include "scene/roles/RoleHeadData.h"

#include "engine/assets/Resources.h"
#include "engine/assets/TextAsset.h"
#include "engine/data/Json.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/object/Text.h"
#include "engine/scene/SceneObject.h"
#include "scene/roles/PinchFaceRecords.h"

namespace dorvo {
namespace {

const std::string builtInFolder = "Assets/Game/Data/json/", bonePathFile = "face_head_bonepath.json";

template <class Record>
Ref<Record> recordIn(const std::string& text) {
    Ref<Record> record = create<Record>();
    json::fill(*record, json::parse(text));
    return record;
}

template <class Record>
Ref<Record> builtIn(const std::string& path) {
    // The path is looked up in lower case, so callers may write "Assets/Game" as builtInFolder
    // does.
    Ref<TextAsset> file = Resources::load<TextAsset>(text::toLower(path));
    if (!file) throw FormatError("there is no built-in text " + path);
    return recordIn<Record>(file->text());
}

/// None when there is no such file.
Ref<HeadInfoList> faceIn(const std::string& file) {
    // A path that begins with "assets", in capitals or not, is looked for below
    // GetBuildInFacePath, and any other is used as it stands. If it exists there, "Assets/a.json"
    // is read from the disk, but "assets/a.json" from the built-in texts.
    std::string path = file;
    if (text::toLower(file).starts_with("assets")) {
        path = RoleHeadData::GetBuildInFacePath() + "/" + file;
        if (file.find("buildin00") == file.npos && !Files::isFile(path)) return nullptr;
        if (file.starts_with("assets")) return builtIn<HeadInfoList>(file);
    }
    return Files::isFile(path) ? recordIn<HeadInfoList>(Files::readText(path)) : nullptr;
}

// Takes three numbers only. For a color the fourth is lost here, and the caller has to set w
// itself.
template <class Record>
Ref<Record> recordOf(Vector3 vector) {
    Ref<Record> record = create<Record>();
    record->x = vector.x, record->y = vector.y, record->z = vector.z;
    return record;
}

}  // namespace

void RoleHeadData::GetBonePaths(const std::string& region) {
    Ref<RolePinchFaceInfoList> part = builtIn<RolePinchFaceInfoList>(builtInFolder + "face_" + region + ".json");
    // Adds to bonePaths without clearing it, so that several regions can follow each other. The
    // prefix is cut off here and put back when a bone is looked up.
    for (const std::string& path : part->bonePathsInAll) bonePaths.push_back(text::replace(path, bonePath_prefix, ""));
}

void RoleHeadData::SaveBoneTransData(const std::string& folder, const SceneObject& head,
                                     const std::vector<float>& sliders, const std::vector<std::int32_t>& makeUpItems,
                                     const std::vector<Vector4>& colors) {
    bonePaths.clear();
    // The order of the regions fixes the numbers: if the first has 10 paths, the second begins at
    // 10.
    for (const char* region : {"chunchi", "lianxing", "meimu", "shanting"}) GetBonePaths(region);
    Ref<HeadInfoList> face = create<HeadInfoList>();
    face->sliderValues = sliders;
    face->makeUpItems = makeUpItems;
    for (Vector4 color : colors) face->makeUpHsvs.emplace_back(recordOf<HSVInfo>(color))->w = color.w;
    for (const std::string& path : bonePaths) {
        Ref<Transform> bone = head.transform().find(bonePath_prefix + path);
        // Both files are written after the loop, so a missing bone leaves neither of them half
        // done.
        if (!bone) throw ArgumentError("the head has no bone " + path);
        Ref<HeadInfo> info = create<HeadInfo>();
        // The size before the bone is added is its number: 0 for the first. It equals the place in
        // bonePaths, because each path adds exactly one entry.
        info->a = static_cast<std::int32_t>(face->list.size());
        info->b = recordOf<ScaleInfo>(bone->localScale());
        info->c = recordOf<PositionInfo>(bone->localPosition());
        face->list.push_back(info);
    }
    Ref<HeadBonePathList> numbering = create<HeadBonePathList>();
    numbering->path = bonePaths;
    SaveToText(json::write(face), folder + "face_head_buildin.json");
    // LoadBoneTransData reads the numbering from builtInFolder and not from this folder.
    SaveToText(json::write(numbering), folder + bonePathFile);
}

void RoleHeadData::LoadBoneTransData(const std::string& folder, const std::string& name, const SceneObject& head) {
    Ref<HeadInfoList> face = faceIn(folder + name + ".json");
    if (!face) return;
    Ref<HeadBonePathList> numbering = builtIn<HeadBonePathList>(builtInFolder + bonePathFile);
    for (const Ref<HeadInfo>& info : face->list) {
        // With 40 paths the numbers 0 to 39 are valid, and entries with others are skipped.
        if (!info || info->a < 0 || info->a >= std::ssize(numbering->path)) continue;
        Ref<Transform> bone = head.transform().find(bonePath_prefix + numbering->path[info->a]);
        // Unlike in saving, a bone that the head lacks is passed over, and the rest of the face is
        // still applied.
        if (bone && info->b) bone->setLocalScale({info->b->x, info->b->y, info->b->z});
        if (bone && info->c) bone->setLocalPosition({info->c->x, info->c->y, info->c->z});
    }
}

void RoleHeadData::LoadSettingsData(const std::string& folder, const std::string& name, const OnSettings& onSettings) {
    if (!onSettings) return;
    Ref<HeadInfoList> face = faceIn(folder + name + ".json");
    // The callback runs even without a file, with empty lists, so the caller gets an answer either
    // way.
    if (!face) return onSettings({}, {}, {});
    std::vector<Vector4> colors;
    // An empty entry becomes a zero color instead of being dropped, which keeps the later colors
    // at their places.
    for (const Ref<HSVInfo>& color : face->makeUpHsvs)
        colors.push_back(color ? Vector4(color->x, color->y, color->z, color->w) : Vector4(0));
    onSettings(face->sliderValues, face->makeUpItems, colors);
}

void RoleHeadData::SaveToText(const std::string& text, const std::string& path) { Files::write(path, text); }

std::string RoleHeadData::GetBuildInFacePath() { return Files::above(Folders::data()); }

}  // namespace dorvo
