#pragma once
#include "engine/object/Value.h"

namespace dorvo {

/// The narrow-band AMR in which phones record speech.
namespace amr {

bool isOne(const Bytes& file);
/// As a WAV file: its whole frames, and half an hour at most.
Bytes toWav(const Bytes& file);

}  // namespace amr

}  // namespace dorvo
