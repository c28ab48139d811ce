#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/object/Math.h"

namespace dorvo {

class SceneObject;

/// Writes and reads the files of a face that was shaped by moving its bones; see `PinchFaceRecords.h`.
///
/// A folder ends with its separator. One that starts with "assets" is among the built-in resources, where the files of
/// the regions and the list of bones are too. A file that is damaged fails with a `FormatError`.
class RoleHeadData {
public:
    RoleHeadData() = delete;

    static constexpr const char* bonePath_prefix =
        "root/Bip001/Bip001 Pelvis/Bip001 Spine/Bip001 Spine1/Bip001 Neck/Bip001 Head_BoneGroup/";

    /// Writes "face_head_buildin.json" and "face_head_bonepath.json"; neither when the head lacks a bone.
    static void SaveBoneTransData(const std::string& folder, const SceneObject& head, const std::vector<float>& sliders,
                                  const std::vector<std::int32_t>& makeUpItems, const std::vector<Vector4>& colors);
    /// Passes over bones that aren't there. Without the file nothing changes.
    static void LoadBoneTransData(const std::string& folder, const std::string& name, const SceneObject& head);

    using OnSettings =
        std::function<void(const std::vector<float>& sliders, const std::vector<std::int32_t>& makeUpItems,
                           const std::vector<Vector4>& colors)>;
    /// Without the file all three are empty.
    static void LoadSettingsData(const std::string& folder, const std::string& name, const OnSettings& onSettings);

    /// Adds the bones of a region to `bonePaths`, without the prefix.
    static void GetBonePaths(const std::string& region);
    static void SaveToText(const std::string& text, const std::string& path);
    static std::string GetBuildInFacePath();

    static inline std::vector<std::string> bonePaths;
};

}  // namespace dorvo
