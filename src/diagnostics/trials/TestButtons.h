#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.h"

namespace dorvo {

/// For test scenes, which have no scripts: a button for each name, which calls that operation on its own object.
class TestButtons : public Component {
public:
    static void describe(ClassOf<TestButtons>& it);
    void onUpdate() override;

    std::vector<std::string> operations;
    Vector2 position{10, 10};  ///< of the first, from the top left of the screen
};

}  // namespace dorvo
