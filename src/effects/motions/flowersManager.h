#pragma once
#include <vector>

#include "ui/DorvoComponent.h"

namespace dorvo {

class flowerCell;

enum class FlowerType { Down = 1, Upward, Transverse, Sloping_left, Sloping_right };

/// A shower of petals over the whole screen, in waves, from its start until it is hidden. The petals hang on the top
/// left corner.
class flowersManager : public DorvoComponent {
public:
    static void describe(ClassOf<flowersManager>& it);

    void onStart() override;

    Ref<flowerCell> modleRes;                  // the first petal, of which the others are copies
    FlowerType flowerType = FlowerType::Down;  // with `Transverse` each flies as the first one's tweener says
    bool isAngle = false;                      // they drift sideways
    /// The screen is divided into so many squares; a wave has a petal for each column but one.
    std::int32_t iScreenNum = 100;
    std::int32_t startPosY = 20;

private:
    static Routine waves(Ref<flowersManager> self, std::int32_t columns);
    void launchWave(std::int32_t columns);
    void launch(float x);
    flowerCell& idlePetal();
    float drifted(float x) const;

    std::vector<Ref<flowerCell>> listFlowers;
    float fScreenWhide = 0, fScreenHeight = 0;
    std::int32_t everyNum = 0;  // the width of a column
    std::int32_t endPosY = 0;
};

}  // namespace dorvo
