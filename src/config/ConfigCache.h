#pragma once
#include <string>
#include <vector>

#include "config/DorvoXMLCache.h"
#include "engine/assets/TextAsset.h"
#include "engine/object/Collections.h"

namespace dorvo {

/// Configuration files by name.
class ConfigCache : public DorvoXMLCache {
public:
    static void describe(ClassOf<ConfigCache>& it);

    /// Fails for a key that is there already.
    void setTextAsset(const std::string& key, const Ref<TextAsset>& file);
    /// Puts the files that are there now where `getTextAsset` looks.
    void parser();
    /// By the file's own name, not its key. None before `parser`.
    Ref<TextAsset> getTextAsset(const std::string& name) const;

    Ref<Dictionary> xmls = create<Dictionary>();
    std::int32_t xmlTotal = 0;
    std::vector<Ref<TextAsset>> xmlas;
};

}  // namespace dorvo
