#pragma once

namespace dorvo::girl {

/// The built-in texts by which `RoleHeadData` shapes her face: a file for each region, the list that numbers their
/// bones, and the face that she is made with, "buildin001". Her skeleton must have been written, and no resource
/// loaded.
void writeFaceRegions();

}  // namespace dorvo::girl
