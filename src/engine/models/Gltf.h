#pragma once
#include "engine/models/Model.h"

namespace dorvo {

/// Reads a glTF 2 file that holds all of itself: a ".glb", or a ".gltf" with its data embedded. On any thread; fails
/// with a `FormatError`.
///
/// Such files count z the other way and v from the top: the model is mirrored, and the order of its triangles' corners
/// with it. Of a material only colour and picture count. A clip loops unless its extras say `"loop": false`.
Model readGltf(const Bytes& file);

}  // namespace dorvo
