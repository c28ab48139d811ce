#include "base/Strings.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"

namespace dorvo {

constinit Ref<Strings> Strings::instance;

const Ref<Strings>& Strings::Instance() {
    if (instance) return instance;
    log::notBuiltYet("Resources");
    instance = create<Strings>();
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
    it.extends<Object>();
    it.field("Keys", &Strings::Keys);
    it.field("Values", &Strings::Values);
    it.variable("instance", &Strings::instance);
}

}  // namespace dorvo
