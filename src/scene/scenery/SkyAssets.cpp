/*
 * Registers a scene's sky material and its two fogs under the names by which scripts find them.
 */
#include "scene/scenery/SkyAssets.h"

namespace dorvo {

void SkyAssets::describe(ClassOf<SkyAssets>& it) {
    it.extends<Component>();
    it.field("sky", &SkyAssets::sky);
    it.field("fog", &SkyAssets::fog);
    it.field("fogColor", &SkyAssets::fogColor);
    it.field("fogDensity", &SkyAssets::fogDensity);
    it.field("fogEndDistance", &SkyAssets::fogEndDistance);
    it.field("fogMode", &SkyAssets::fogMode);
    it.field("fogStartDistance", &SkyAssets::fogStartDistance);
    // The second fog repeats the six values of the first, each name with a 2 at its end, so a new
    // value needs its partner here.
    it.field("fog2", &SkyAssets::fog2);
    it.field("fogColor2", &SkyAssets::fogColor2);
    it.field("fogDensity2", &SkyAssets::fogDensity2);
    it.field("fogEndDistance2", &SkyAssets::fogEndDistance2);
    it.field("fogMode2", &SkyAssets::fogMode2);
    it.field("fogStartDistance2", &SkyAssets::fogStartDistance2);
}
DORVO_CLASS(SkyAssets);

}  // namespace dorvo
