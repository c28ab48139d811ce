/*
 * Builds an XML report in one string and writes it to disk at the end. DumpToXml goes through the
 * roots in turn: the statics of the registered classes, the kept containers and the objects held
 * by scripts. A value passes through writeField to writeContent, which prints a leaf or descends
 * into items or fields, whose values come back to writeContent. seenObjects is shared by the whole
 * run: it ends cycles, and together with the order of the roots it decides where an object is
 * written out. The depth string is both the indentation and the measure of nesting.
 */
#include "diagnostics/HeapDump.h"

#include "diagnostics/TypeEx.h"
#include "engine/assets/Asset.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/log/Log.h"
#include "engine/object/Text.h"
#include "engine/scene/SceneObject.h"
#include "resources/loading/Kept.h"
#include "script/LuaScriptMgr.h"

namespace dorvo {
namespace {

/// In blanks. Scripts can chain objects without end, and XML readers refuse what is nested much deeper.
constexpr std::size_t deepest = 400;

// Goes through the text by code points; text::next moves the position on, which is why the loop
// has no step of its own. What falls outside the allowed ranges becomes U+FFFD. That includes tabs
// and line breaks, as they lie below the blank, so an escaped text stays on one line.
std::string escaped(std::string_view raw) {
    std::string safe;
    for (std::size_t at = 0; at < raw.size();) {
        char32_t one = text::next(raw, at);
        bool isAllowed = (one >= ' ' && one < 0xD800) || (one >= 0xE000 && one < 0xFFFE) || one >= 0x10000;
        switch (one) {
            case '&': safe += "&amp;"; break;
            case '<': safe += "&lt;"; break;
            case '>': safe += "&gt;"; break;
            case '"': safe += "&quot;"; break;
            case '\'': safe += "&apos;"; break;
            default: text::append(safe, isAllowed ? one : 0xFFFD);
        }
    }
    return safe;
}

// The blank in front lets callers chain attributes directly after a tag name. Only the value is
// escaped, so the name must already be valid XML.
std::string attribute(const char* name, const Value& value) {
    return std::string(" ") + name + "=\"" + escaped(value.toText()) + "\"";
}

/// None for what isn't an object of the engine.
std::optional<std::string> engineName(Object& object) {
    // Comes before the casts, so that a destroyed object is reported by this text and not asked
    // for its name or owner.
    if (object.isDestroyed()) return "--missing reference--";
    // A component goes by the name of its owner. Without one the answer is an empty name, which
    // still marks it as an engine object, unlike nullopt.
    if (auto* component = dynamic_cast<Component*>(&object))
        return component->owner() ? component->owner()->name() : "";
    if (auto* sceneObject = dynamic_cast<SceneObject*>(&object)) return sceneObject->name();
    if (auto* asset = dynamic_cast<Asset*>(&object)) return asset->name();
    return std::nullopt;
}

/// None for what is no collection.
std::optional<std::vector<Value>> itemsOf(const Value& value) {
    // An empty collection answers an empty vector, not nullopt, so it is still written as an array
    // of length 0. Of a dictionary only the values are followed; its keys don't appear in the
    // report.
    if (Ref<List> list = value.as<List>()) return list->items;
    Ref<Dictionary> dictionary = value.as<Dictionary>();
    if (!dictionary) return std::nullopt;
    std::vector<Value> values;
    for (const auto& entry : dictionary->entries) values.push_back(entry.second);
    return values;
}

// Whatever is neither vector2 nor vector3 gets the size of a Vector4, so call it only once the
// other kinds are ruled out, as writeContent does.
std::size_t sizeOf(Value::Kind small) {
    return small == Value::Kind::vector2   ? sizeof(Vector2)
           : small == Value::Kind::vector3 ? sizeof(Vector3)
                                           : sizeof(Vector4);
}

// None without a script manager or an active state; the field is then written without content.
Value heldByScripts() {
    LuaState* scripts = LuaScriptMgr::Instance ? LuaScriptMgr::Instance->active() : nullptr;
    return scripts ? Value(create<List>(scripts->heldObjects())) : Value();
}

}  // namespace

void HeapDump::DumpToXml() {
    report_.clear();
    write(R"(<?xml version="1.0" encoding="utf-8"?>)");
    write("<statics>");
    for (const ClassInfo* type : ClassRegistry::all()) reportClass(*type);
    for (const KeptContainer& one : keptContainers())
        reportHeld(std::string(one.owner), "kept", create<List>(one.objects()));
    // Last, so that what stands in full here is kept by nobody else.
    reportHeld("ScriptState", "heldObjects", heldByScripts());
    write("</statics>");
    // Has to wait until all roots are done, as they share it. Clearing it releases every object
    // met, and lets a second dump by the same HeapDump start afresh.
    seenObjects.clear();
    Files::write(path.empty() ? Folders::persistentData() + "/heap.xml" : path, std::exchange(report_, {}));
    log::information("OK");
}

// The filter works on the fields, not on the type element: a class with static variables whose
// name doesn't match still appears, but empty.
void HeapDump::reportClass(const ClassInfo& type) {
    if (SkipEmptyTypes && std::ranges::none_of(type.statics, &Property::member)) return;
    write("  <type" + attribute("name", type.name) + ">");
    if (TypeEx::isEnumeration(type)) write(R"(<ignored reason="IsEnum"/>)");
    for (const Property& field : type.statics)
        if (field.member && type.name.find(filter) != std::string::npos) ReportField(nullptr, "    ", field);
    write("  </type>");
}

// Presents a registry as if it were a class with one static variable, so the filter applies to its
// owner's name in the same way.
void HeapDump::reportHeld(const std::string& owner, const std::string& name, const Value& objects) {
    write("  <type" + attribute("name", owner) + ">");
    if (owner.find(filter) != owner.npos) writeField("    ", "List(Object)", name, objects);
    write("  </type>");
}

void HeapDump::ReportField(Object* root, const std::string& depth, const Property& field) {
    const Operation& getter = field.getter.operations.front();
    std::string type = TypeEx::GetFormattedName(*getter.answer);
    Value value;
    try {
        // The getter runs before any tag of the field is written. If it throws an Error, one line
        // of text takes the place of the whole field, no element stays open, and the dump goes on.
        // For static variables root is null.
        value = getter.call(root, {});
    } catch (const Error& error) {
        return write(escaped(std::string("Exception: ") + error.what() + " on " + type + " " + field.name));
    }
    writeField(depth, type, field.name, value);
}

// "type" is the declared type and "runtimetype" that of the value found, so the two can differ.
void HeapDump::writeField(const std::string& depth, const std::string& type, const std::string& name,
                          const Value& value) {
    write(depth + "<field" + attribute("type", type) + attribute("name", name) +
          attribute("runtimetype", TypeEx::GetFormattedName(value)) + ">");
    writeContent(depth + "  ", value);
    write(depth + "</field>");
}

void HeapDump::writeContent(const std::string& depth, const Value& value) {
    using Kind = Value::Kind;
    if (Object* object = value.object().behind()) {
        // Each step from an object to one in its fields or items adds two blanks. Down a chain of
        // fields from a static variable, the first object is at 6, the 198th at 400 and still
        // written, the 199th at 402 and cut off. This happens before isSeen marks the object, so
        // it can still be written out where a shorter path leads to it.
        if (depth.size() > deepest)
            return write("Exception: nested too deeply on " + escaped(object->classInfo().name));
        std::optional<std::vector<Value>> items = itemsOf(value);
        if (!items) return GatherFromRootRecursively(*object, depth);
        // Asking also marks the collection, so one that contains itself ends here.
        if (isSeen(*object)) return write(depth + "<null/>");
        return writeItems(depth, *items);
    }
    if (value.isNone()) return;
    // A text is given by its length alone; its content stays out of the report.
    if (value.isText()) return write(depth + "<string" + attribute("length", text::length(value.text())) + "/>");
    if (value.kind() == Kind::bytes) return writeArray(depth, value.bytes().size());
    if (value.isNumber() || value.kind() == Kind::flag)
        return write(depth + "<value" + attribute("value", value) + "/>");
    write(depth + "<struct" + attribute("size", sizeOf(value.kind())) + "/>");
}

// The extra attribute starts at exactly 100: a length of 99 goes without it.
void HeapDump::writeArray(const std::string& depth, std::size_t length) {
    write(depth + "<array" + attribute("length", length) + (length >= 100 ? R"( max="max111")" : "") + "/>");
}

// Texts are written bare, objects inside an item element. Items of other kinds only count towards
// the length: a list of three numbers is just an array of length 3.
void HeapDump::writeItems(const std::string& depth, const std::vector<Value>& items) {
    writeArray(depth, items.size());
    for (const Value& item : items) {
        if (item.isText()) writeContent(depth + "  ", item);
        if (!item.object().behind()) continue;
        write(depth + "<item" + attribute("type", TypeEx::GetFormattedName(item)) + ">");
        writeContent(depth + "  ", item);
        write(depth + "</item>");
    }
}

void HeapDump::GatherFromRootRecursively(Object& root, const std::string& depth) {
    // Ask once and keep the answer: isSeen marks the object, so a second call would be true even
    // at the first meeting. Marking before the fields are followed also stops an object that leads
    // back to itself. Engine objects carry the answer as an attribute, others get a seen element.
    bool seen = isSeen(root);
    if (!WriteEngineObjectData(depth, root, seen) && seen) write(depth + "<seen/>");
    if (seen) return;
    for (const Property* field : TypeEx::EnumerateAllFields(root.classInfo())) ReportField(&root, depth, *field);
}

/// False, and no line, for what isn't an object of the engine.
bool HeapDump::WriteEngineObjectData(const std::string& depth, Object& object, bool seen) {
    std::optional<std::string> name = engineName(object);
    if (!name) return false;
    write(depth + "<engineObject" + attribute("type", object.classInfo().name) + attribute("name", *name) +
          attribute("seen", seen) + "/>");
    return true;
}

/// And from now on it is.
bool HeapDump::isSeen(Object& object) { return !seenObjects.try_emplace(&object, &object).second; }

void HeapDump::describe(ClassOf<HeapDump>& it) {
    it.extends<Object>();
    it.constructor();
    it.function("DoStuff", &HeapDump::DoStuff);
    it.operation("DumpToXml", &HeapDump::DumpToXml);
    it.variable("path", &HeapDump::path);
    it.variable("filter", &HeapDump::filter);
    it.variable("SkipEmptyTypes", &HeapDump::SkipEmptyTypes);
}
DORVO_CLASS(HeapDump);

}  // namespace dorvo
