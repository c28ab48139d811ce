#pragma once
#include <cstdint>
#include <vector>

#include "engine/object/Value.h"

namespace dorvo {

/// The photos that wait for their upload. So far it is only their list: the upload is not built yet.
class uploadingPhoto {
public:
    static void addPhotoBytes(const Bytes& photo) { photoBytesList.push_back(photo); }
    static std::int32_t getCount() { return static_cast<std::int32_t>(photoBytesList.size()); }
    static void clearData() { photoBytesList.clear(); }

    static inline std::vector<Bytes> photoBytesList;
};

}  // namespace dorvo
