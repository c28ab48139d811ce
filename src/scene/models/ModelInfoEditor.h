#pragma once
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace dorvo {

class BonePhysics;
class DorvoRoleShadow;
class Material;
class SkinnedMeshData;

class ModelInfo : public Object {
public:
    static void describe(ClassOf<ModelInfo>& it);

    std::string name;
    std::int32_t hitPoint = 0;
};

class animInfo : public Object {
public:
    static void describe(ClassOf<animInfo>& it);

    std::string name, url;
};

/// On every character. It carries what the template tells the scripts, tells the materials where the light is, and
/// switches the shadow and the swinging bones. A model that nobody has given a parent goes after 60 frames.
class ModelInfoEditor : public Component {
public:
    static void describe(ClassOf<ModelInfoEditor>& it);
    void onUpdate() override;

    bool bEnableRoleShadow() const { return _bEnableRoleShadow; }
    void setEnableRoleShadow(bool enabled);
    /// Makes the shadow as the switch says. It is that of the first skinned mesh below "body", lies in the model's
    /// parent, and follows the model to another.
    void resetRoleShadow();
    /// In degrees: x from 0 to 90, y from 0 to 360.
    void setShadowLightDir(float x, float y, float z);

    bool setBonePhysicsEnable(bool enabled);

    // Shaders by name, in the shared materials of all below it, hidden or not.
    void replaceShader_SkinnedMeshRenderer(const std::string& old, const std::string& wanted);
    void replaceShader_MeshRenderer(const std::string& old, const std::string& wanted);
    void replaceShader_ParticleSystem(const std::string& old, const std::string& wanted);

    // From the template, for the scripts.
    std::vector<Ref<ModelInfo>> modelInfos;
    std::vector<Ref<animInfo>> animInfos;
    std::vector<Ref<Material>> materials;
    std::vector<Ref<SceneObject>> visibleObject;
    Ref<SkinnedMeshData> meshData;
    std::string headBone, leftHandBone, rightHandBone, xiongBone, weaponBone, weaponBone2, leftFoot, rightFoot;

    Ref<Transform> LightTransform;                              // the light shines along its forward axis
    float eulerAngleX = 50, eulerAngleY = 45, eulerAngleZ = 0;  // of the light that throws the shadow
    Ref<DorvoRoleShadow> m_DorvoRoleShadow;
    Ref<Component> lip;  // an `ILipPlayer`
    std::int32_t update_n = 0;

    static inline bool flag4 = true;  // the lips are switched off while their sound is silent

private:
    bool isShadowInPlace() const;
    void placeRoleShadow();
    void restSilentLips();
    void passLightOn();

    bool _bEnableRoleShadow = false;
    Ref<Transform> shadowHolder_;
    std::optional<std::vector<Ref<BonePhysics>>> m_BonePhysics;  // looked for once
};

}  // namespace dorvo
