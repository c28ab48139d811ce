#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/object/Value.h"

/// JSON and values: an object is a `Dictionary`, an array a `List`, null is none. Keys keep their order; whole numbers
/// are 64 bits wide and stay apart from fractions.
namespace dorvo {
class ClassInfo;
class Dictionary;
struct Parameter;
}  // namespace dorvo

namespace dorvo::json {

/// Fails with a `FormatError` that says where, and quotes nothing. Half an emoji and bytes that are no text become
/// U+FFFD: players type them, and servers cut texts anywhere.
Value parse(std::string_view text);
/// Without white space. An object that is no `Dictionary` and no `List` is written by its description: each value that
/// can be read and written, those of the bases first.
std::string write(const Value& value);
/// An object to be written: `json::object({{"code", 100}, {"msg", "ok"}})`.
Ref<Dictionary> object(std::initializer_list<std::pair<const char*, Value>> fields);
/// Whether a text is read back as it was written, byte for byte.
bool canSpell(std::string_view text);

/// Sets what a dictionary has by name, in an object or record. What it doesn't have keeps its value, and so does what
/// is null and can't be none; names that the object doesn't know are passed over. Records inside are made and filled
/// likewise.
void fill(Object& object, const Value& values);

/// Plain JSON as a described parameter takes it: lists of numbers become vectors, rotations, colours and rectangles.
/// `makeObject` answers objects, from whatever stands in their place.
using MakeObject = std::function<Value(const ClassInfo& wanted, const Value& plain)>;
Value adapt(const Parameter& wanted, const Value& plain, const MakeObject& makeObject);

}  // namespace dorvo::json
