#pragma once
#include <string>
#include <utility>
#include <vector>

#include "base/JsonObject.h"
#include "engine/object/FirstUse.h"

namespace dorvo {

/// The identity record: who plays on this device, how far the start has been reported, and what the scripts keep with
/// it. It lies in the device's safe place and, as a copy, among the settings.
class GameSaveData : public Object {
public:
    static void describe(ClassOf<GameSaveData>& it);

    /// Loads it, at the start and before anybody saves it. After an update of the app it begins anew.
    static void parser1();
    static std::string getText();
    static void save();
    static void save2(const std::string& uid, bool haveRoled, bool haveRoled2);
    /// The time of the first report: `t` is "1" on the first install, "2" later.
    static void save3(const std::string& t, const std::string& v);
    /// Forgets the player. What the scripts keep stays.
    static void clear();
    static std::string getKey();
    static void setKey(const std::string& key);

    // What the scripts keep with the record. It is stored with the next `save`.
    static void sharedObject_put(const std::string& k, const std::string& v);
    static std::string sharedObject_get(const std::string& k);
    static void sharedObject_rem(const std::string& k);
    static void clear_cache_custom_dict() { cache_custom_dict.clear(); }

    static std::string GetAppVersion();

    /// What holds of two stored values, see `SettingsFile`. Of two records it is the earlier, since the later may name
    /// a new guest; but one without a player, or of another version of the app, takes over what that has.
    static Value settle(const Value& earlier, const Value& later);

    static inline std::string uid;
    static inline std::string app;                 // the version that wrote the loaded record
    static inline bool firstSaveDataBool = false;  // this is a first start
    static inline std::string omCode;              // for the scripts, not stored
    static inline std::string gameInfo_key = "gameInfo2";
    static inline std::string gameInfo_key2 = "kvrtGameInfo";
    static FirstUse<JsonObject> cache_json;  // as last loaded or written

private:
    static void parse(const std::string& text);

    static inline std::vector<std::pair<std::string, std::string>> cache_custom_dict;
};

}  // namespace dorvo
