/*
 * Reads typed values by key from a dictionary of JSON data. Simple values are lenient and fall
 * back to 0, false or an empty text, while the readers of enums, dictionaries and lists throw a
 * FormatError when a value has the wrong type.
 */
#include "base/JsonObject.h"

#include "engine/data/Json.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"

namespace dorvo {
namespace {

Ref<Dictionary> dictionaryIn(const Value& value, const std::string& key) {
    Ref<Dictionary> dictionary = value.as<Dictionary>();
    if (!dictionary) throw FormatError("'" + key + "' isn't a JSON object");
    return dictionary;
}

}  // namespace

JsonObject::JsonObject(const std::string& text) {
    try {
        m_dict = json::parse(text).as<Dictionary>();
    } catch (const FormatError&) {
        // The object stays empty.
    }
    // Covers both a text that doesn't parse and one that holds something other than an object,
    // such as "[1]".
    if (!m_dict) m_dict = create<Dictionary>();
}

// Unlike `GetDictValue`, this throws for a missing key. The reference points into the dictionary,
// so it mustn't be kept beyond the entry.
const Value& JsonObject::operator[](const std::string& key) const {
    const Value* value = m_dict->find(key);
    if (!value) throw ArgumentError("the JSON object has no key '" + key + "'");
    return *value;
}

std::string JsonObject::Serialize() const { return json::write(m_dict); }

std::string JsonObject::getCmd() const {
    const Value& command = (*this)["cmd"];
    if (!command.isText()) throw FormatError("'cmd' isn't a text");
    return command.text();
}

Value JsonObject::GetDictValue(const std::string& key) const {
    Value value = m_dict->get(key);
    return value.isNone() ? Value("") : value;
}

std::int32_t JsonObject::GetInt(const std::string& key) const {
    return text::to<std::int32_t>(GetString(key)).value_or(0);
}
float JsonObject::GetFloat(const std::string& key) const { return text::to<float>(GetString(key)).value_or(0); }
// " True " counts as true, but "1" doesn't.
bool JsonObject::GetBool(const std::string& key) const { return text::toLower(text::trim(GetString(key))) == "true"; }

// With the members a = 1 and b = 2, "b" gives 2 and "c" throws. A missing key gives 0, since
// `GetDictValue` turns it into an empty text. Upper and lower case matter.
std::int32_t JsonObject::GetEnum(const std::vector<std::pair<std::string_view, std::int32_t>>& members,
                                 const std::string& key) const {
    Value name = GetDictValue(key);
    if (!name.isText()) throw FormatError("'" + key + "' isn't a text");
    if (name.text().empty()) return 0;
    for (auto& [member, value] : members)
        if (member == name.text()) return value;
    throw FormatError("'" + key + "' is '" + name.text() + "', which is none of its names");
}

// A missing key gives a new dictionary that isn't part of this object, so changes to it don't show
// here. A null value gives a null reference, which callers have to check.
Ref<Dictionary> JsonObject::GetJsonDict(const std::string& key) const {
    const Value* value = m_dict->find(key);
    if (!value) return create<Dictionary>();
    return value->isNone() ? nullptr : dictionaryIn(*value, key);
}

// Turns the null reference for a null value into an empty object, so the result is never null.
Ref<JsonObject> JsonObject::GetJsonObject(const std::string& key) const {
    Ref<Dictionary> dictionary = GetJsonDict(key);
    return dictionary ? create<JsonObject>(dictionary) : create<JsonObject>();
}

std::vector<Ref<JsonObject>> JsonObject::GetListJsonObject(const std::string& key) const {
    std::vector<Ref<JsonObject>> objects;
    Value value = m_dict->get(key);
    if (value.isNone()) return objects;
    Ref<List> list = value.as<List>();
    if (!list) throw FormatError("'" + key + "' isn't a list");
    // A null item becomes an empty object instead of being skipped, so positions match those in
    // the list.
    for (const Value& item : list->items)
        objects.push_back(item.isNone() ? create<JsonObject>() : create<JsonObject>(dictionaryIn(item, key)));
    return objects;
}

// The entries a = 1 and b = 2 give "&a = [a, 1]&b = [b, 2]", with the "&" in front of the first
// one too.
std::string JsonObject::toText() const {
    std::string text;
    for (auto& [key, value] : m_dict->entries)
        text += "&" + key.toText() + " = [" + key.toText() + ", " + value.toText() + "]";
    return text;
}

void JsonObject::describe(ClassOf<JsonObject>& it) {
    it.extends<Object>();
    it.property("m_dict", &JsonObject::m_dict);
}
DORVO_CLASS(JsonObject);

}  // namespace dorvo
