#include "base/Strings.h"

#include <algorithm>

#include "engine/assets/Resources.h"
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"

namespace dorvo {

namespace {

// Its file has the texts by key.
Value textsOf(Strings& strings) {
    Ref<Dictionary> texts = create<Dictionary>();
    for (std::size_t i = 0; i < strings.Keys.size(); ++i) texts->set(strings.Keys[i], strings.Values[i]);
    return texts;
}

void setTexts(Strings& strings, Value value) {
    Ref<Dictionary> texts = value.as<Dictionary>();
    if (!texts) throw FormatError("the texts must stand in {}, by key");
    std::vector<std::string> keys, values;
    for (auto& [key, text] : texts->entries) keys.push_back(key.text()), values.push_back(text.text());
    strings.UpdateData(std::move(keys), std::move(values));
}

}  // namespace

constinit Ref<Strings> Strings::instance;

const Ref<Strings>& Strings::Instance() {
    if (instance) return instance;
    instance = Resources::load<Strings>(ASSET_PATH);
    if (!instance) {
        log::warning(std::string(ASSET_PATH) + " not exists");
        instance = create<Strings>();
    }
    instance->UpdateMap();
    return instance;
}

std::string Strings::Get(const std::string& key) const {
    auto found = Map.find(key);
    return found == Map.end() ? key : text::replace(found->second, "℅", "\n");
}

void Strings::UpdateMap() {
    Map.clear();
    for (std::size_t i = 0; i < std::min(Keys.size(), Values.size()); ++i) Map[Keys[i]] = Values[i];
}

void Strings::UpdateData(std::vector<std::string> keys, std::vector<std::string> values) {
    Keys = std::move(keys);
    Values = std::move(values);
    UpdateMap();
}

void Strings::describe(ClassOf<Strings>& it) {
    it.extends<Asset>();
    it.field("texts", &textsOf, &setTexts);
    it.variable("instance", &Strings::instance);
}
DORVO_CLASS(Strings);

}  // namespace dorvo
