/*
 * Registers the base class of assets, with its name reached through the accessors.
 */
#include "engine/assets/Asset.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

void Asset::describe(ClassOf<Asset>& it) {
    it.extends<Object>();
    it.field("name", &Asset::name, &Asset::setName);
}
DORVO_CLASS(Asset);

}  // namespace dorvo
