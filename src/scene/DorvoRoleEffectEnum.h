#pragma once
#include <cstdint>

namespace dorvo {

/// Levels of detail.
class DorvoRoleEffectEnum {
public:
    enum : std::int32_t { RenderLevel_D, RenderLevel_L, RenderLevel_M, RenderLevel_H };
};

}  // namespace dorvo
