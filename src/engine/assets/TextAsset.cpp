/*
 * Decodes an asset's bytes to text whenever it is asked, without keeping the result, and describes
 * both forms as properties with a getter.
 */
#include "engine/assets/TextAsset.h"

#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"

namespace dorvo {

std::string TextAsset::text() const {
    return text::decode({reinterpret_cast<const char*>(bytes_.data()), bytes_.size()});
}

void TextAsset::describe(ClassOf<TextAsset>& it) {
    it.extends<Asset>();
    it.abstract();
    it.property("text", &TextAsset::text);
    it.property("bytes", &TextAsset::bytes);
}
DORVO_CLASS(TextAsset);

}  // namespace dorvo
