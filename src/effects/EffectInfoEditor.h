#pragma once
#include <map>
#include <vector>

#include "engine/scene/Component.h"

namespace dorvo {

class DorvoEvent;
class EffectSound;
class Material;
class SceneObject;
class SoundSource;

/// On the root of every effect. It trims the effect to the device's render level, plays its sounds at their times, and
/// hides or destroys it when it is over or forgotten. One that is parked at world x 10000 does nothing.
class EffectInfoEditor : public Component {
public:
    static void describe(ClassOf<EffectInfoEditor>& it);

    // They hold its sounds and its time; particles and animators go on.
    void pause();
    void resume();

    /// Renumbers the sorting orders from `base` + 1 on, in the order they have.
    void layer_resetCompLayerByLayer(std::int32_t base);
    /// Moves its meshes and particles into the layers of the UI.
    void resetEffectFlower();
    static void setMaterialUIMVP(Material& material);
    // They change the shared materials.
    void replaceShader_SkinnedMeshRenderer(const std::string& old, const std::string& name);
    void replaceShader_MeshRenderer(const std::string& old, const std::string& name);
    void replaceShader_ParticleSystem(const std::string& old, const std::string& name);
    /// Only in the macOS editor, which can't use the shaders that come in packages.
    static void shaderRecover(const Ref<SceneObject>& object, const std::string& name);

    // The app events "startPlayEvent" and "stopPlayEvent".
    void dispachStartPlay(EffectSound& sound);
    void dispachStopPlay(const std::string& sourceName);

    void onCreated() override;
    void onStart() override;
    void onEnabled() override;
    void onUpdate() override;
    void onDisabled() override;
    void onDestroyed() override;

    bool isUIEffect = false;           // it is hidden after `time`
    float time = 0;                    // 0: never
    std::vector<std::string> sounds;   // "clip,seconds", for the sources on its own object
    bool soundEnabled = true;          // follows the scripts' switch
    std::int32_t preCacheDisTime = 0;  // frames after which one that only warms the caches is hidden
    std::int32_t update_n = 0;
    bool isPauseing = false;
    float startTime = 0;  // when it was shown; 0 while it isn't
    // For the scripts.
    std::int32_t order = 0;
    bool repeat = false;

    static inline bool flag = true;   // set up at its start; off: at its creation
    static inline bool flag2 = true;  // curve steps note their origin at their creation; off: at their start

private:
    void setUp();
    void findSounds();
    void trimToRenderLevel();
    void replaceShader(std::string_view rendererClass, const std::string& old, const std::string& name);
    DorvoEvent& soundEvent(Ref<DorvoEvent>& kept, const std::string& name, const std::string& sourceName);

    std::map<std::string, Ref<SoundSource>> dict;  // by the name of the clip
    std::vector<Ref<EffectSound>> soundls;
    Ref<DorvoEvent> startPlayEvent, stopPlayEvent;
    float pauseTime = 0;  // when it was paused; after that, for how long
    bool _init_ed = false;
};

}  // namespace dorvo
