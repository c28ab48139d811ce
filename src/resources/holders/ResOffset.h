#pragma once
#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/assets/Asset.h"

namespace dorvo {

/// Where one package lies.
class ResOffsetData : public Object {
public:
    static void describe(ClassOf<ResOffsetData>& it);

    std::string path;  // from the resource root, with a slash in front
    std::int64_t offset = 0;
};

/// Where the packages lie inside the one file into which a build has packed them.
class ResOffset : public Asset {
public:
    static void describe(ClassOf<ResOffset>& it);

    /// The built-in resource "resOffset"; none in a build without it.
    static const Ref<ResOffset>& GetInstance();
    /// Reads the list.
    void init();
    /// For a package's address, or the name of one of the UI. 0 when it isn't listed, and in development builds.
    std::int64_t getOffset(const std::string& address) const;

    std::vector<Ref<ResOffsetData>> list;

private:
    std::unordered_map<std::string, std::int64_t> map_;
    static Ref<ResOffset> instance_;
};

}  // namespace dorvo
