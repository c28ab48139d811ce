#pragma once
#include "engine/drawing/Picture.h"

namespace dorvo::girl {

enum class Mood { awake, blinking, laughing };
Picture facePicture(Mood mood);
/// Where make-up goes: lips in red, cheeks in green, eyelids in blue.
Picture makeUpRegions();
/// Grays for dissolving, of which the darkest go first: she falls into little stars.
Picture starDust();

/// White on nothing, for her cheeks. Repeated six times across her face, one lies on each.
enum class Sticker { dot, star, heart };
Picture stickerPicture(Sticker sticker);

}  // namespace dorvo::girl
