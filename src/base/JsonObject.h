#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/object/Collections.h"

namespace dorvo {

/// A JSON object whose getters answer a default where a key is missing. Numbers may be written as texts, and the other
/// way round.
class JsonObject : public Object {
public:
    JsonObject() : m_dict(create<Dictionary>()) {}
    /// Empty when the text isn't a JSON object.
    explicit JsonObject(const std::string& text);
    /// Shares the dictionary.
    explicit JsonObject(Ref<Dictionary> dictionary) : m_dict(std::move(dictionary)) {}
    static void describe(ClassOf<JsonObject>& it);

    void clear() { m_dict->entries.clear(); }
    /// Fails when the key is missing.
    const Value& operator[](const std::string& key) const;
    void set(const std::string& key, Value value) { m_dict->set(key, std::move(value)); }
    /// Also when its value is null.
    bool keyExist(const std::string& key) const { return m_dict->find(key); }
    std::string Serialize() const;

    /// Fails unless "cmd" is a text.
    std::string getCmd() const;
    /// An empty text for a missing key and for null.
    Value GetDictValue(const std::string& key) const;
    std::string GetString(const std::string& key) const { return GetDictValue(key).toText(); }
    std::int32_t GetInt(const std::string& key) const;
    float GetFloat(const std::string& key) const;
    bool GetBool(const std::string& key) const;
    /// The value is a member's name. Fails for an unknown one; an empty one is 0.
    std::int32_t GetEnum(const std::vector<std::pair<std::string_view, std::int32_t>>& members,
                         const std::string& key) const;

    // For what lies inside. A missing key is empty; a value of another kind fails.
    /// None for null.
    Ref<Dictionary> GetJsonDict(const std::string& key) const;
    Ref<JsonObject> GetJsonObject(const std::string& key) const;
    std::vector<Ref<JsonObject>> GetListJsonObject(const std::string& key) const;

    std::string toText() const override;

    Ref<Dictionary> m_dict;
};

}  // namespace dorvo
