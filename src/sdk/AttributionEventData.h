#pragma once
#include <string>

namespace dorvo::Tolvane {

/// An event for the service that attributes installs.
struct AttributionEventData {
    explicit AttributionEventData(const std::string& name) : selfEventName(name) {}

    std::string selfEventName, values;
};

}  // namespace dorvo::Tolvane
