#pragma once
#include <string>

#include "engine/object/Object.h"

namespace dorvo {

/// Something with a name that is loaded or made like it: a texture, a sound, a text. The program's own data derive
/// from it too, and have their described fields filled from a file.
class Asset : public Object {
public:
    static void describe(ClassOf<Asset>& it);

    const std::string& name() const { return name_; }
    void setName(const std::string& name) { name_ = name; }

    /// Ends it: whoever still refers to it finds none.
    void destroy() { markDestroyed(); }
    std::string toText() const override { return name_; }

protected:
    Asset() = default;
    explicit Asset(const std::string& name) : name_(name) {}

private:
    std::string name_;
};

}  // namespace dorvo
