/*
 * Holds values under unique text keys in an ordered map, so that listing them follows the order of
 * the keys and not the order of adding.
 */
#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/object/Value.h"

namespace dorvo {

/// Items by text.
class DorvoHashMap {
public:
    /// Fails for a key that is there.
    void Add(const std::string& key, Value item) {
        // On a duplicate, emplace leaves the stored item as it was, and the error tells the
        // caller.
        if (!dict.emplace(key, std::move(item)).second) throw ArgumentError("the key '" + key + "' is there");
    }
    std::int32_t Count() const { return static_cast<std::int32_t>(dict.size()); }
    void Remove(const std::string& key) { dict.erase(key); }
    bool ContainsKey(const std::string& key) const { return dict.contains(key); }
    std::vector<Value> toArray() const {
        std::vector<Value> items;
        for (auto& entry : dict) items.push_back(entry.second);
        return items;
    }

private:
    std::map<std::string, Value> dict;
};

}  // namespace dorvo
