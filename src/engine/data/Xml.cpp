/*
 * Reads and writes XML documents with pugixml, and writes described objects as XML. For an object,
 * `put` goes down through lists, dictionaries and properties and adds an element for what it
 * finds; the finished document then goes through the same `write` as a parsed one.
 */
#include "engine/data/Xml.h"

#include <algorithm>

#include "engine/data/Base64.h"
#include "engine/object/ClassOf.h"

namespace dorvo::xml {
namespace {

constexpr int deepest = 256;  // more is an object that holds itself

void put(pugi::xml_node element, const Value& value, int level) {
    // Plain values count as a level too, so that even a text at level 256 fails.
    if (level == deepest) throw FormatError("an object holds itself, and can't be written as XML");
    Object* object = value.object().get();
    if (auto* list = dynamic_cast<List*>(object)) {
        for (const Value& item : list->items) {
            const Ref<Object>& one = item.object();
            // An object in a list gives its element the name of its class; numbers, texts and
            // nulls are called "item".
            put(element.append_child(one ? one->classInfo().name.c_str() : "item"), item, level + 1);
        }
    } else if (auto* dictionary = dynamic_cast<Dictionary*>(object)) {
        for (auto& [key, one] : dictionary->entries) {
            pugi::xml_node child = element.append_child("item");
            // Keys may hold characters that an element name can't, so they go into an attribute.
            child.append_attribute("key") = key.toText().c_str();
            put(child, one, level + 1);
        }
    } else if (object) {
        for (const Property* property : object->classInfo().allProperties()) {
            if (property->setter.operations.empty()) continue;
            Value one = property->getter.operations.front().call(object, {});
            // A property without a value gets no element, whereas an empty list gets an empty one.
            if (!one.isNone()) put(element.append_child(property->name.c_str()), one, level + 1);
        }
    } else if (value.kind() == Value::Kind::flag) {
        element.text() = value.flag();
    } else {
        element.text() = (value.kind() == Value::Kind::bytes ? base64::encode(value.bytes()) : value.toText()).c_str();
    }
}

}  // namespace

pugi::xml_document parse(std::string_view text) {
    pugi::xml_document document;
    // By default pugixml drops comments, the declaration and the document type, and they would be
    // missing when the document is written again.
    unsigned kept = pugi::parse_default | pugi::parse_comments | pugi::parse_declaration | pugi::parse_doctype;
    pugi::xml_parse_result result = document.load_buffer(text.data(), text.size(), kept);
    if (!result) {
        std::string_view before = text.substr(0, result.offset);
        throw FormatError("XML: " + std::string(result.description()) + " in line " +
                          std::to_string(std::count(before.begin(), before.end(), '\n') + 1));
    }
    return document;
}

std::string write(const pugi::xml_document& document, bool indented) {
    struct : pugi::xml_writer {
        std::string text;
        void write(const void* data, std::size_t size) override { text.append(static_cast<const char*>(data), size); }
    } writer;
    document.save(writer, "  ", indented ? pugi::format_indent : pugi::format_raw, pugi::encoding_utf8);
    return writer.text;
}

std::string write(Object& object) {
    pugi::xml_document document;
    // Without this node, pugixml would write a declaration of its own that names no encoding.
    pugi::xml_node declaration = document.append_child(pugi::node_declaration);
    declaration.append_attribute("version") = "1.0";
    declaration.append_attribute("encoding") = "utf-8";
    put(document.append_child(object.classInfo().name.c_str()), Value(&object), 0);
    return write(document);
}

}  // namespace dorvo::xml
