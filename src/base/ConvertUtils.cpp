/*
 * Converts between bytes, texts and numbers without keeping any state.
 */
#include "base/ConvertUtils.h"

#include "engine/data/Xml.h"
#include "engine/object/Text.h"

namespace dorvo {

std::string ConvertUtils::byteArrayToString(const Bytes& bytes) { return text::fromUnits(text::toUnits(view(bytes))); }

Bytes ConvertUtils::stringToByteArray(const std::optional<std::string>& text) {
    return text ? Bytes(text->begin(), text->end()) : Bytes();
}

std::int32_t ConvertUtils::longToInt(std::int64_t number) {
    // The cast drops the upper bits, so a number that doesn't fit comes back changed: 2147483648
    // turns into -2147483648 and is refused.
    if (number != static_cast<std::int32_t>(number))
        throw ArgumentError(std::to_string(number) + " has more than 32 bits");
    return static_cast<std::int32_t>(number);
}

std::string ConvertUtils::arrayToString(const std::vector<std::string>& items, const std::string& separator) {
    std::string text;
    // Compares addresses, not texts, so a later item equal to the first still gets its separator:
    // "a", "a" gives "a,a".
    for (const std::string& item : items) text += (&item == items.data() ? "" : separator) + item;
    return text;
}

std::string ConvertUtils::ConvertXmlToString(const pugi::xml_document& document) { return xml::write(document); }

}  // namespace dorvo
