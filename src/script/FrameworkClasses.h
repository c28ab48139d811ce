#pragma once

namespace dorvo {

/// Makes every framework class known by name, to scenes, templates and scripts.
void registerFrameworkClasses();

}  // namespace dorvo
