#pragma once
#include "engine/ui/Image.h"

namespace dorvo {

/// An image, under the name that some templates use for it.
class UIImage : public Image {
public:
    static void describe(ClassOf<UIImage>& it) { it.extends<Image>(); }
};

}  // namespace dorvo
