#pragma once
#include <cstdint>

namespace dorvo {

/// What a character's material does, and the levels of detail. At level D all keep the shaders that they have.
class DorvoRoleEffectEnum {
public:
    enum : std::int32_t { Effect_Default, Effect_BlinnPhong, Effect_Dissolved };
    enum : std::int32_t { RenderLevel_D, RenderLevel_L, RenderLevel_M, RenderLevel_H };
};

}  // namespace dorvo
