#pragma once
#include <cstdint>

namespace dorvo {

/// The layers of scene objects, by which cameras and rays choose.
class LayerEnum {
public:
    enum : std::int32_t {
        ui = 5,
        middle = 9,
        back = 10,
        ground = 11,
        role = 12,
        swf = 14,
        model = 15,
        guide = 16,
        particle = 18,
        model2 = 19,
        model3 = 20
    };
};

}  // namespace dorvo
