#pragma once
#include <pugixml.hpp>
#include <string>
#include <string_view>

#include "engine/object/Value.h"

/// Texts to and from pugixml's documents, which keep every node and attribute in its order.
namespace dorvo::xml {

/// Comments and the declaration stay in it. Fails with a `FormatError` that says where.
pugi::xml_document parse(std::string_view text);
/// In UTF-8, each element on a line of its own, or all in one.
std::string write(const pugi::xml_document& document, bool indented = true);
/// An object by its description: an element named after its class with one inside for each value that isn't none.
std::string write(Object& object);

}  // namespace dorvo::xml
