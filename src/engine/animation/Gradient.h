#pragma once
#include <vector>

#include "engine/object/ClassOf.h"

namespace dorvo {

/// A colour that changes evenly between keys. Beyond the ends the colour of the end holds; without keys it is white.
class Gradient : public Object {
public:
    static void describe(ClassOf<Gradient>& it);

    Color at(float time) const;

    std::vector<Color> colors;
    std::vector<float> times;  // one a colour, rising; without them the colours lie evenly from 0 to 1
};

}  // namespace dorvo
