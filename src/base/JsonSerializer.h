#pragma once
#include <string>

#include "engine/object/Object.h"

namespace dorvo {

class IJsonSerializer {
public:
    virtual ~IJsonSerializer() = default;
    virtual std::string Serialize(const Ref<Object>& record) = 0;
    virtual Ref<Object> Deserialize(const std::string& text) = 0;
};

/// Writes the properties of a record as JSON for readers that know no null: an absent text is empty, an absent object
/// "{}".
class JsonSerializer : public IJsonSerializer {
public:
    std::string Serialize(const Ref<Object>& record) override;
    /// Always fails.
    Ref<Object> Deserialize(const std::string& text) override;
};

}  // namespace dorvo
