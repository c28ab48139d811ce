#pragma once
#include <string>

namespace dorvo {

class Material;
class ParticleSystem;

/// What `DorvoCore::renderLevel` means for those who draw.
class RenderLevel {
public:
    RenderLevel() = delete;

    static bool isLow();
    static bool isHigh();
    /// Low, medium or high. At any other level nobody changes a shader or hides anything.
    static bool isChosen();

    /// Gives a material the shader of a family for this level: its name as it is, or with "_m" or "_l".
    static void setShader(Material& material, const std::string& family);
    /// Fewer particles at the lower levels, and never more than `most`. A second call takes away as much again.
    static void trim(ParticleSystem& system, int most, int level);
};

}  // namespace dorvo
