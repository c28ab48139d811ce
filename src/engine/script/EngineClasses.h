#pragma once

namespace dorvo {

/// Makes every engine class known by name, to scenes, templates and scripts. Scripts find them in the module `Engine`.
void registerEngineClasses();

}  // namespace dorvo
