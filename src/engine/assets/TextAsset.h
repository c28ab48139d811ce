#pragma once
#include "engine/assets/Asset.h"
#include "engine/object/Value.h"

namespace dorvo {

/// A text, or any other file whose bytes are taken as they are.
class TextAsset : public Asset {
public:
    static void describe(ClassOf<TextAsset>& it);
    explicit TextAsset(Bytes bytes, const std::string& name = {}) : Asset(name), bytes_(std::move(bytes)) {}

    const Bytes& bytes() const { return bytes_; }
    /// Without a byte-order mark.
    std::string text() const;

private:
    Bytes bytes_;
};

}  // namespace dorvo
