#include "config/ConfigCache.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

void ConfigCache::setTextAsset(const std::string& key, const Ref<TextAsset>& file) {
    if (xmls->find(key)) throw ArgumentError("there is a configuration '" + key + "' already");
    xmls->set(key, file);
    xmlTotal = static_cast<std::int32_t>(xmls->entries.size());
}

void ConfigCache::parser() {
    if (xmlTotal == 0) return;
    xmlas.clear();
    for (const auto& entry : xmls->entries) xmlas.push_back(entry.second.as<TextAsset>());
}

Ref<TextAsset> ConfigCache::getTextAsset(const std::string& name) const {
    for (const Ref<TextAsset>& file : xmlas)
        if (file && file->name() == name) return file;
    return nullptr;
}

void ConfigCache::describe(ClassOf<ConfigCache>& it) {
    it.extends<DorvoXMLCache>();
    it.property("xmls", &ConfigCache::xmls);
    it.property("xmlas", &ConfigCache::xmlas);
}
DORVO_CLASS(ConfigCache);

}  // namespace dorvo
