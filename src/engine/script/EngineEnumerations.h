#pragma once

namespace dorvo {

/// Gives scripts the names of the numbers that the engine's properties take, as in
/// `text.alignment = TextAnchor.MiddleCenter`.
void registerEngineEnumerations();

}  // namespace dorvo
