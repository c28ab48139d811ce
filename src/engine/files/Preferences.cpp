/*
 * Keeps numbers and texts by name in one SettingsFile, for native code and for scripts. The calls
 * go to the single instance behind file(), which is made at the first use. Changes are written
 * through its `save`.
 */
#include "engine/files/Preferences.h"

#include "engine/files/SettingsFile.h"

namespace dorvo {
namespace {

/// Read at the first look.
SettingsFile& file() {
    static SettingsFile file("preferences.json");
    return file;
}

}  // namespace

std::int32_t Preferences::getInt(const std::string& key, std::int32_t fallback) {
    return file().get(key).int32(fallback);
}
void Preferences::setInt(const std::string& key, std::int32_t value) { file().set(key, std::int64_t(value)); }

std::string Preferences::getText(const std::string& key, const std::string& fallback) {
    Value value = file().get(key);
    // A number under this key isn't turned into text: the fallback comes back, as it does for a
    // missing key.
    return value.isText() ? value.text() : fallback;
}
void Preferences::setText(const std::string& key, const std::string& value) { file().set(key, value); }

bool Preferences::has(const std::string& key) { return !file().get(key).isNone(); }
void Preferences::remove(const std::string& key) { file().remove(key); }
void Preferences::removeAll() { file().removeAll(); }
bool Preferences::save() { return file().save(); }

void Preferences::describe(ClassOf<Preferences>& it) {
    // Default arguments aren't part of a function's type, so a lambda with an optional stands in
    // for them. A script that leaves the fallback out gets 0, or an empty text below.
    it.function(
        "GetInt",
        +[](std::string key, std::optional<std::int32_t> fallback) { return getInt(key, fallback.value_or(0)); });
    it.function("SetInt", &Preferences::setInt);
    it.function(
        "GetString",
        +[](std::string key, std::optional<std::string> fallback) { return getText(key, fallback.value_or("")); });
    it.function("SetString", &Preferences::setText);
    it.function("HasKey", &Preferences::has);
    it.function("DeleteKey", &Preferences::remove);
    it.function("DeleteAll", &Preferences::removeAll);
    // The lambda drops the answer, so scripts aren't told when the disk refuses.
    it.function("Save", +[] { save(); });
}
DORVO_CLASS(Preferences);

}  // namespace dorvo
