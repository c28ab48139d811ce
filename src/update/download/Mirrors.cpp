/*
 * Spreads the requests for one file over its addresses by measured speed. A new segment gets the
 * node whose turn it is, unless that is far behind the best; a running request is held against
 * what one request gets elsewhere. Both judge by the meters that sample() refreshes.
 */
#include "update/download/Mirrors.h"

#include <algorithm>
#include <charconv>

#include "engine/log/Log.h"

namespace dorvo::Tolvane {

Mirrors::Mirrors(const std::vector<std::string>& urls) {
    for (const std::string& url : urls) nodes_.push_back({url});
}

std::size_t Mirrors::ChooseBestUrl(std::size_t node, std::size_t segment) const {
    auto speedOf = [](const Node& one) { return one.tracker.currSpeed(); };
    const std::size_t best = std::ranges::max_element(nodes_, {}, speedOf) - nodes_.begin();
    // With the best at 1000 KB/s the bar is 200: a node at 300 keeps its turn, one at 100 loses
    // it. While all stand at zero, the turn decides.
    if (SPEED_TOLERANCE * speedOf(nodes_[best]) <= speedOf(nodes_[node])) return node;
    log::information("Segment" + std::to_string(segment) + " Choose Node" + std::to_string(best) +
                     " @ Speed:" + speedText(speedOf(nodes_[best])));
    return best;
}

bool Mirrors::CheckSpeed(std::size_t node, std::int64_t speed) const {
    if (speed < LOW_SPEED_LIMIT) return false;
    if (nodes_[node].tracker.currSpeed() < speed) return true;
    // One request against one request: beside a node's total, each of its ten would look slow.
    return std::ranges::none_of(nodes_, [&](const Node& other) {
        // A node doing 1000 KB/s over ten requests asks for 20 KB/s here. The max keeps an idle
        // node from dividing by zero.
        return speed < SPEED_TOLERANCE * other.tracker.currSpeed() / std::max(other.requests, 1);
    });
}

std::int64_t Mirrors::sample(double seconds) {
    std::int64_t total = 0;
    for (Node& node : nodes_) {
        node.tracker.sample(seconds);
        total += node.tracker.currSpeed();
    }
    return total;
}

std::string speedText(std::int64_t bytesPerSecond) {
    char digits[32];
    char* end = std::to_chars(digits, std::end(digits), bytesPerSecond / 1048576.0, std::chars_format::fixed, 3).ptr;
    return std::string(digits, end) + "MB/s";
}

}  // namespace dorvo::Tolvane
