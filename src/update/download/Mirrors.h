#pragma once
#include <string>
#include <vector>

#include "update/download/SpeedMeter.h"

namespace dorvo::Tolvane {

/// The addresses of one file, how fast each of them is, and which to ask. A node is an address's number.
class Mirrors {
public:
    static constexpr std::int64_t LOW_SPEED_LIMIT = 10240;  ///< bytes a second
    static constexpr double SPEED_TOLERANCE = 0.2;          ///< what is slower than this share of the best is left

    struct Node {
        std::string url;
        SpeedMeter tracker;
        std::int32_t requests = 0;  ///< that run now
    };

    Mirrors() = default;
    explicit Mirrors(const std::vector<std::string>& urls);
    Node& operator[](std::size_t node) { return nodes_[node]; }

    /// For a new segment: each in turn, unless it is far behind the best.
    std::size_t choose(std::size_t segment) { return ChooseBestUrl(counter_++ % nodes_.size(), segment); }
    std::size_t ChooseBestUrl(std::size_t node, std::size_t segment) const;
    /// After a failure. Speed doesn't count here: the fastest may be the one that fails, and idle ones have none.
    std::size_t after(std::size_t node) const { return (node + 1) % nodes_.size(); }
    /// Whether one request is fast enough to go on.
    bool CheckSpeed(std::size_t node, std::int64_t speed) const;
    /// Takes a sample of each, and answers how fast they are together.
    std::int64_t sample(double seconds);

private:
    std::vector<Node> nodes_;
    std::size_t counter_ = 0;
};

/// A speed as the log shows it: "1.500MB/s".
std::string speedText(std::int64_t bytesPerSecond);

}  // namespace dorvo::Tolvane
