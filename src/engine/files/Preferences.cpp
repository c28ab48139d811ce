#include "engine/files/Preferences.h"

#include "engine/data/Json.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/log/Log.h"

namespace dorvo {
namespace {

std::string path() { return Folders::settings() + "/preferences.json"; }

/// What is saved, read at the first look.
std::unordered_map<std::string, Value>& entries() {
    static std::unordered_map<std::string, Value> entries = [] {
        std::unordered_map<std::string, Value> saved;
        if (!Files::isFile(path())) return saved;
        try {
            Value content = json::parse(Files::readText(path()));
            if (Ref<Dictionary> values = content.as<Dictionary>())
                for (auto& [key, value] : values->entries) saved.emplace(key.text(), value);
        } catch (const Error& error) {
            log::warning("the preferences can't be read: " + std::string(error.what()));
        }
        return saved;
    }();
    return entries;
}

void save() {
    Ref<Dictionary> values = create<Dictionary>();
    for (auto& [key, value] : entries()) values->set(key, value);
    Files::write(path(), json::write(values));
}

Value find(const std::string& key) {
    auto found = entries().find(key);
    return found == entries().end() ? Value() : found->second;
}

void set(const std::string& key, Value value) {
    Value& entry = entries()[key];
    if (entry.kind() == value.kind() && entry == value) return;
    entry = std::move(value);
    save();
}

}  // namespace

std::int32_t Preferences::getInt(const std::string& key, std::int32_t fallback) { return find(key).int32(fallback); }
void Preferences::setInt(const std::string& key, std::int32_t value) { set(key, value); }

std::string Preferences::getText(const std::string& key, const std::string& fallback) {
    Value value = find(key);
    return value.isText() ? value.text() : fallback;
}
void Preferences::setText(const std::string& key, const std::string& value) { set(key, value); }

bool Preferences::has(const std::string& key) { return entries().contains(key); }
void Preferences::remove(const std::string& key) {
    if (entries().erase(key) > 0) save();
}
void Preferences::removeAll() {
    entries().clear();
    save();
}

void Preferences::describe(ClassOf<Preferences>& it) {
    it.function("GetInt", +[](std::string key, std::optional<std::int32_t> fallback) {
        return getInt(key, fallback.value_or(0));
    });
    it.function("SetInt", &Preferences::setInt);
    it.function("GetString", +[](std::string key, std::optional<std::string> fallback) {
        return getText(key, fallback.value_or(""));
    });
    it.function("SetString", &Preferences::setText);
    it.function("HasKey", &Preferences::has);
    it.function("DeleteKey", &Preferences::remove);
    it.function("DeleteAll", &Preferences::removeAll);
    it.function("Save", +[] {});  // every change is saved at once
}
DORVO_CLASS(Preferences);

}  // namespace dorvo
