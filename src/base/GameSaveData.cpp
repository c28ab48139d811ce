/*
 * Loads, rewrites and merges the identity record, whose working state is spread over static fields
 * here and in DorvoCore. `parser1` takes the text from one store or else the other, `asJson`
 * brings the older form to JSON, and `parse` spreads it over the fields. `getText` gathers the
 * fields and the scripts' entries into a new record, which `save` writes to both stores. Loading
 * has to come first, since a save writes whatever the fields hold at that moment.
 */
#include "base/GameSaveData.h"

#include <algorithm>

#include "base/SharedObject.h"
#include "config/DorvoCore.h"
#include "config/DorvoVer.h"
#include "core/DorvoDebug.h"
#include "engine/data/Json.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"

namespace dorvo {

namespace {

std::int32_t number(const std::string& text) {
    std::optional<std::int32_t> number = text::to<std::int32_t>(text);
    if (!number) throw FormatError("'" + text + "' isn't a number");
    return *number;
}

/// The record as JSON. The older form has its fields between "@", which may also stand inside a JSON text.
std::string asJson(const std::string& text) {
    if (text.starts_with('{') || text.find('@') == text.npos) return text;
    const std::vector<std::string> fields = text::split(text, "@"), roles = text::split(fields[1], "#");
    const char* names[] = {"uid", "haveRoled", "app", "report_time1", "report_time2", "reportId1", "reportId2"};
    Ref<Dictionary> record = create<Dictionary>();
    for (std::size_t i = 0; i < std::min(fields.size(), std::size(names)); ++i) record->set(names[i], fields[i]);
    record->set("haveRoled", roles.size() <= 2 ? roles.front() : "0");
    record->set("haveRoled2", roles.size() <= 2 ? roles.back() : "0");
    return json::write(record);
}

/// The device may not say which version runs. That is no update: the player would be forgotten at each such start.
bool isUpdate(const std::string& before, const std::string& now) {
    return !before.empty() && !now.empty() && before != now;
}

}  // namespace

// `constinit` makes the compiler refuse an initialisation at run time, so this field doesn't
// depend on the order in which static objects of other files are set up.
constinit FirstUse<JsonObject> GameSaveData::cache_json(+[] { return create<JsonObject>(); });

std::string GameSaveData::GetAppVersion() { return DorvoVer::reportVersion(); }

void GameSaveData::parser1() {
    std::string text = SharedObject::getGameInfo();
    if (text.empty()) text = SharedObject::getValue(gameInfo_key2, gameInfo_key);
    cache_json = create<JsonObject>();
    if (text.empty()) {
        DorvoCore::haveRoled = DorvoCore::haveRoled2 = false;
        firstSaveDataBool = true;
        return;
    }
    DorvoDebug::Log("GameSaveData.parser1");
    try {
        const std::string record = asJson(text);
        parse(record);
        // Writes the record back when it came in the older form or when the settings have no copy.
        // This has to follow `parse`, because `save` builds its text from the fields and not from
        // `record`.
        if (record != text || SharedObject::getValue(gameInfo_key2, gameInfo_key).empty()) save();
    } catch (const Error&) {
        DorvoDebug::Log("GameSaveData.parser3");
    }
}

void GameSaveData::parse(const std::string& text) {
    Ref<Dictionary> record = json::parse(text).as<Dictionary>();
    if (!record) throw FormatError("the identity record isn't a JSON object");
    cache_json = create<JsonObject>(record);
    DorvoDebug::Log("GameSaveData.parser2");
    // A key without a value leaves its field as it was. The report ids are numbers in a record
    // from `getText` but texts in one from `asJson`; going through `toText` lets both be read
    // alike.
    auto read = [&](const char* key) -> std::optional<std::string> {
        Value value = record->get(key);
        return value.isNone() ? std::nullopt : std::optional(value.toText());
    };
    if (auto value = read("uid")) uid = *value;
    if (auto value = read("haveRoled")) DorvoCore::haveRoled = *value == "1";
    if (auto value = read("haveRoled2")) DorvoCore::haveRoled2 = *value == "1";
    if (auto value = read("report_time1")) DorvoCore::timerNum1 = *value;
    if (auto value = read("report_time2")) DorvoCore::timerNum2 = *value;
    if (auto value = read("reportId1")) DorvoCore::reportId1 = number(*value);
    if (auto value = read("reportId2")) DorvoCore::reportId2 = number(*value);
    if (auto value = read("app")) app = *value;
    // `getText` builds each record from nothing, so entries it doesn't know survive only by being
    // kept here. This has to happen before `clear` below, which already saves. The record's own
    // keys are copied too, but `getText` passes over them.
    for (auto& [key, value] : record->entries)
        if (!value.isNone()) sharedObject_put(key.toText(), value.toText());
    if (DorvoCore::timerNum1.empty()) firstSaveDataBool = true;
    // With "1.2" in the record and "1.3" running, the player is forgotten and this counts as a
    // first start. The save within `clear` stores "1.3", so the next start of that version isn't
    // taken for an update again.
    if (!isUpdate(app, GetAppVersion())) return;
    firstSaveDataBool = true;
    clear();
}

Value GameSaveData::settle(const Value& earlier, const Value& later) {
    // Only the earlier value is converted from the older form. A later one that isn't a JSON
    // object becomes an empty object here and so loses to the earlier one.
    const Ref<JsonObject> newer = create<JsonObject>(later.toText());
    if (!newer->keyExist("report_time1") || newer->GetString("uid").empty()) return earlier;  // no record, or no player
    const Ref<JsonObject> record = create<JsonObject>(asJson(earlier.toText()));
    if (!record->GetString("uid").empty() && !isUpdate(record->GetString("app"), newer->GetString("app")))
        return earlier;
    // The later entries are laid over the earlier ones, so keys that only the earlier record has
    // are kept. An earlier uid "" and k "1" with a later uid "7" give uid "7" and k "1".
    for (auto& [key, value] : newer->m_dict->entries) record->set(key.text(), value);
    return record->Serialize();
}

std::string GameSaveData::getText() {
    Ref<Dictionary> record = create<Dictionary>();
    auto flag = [](bool on) { return on ? "1" : "0"; };
    record->set("uid", uid);
    record->set("haveRoled", flag(DorvoCore::haveRoled));
    record->set("haveRoled2", flag(DorvoCore::haveRoled2));
    // If the running version is unknown, the loaded one is written again. An empty text would hide
    // the next update, since `isUpdate` answers false when the version before is empty.
    record->set("app", GetAppVersion().empty() ? app : GetAppVersion());
    record->set("report_time1", DorvoCore::timerNum1);
    record->set("report_time2", DorvoCore::timerNum2);
    record->set("reportId1", DorvoCore::reportId1);
    record->set("reportId2", DorvoCore::reportId2);
    // The fields win over entries of the same name, which may be copies from the time of loading.
    for (auto& [key, value] : cache_custom_dict)
        if (!record->find(key)) record->set(key, value);
    cache_json = create<JsonObject>(record);
    return cache_json->Serialize();
}

void GameSaveData::save() {
    std::string text = getText();
    SharedObject::setGameInfo(text);
    // `parser1` turns to this copy when the first store answers an empty text.
    SharedObject::setPrivateValue(gameInfo_key2, gameInfo_key, text);
    DorvoDebug::Log("GameSaveData save");
}

void GameSaveData::save2(const std::string& newUid, bool haveRoled, bool haveRoled2) {
    uid = newUid;
    DorvoCore::haveRoled = haveRoled;
    DorvoCore::haveRoled2 = haveRoled2;
    save();
}

// For any other `t` nothing is changed and nothing is saved.
void GameSaveData::save3(const std::string& t, const std::string& v) {
    if (t != "1" && t != "2") return;
    (t == "1" ? DorvoCore::timerNum1 : DorvoCore::timerNum2) = v;
    save();
}

void GameSaveData::clear() {
    uid.clear();
    DorvoCore::timerNum1.clear();
    DorvoCore::timerNum2.clear();
    DorvoCore::haveRoled = DorvoCore::haveRoled2 = false;
    DorvoCore::reportId1 = DorvoCore::reportId2 = 0;
    save();
}

std::string GameSaveData::getKey() { return SharedObject::ios_key; }
void GameSaveData::setKey(const std::string& key) { SharedObject::ios_key = key; }

// A second put of the same key replaces the value in place, so the list holds a key at most once.
void GameSaveData::sharedObject_put(const std::string& k, const std::string& v) {
    for (auto& [key, value] : cache_custom_dict)
        if (key == k) return void(value = v);
    cache_custom_dict.emplace_back(k, v);
}

std::string GameSaveData::sharedObject_get(const std::string& k) {
    if (cache_json->keyExist(k)) return cache_json->GetString(k);
    for (auto& [key, value] : cache_custom_dict)
        if (key == k) return value;
    return {};
}

void GameSaveData::sharedObject_rem(const std::string& k) {
    std::erase_if(cache_custom_dict, [&](auto& entry) { return entry.first == k; });
}

// The quoted names are separate from the C++ ones, so renaming a member here doesn't change the
// name it is registered under.
void GameSaveData::describe(ClassOf<GameSaveData>& it) {
    it.extends<Object>();
    it.constructor();
    it.function("parser1", &GameSaveData::parser1);
    it.function("getText", &GameSaveData::getText);
    it.function("save", &GameSaveData::save);
    it.function("save2", &GameSaveData::save2);
    it.function("save3", &GameSaveData::save3);
    it.function("clear", &GameSaveData::clear);
    it.function("getKey", &GameSaveData::getKey);
    it.function("setKey", &GameSaveData::setKey);
    it.function("sharedObject_put", &GameSaveData::sharedObject_put);
    it.function("sharedObject_get", &GameSaveData::sharedObject_get);
    it.function("sharedObject_rem", &GameSaveData::sharedObject_rem);
    it.function("clear_cache_custom_dict", &GameSaveData::clear_cache_custom_dict);
    it.variable("uid", &GameSaveData::uid);
    it.variable("app", &GameSaveData::app);
    it.variable("firstSaveDataBool", &GameSaveData::firstSaveDataBool);
    it.variable("omCode", &GameSaveData::omCode);
    it.variable("gameInfo_key", &GameSaveData::gameInfo_key);
    it.variable("gameInfo_key2", &GameSaveData::gameInfo_key2);
    it.variable("cache_json", &GameSaveData::cache_json);
}
DORVO_CLASS(GameSaveData);

}  // namespace dorvo
