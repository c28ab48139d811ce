#pragma once
#include <string>

#include "engine/scene/Component.h"

namespace dorvo {

class RawImage;
class Texture2D;

/// Shows an enciphered picture, and logs the time before and after. The scene needs an `ImageDESManager`.
class TestLoadImg : public Component {
public:
    static void describe(ClassOf<TestLoadImg>& it);

    void loadStart();
    void loadBackHandler(Ref<Texture2D> texture);

    Ref<RawImage> img;
    std::string file = "testImage.bytes";  ///< in the data folder
};

}  // namespace dorvo
