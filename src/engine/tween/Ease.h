#pragma once
namespace dorvo {

/// How a tween gathers and loses speed: "in" at its start, "out" at its end. 0 is the same as `outQuad`.
enum class Ease {
    unset,
    linear,
    inSine,
    outSine,
    inOutSine,
    inQuad,
    outQuad,
    inOutQuad,
    inCubic,
    outCubic,
    inOutCubic,
    inQuart,
    outQuart,
    inOutQuart,
    inQuint,
    outQuint,
    inOutQuint,
    inExpo,
    outExpo,
    inOutExpo,
    inCirc,
    outCirc,
    inOutCirc,
    inElastic,
    outElastic,
    inOutElastic,
    inBack,
    outBack,
    inOutBack,
    inBounce,
    outBounce,
    inOutBounce
};

/// How far it has come after a part of its time; 0 at 0 and 1 at 1. Elastic and back overshoot in between.
float eased(Ease ease, float part);

}  // namespace dorvo
