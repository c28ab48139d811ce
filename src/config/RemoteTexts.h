#pragma once
#include <string>

#include "engine/object/Collections.h"

namespace dorvo {

/// People write the remote configuration by hand, and one field that isn't a text mustn't cost all the others. A flag
/// becomes the text that switches have there, "1" or "0"; a list or an object is removed, with a warning.
void makeRemoteText(Dictionary& fields, const std::string& name);

}  // namespace dorvo
