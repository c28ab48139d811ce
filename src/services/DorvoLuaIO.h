#pragma once
#include "core/DorvoEvent.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

class AnimationClip;
class Animator;
class ByteArray;
class DepthOfField;
class DorvoCommand;
class DorvoSocketReceiveDataProxy;
class DorvoSocketSendDataProxy;
class DorvoSound;
class Font;
class MouseOrbit;
class MouseScale;
class ResTempData;
class ScriptTable;
class Sprite;
class UIAtlas;

/// The scripts' door to the framework's services: sockets, app events, text files, reports, the phone's SDK, switches.
class DorvoLuaIO : public Object {
public:
    static void describe(ClassOf<DorvoLuaIO>& it);

    // Messages. Each is sent whole or not at all; one that wasn't sent goes back to the pool.
    static Ref<DorvoSocketReceiveDataProxy> createSocketReceiveDataProxy(ByteArray& buffer);
    static bool sendMainSocketDataProxy(const Ref<DorvoSocketSendDataProxy>& message);
    static bool sendChatSocketDataProxy(const Ref<DorvoSocketSendDataProxy>& message);
    static void setGameSocketKey(const Bytes& key);
    static void setGameIsSocketKey(std::int32_t on);

    // App events.
    static void listenerAppEvent(const std::string& name, const DorvoEvent::EventCallback& callback,
                                 const std::string& sign);
    static void listenerAppEvent(const std::string& name, std::int32_t proxyId, const std::string& sign);
    static void removeAppEvent(const std::string& name, const DorvoEvent::EventCallback& callback,
                               const std::string& sign);
    static void removeAppEvent(const std::string& name, std::int32_t proxyId, const std::string& sign);
    static void removeAllAppEventByDomain(const std::string& owner);
    static void sendAppEvent(DorvoEvent& event);

    // Texts of the player, compressed, under a plain name. A missing or broken one reads as empty.
    static void writeChatLog(const std::string& name, const std::string& text);
    static std::string readChatLog(const std::string& name);
    static void writeTxtLog(const std::string& name, const std::string& text);
    static std::string readTxtLog(const std::string& name);
    static void createDirectory(const std::string& path);

    // Switches.
    static void enabledDebug(bool enabled);
    static void set_gc_enabled(bool enabled);
    static void setLaterDisposeResBool(bool later);
    static void reflashSharedobject(const std::string& roleId, const std::string& serverId);
    static void setCurrentScene(const std::string& scene);

    // Scenes and UI.
    static std::string GetCurrentHierarchy();
    /// A sprite named by its atlas, a dot and its own name.
    static Ref<Sprite> getSpite(const std::string& reference);
    static Ref<DorvoSound> addAudioSource();
    static Ref<MouseScale> addMouseScale();
    static Ref<MouseOrbit> addMouseOrbit();
    /// One that is added is on; one that the camera had already is switched off.
    static Ref<DepthOfField> addDepthOfField();
    /// A copy of what a request loaded.
    static Ref<SceneObject> getBundle(const Ref<ResTempData>& request);

    // Reports.
    /// What the player did. Without a scene at most one report in five frames is sent.
    static void report(const std::string& serverId, const std::string& roleId, const std::string& location,
                       const std::string& scene, const std::string& bigStep, const std::string& smallStep);
    /// A step of the start-up, once for each app version.
    static void gameStartReport(std::int32_t step);
    static void gameNetworkExceptionReport(std::int32_t code, const std::string& info, const std::string& url);
    static void gameGameBehaviourExceptionReport(const std::string& type, std::int32_t code, const std::string& url,
                                                 const std::string& info, const std::string& extra);
    static void gameCustomBehaviourReport(std::int32_t event, const std::string& funnel, const std::string& extra,
                                          const std::string& module, const std::string& button);
    static void gameFullBehaviourReport(std::int32_t event, const std::string& module, const std::string& button,
                                        const std::string& extra);
    static void crashReport(const std::string& text);

    // The phone's SDK and the store.
    static bool IsApppInReview();
    static bool IsDelayInitSDK();
    static bool IsSkipDownloadPatches();
    static void InitSDK();
    static void SDK_init();
    static void loginSDK(const std::string& account, const std::string& password);
    static float freeDiskSpace();
    static void setLang(const std::string& language);

    static bool renderSort_flag;
    static float startLoadTime;
    static bool flag6;
    static std::string profilerLuaStr;
    static std::int32_t loadServerListError;  // 1: not yet, 2: loaded, 3: failed
    static Ref<Font> sysFont;                 // of texts that have none
    static bool DorvoImage_b1;
    static std::string playerName;
    static bool isFirstInstall;
    static bool isUIFixBool;
    static bool laterDisposeResBool_f;
    static bool loadNoAsync;
    static bool loadABNoAsync;
    static bool effect_sound_enabled;
    static std::int32_t record1_tot;
    static std::int32_t scroll_update_n;
    static bool sdkInited;
};

}  // namespace dorvo
