#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/assets/Asset.h"

namespace dorvo {

/// The string table that ships with the app, one a build. It has what is shown before any script runs.
class Strings : public Asset {
public:
    static constexpr const char* ASSET_PATH = "Lang";
    static void describe(ClassOf<Strings>& it);
    /// Loaded on first use; an empty table when there is none.
    static const Ref<Strings>& Instance();

    /// The text of a key, "℅" turned into line breaks; the key itself when the table doesn't have it.
    std::string Get(const std::string& key) const;
    void UpdateMap();
    void UpdateData(std::vector<std::string> keys, std::vector<std::string> values);

    std::vector<std::string> Keys;
    std::vector<std::string> Values;  // parallel to the keys
    std::unordered_map<std::string, std::string> Map;

private:
    static Ref<Strings> instance;
};

}  // namespace dorvo
