#pragma once
#include <vector>

#include "engine/scene/Component.h"

namespace dorvo {

class TextAsset;

/// The texts of the plot that a scene or template carries along.
class PlotAssets : public Component {
public:
    static void describe(ClassOf<PlotAssets>& it);

    std::vector<Ref<TextAsset>> plots;
};

}  // namespace dorvo
