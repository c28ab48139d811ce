#pragma once
#include "engine/assets/AssetSource.h"

namespace dorvo {

/// The assets that are built into the app: the files in the folder "resources" of the packaged assets. They are named
/// by their path in it, without extension: `Resources::load<TextAsset>("config/AppConfig")`.
class Resources {
public:
    Resources() = delete;
    static void describe(ClassOf<Resources>& it);

    /// None when there is no such resource of that class.
    static Ref<Object> load(std::string_view path, const ClassInfo& wanted);
    template <class T>
    static Ref<T> load(std::string_view path) {
        return source()->load<T>(path);
    }
    static Ref<AssetRequest> loadLater(std::string_view path, const ClassInfo& wanted);

    static const Ref<AssetSource>& source();
};

}  // namespace dorvo
