#pragma once
#include <functional>

#include "engine/models/Model.h"

namespace dorvo {

/// Where a model gets what it doesn't hold itself, by names that count from its folder. Each fails when it has none.
struct FilesBeside {
    std::function<Bytes(const std::string& name)> data;
    std::function<Picture(const std::string& name)> picture;
};

/// Reads a glTF 2 file, ".glb" or ".gltf". On any thread; fails with a `FormatError`. It opens no file by itself.
///
/// Such files count z the other way and v from the top: the model is mirrored, and the order of its triangles' corners
/// with it. Of a material only colour, picture, alpha and sides count; the picture is placed by the first texture
/// coordinates, and moved and scaled but not turned. Points, lines, cameras and lights are passed over; compressed
/// meshes are refused. A clip loops unless its extras say `"loop": false` or 0.
Model readGltf(const Bytes& file, const FilesBeside& beside = {});

/// The names that reading it may ask for.
std::vector<std::string> filesBesideGltf(const Bytes& file);

}  // namespace dorvo
