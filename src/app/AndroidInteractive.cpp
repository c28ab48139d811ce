/*
 * Passes the name of a method to the host activity and turns its answer into text or a whole
 * number.
 */
#include "app/AndroidInteractive.h"

#include "engine/platform/NativeSide.h"

namespace dorvo {

std::string AndroidInteractive::ask(const char* method) { return NativeSide::callActivity(method).toText(); }
std::int32_t AndroidInteractive::askNumber(const char* method) { return NativeSide::callActivity(method).int32(); }
DORVO_CLASS(AndroidInteractive);

}  // namespace dorvo
