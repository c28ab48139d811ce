#pragma once
#include <string>

#include "Sculpture.h"

namespace dorvo::girl {

// The bytes of ".glb" files, which any 3D program opens.

/// Her bones with all her motions.
std::string skeletonFile();
/// Her bones with one part on them.
std::string partFile(const std::string& name, const Sculpture& part);

}  // namespace dorvo::girl
