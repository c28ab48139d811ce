#pragma once
#include <array>
#include <cstdint>

namespace dorvo::Tolvane {

/// How fast bytes come: the mean of the last five samples, which all start at 0.
class SpeedMeter {
public:
    static constexpr double interval = 0.2;  ///< seconds between two samples, and between two reports of progress

    void add(std::int64_t bytes) { deltaSize_ += bytes; }
    /// What was added since the last sample took so long.
    void sample(double seconds);
    /// Bytes a second.
    std::int64_t currSpeed() const;

private:
    std::int64_t deltaSize_ = 0;
    std::array<std::int64_t, 5> speeds_{};
    std::size_t speedIndex_ = 0;
};

}  // namespace dorvo::Tolvane
