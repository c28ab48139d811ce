#pragma once

namespace dorvo {

/// What a model asks of the component that moves its lips.
class ILipPlayer {
public:
    virtual ~ILipPlayer() = default;
    /// Whether the source that it follows plays.
    virtual bool isSounding() const = 0;
};

}  // namespace dorvo
