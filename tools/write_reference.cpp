// The reference for script authors: every class as annotations, which people read and script editors complete from.
#include <algorithm>
#include <cstdio>
#include <set>
#include <string>

#include "engine/files/Files.h"
#include "engine/object/ClassOf.h"
#include "engine/script/EngineClasses.h"
#include "script/FrameworkClasses.h"

using namespace dorvo;

namespace {

std::string typeOf(const Parameter& parameter) {
    static const char* const names[] = {"any",        "boolean", "number", "string", "Vector2",  "Vector3", "Vector4",
                                        "Quaternion", "Color",   "Rect",   "Object", "function", "any[]",   "any"};
    if (parameter.classInfo) return parameter.classInfo().name;
    return parameter.item ? typeOf(*parameter.item) + "[]" : names[static_cast<int>(parameter.kind)];
}

/// "fun(self: DorvoPanel, a: number, b?: string): boolean". Parameters have no names of their own.
std::string formOf(const Operation& operation, const std::string& self) {
    std::string given = self.empty() ? "" : "self: " + self;
    char name = 'a';
    for (const Parameter& parameter : *operation.parameters) {
        if (!given.empty()) given += ", ";
        if (parameter.kind == ParameterKind::rest) given += "...";
        else given += name++ + std::string(parameter.optional ? "?: " : ": ") + typeOf(parameter);
    }
    return "fun(" + given + ")" + (operation.answer ? ": " + typeOf(*operation.answer) : "");
}

std::string field(const std::string& name, const std::string& type, const std::string& remark = {}) {
    return "---@field " + name + " " + type + (remark.empty() ? "" : " # " + remark) + "\n";
}

std::string fieldsOf(const std::vector<Overloads>& all, const std::string& self = {}) {
    std::string text;
    for (const Overloads& overloads : all)
        for (const Operation& operation : overloads.operations) text += field(overloads.name, formOf(operation, self));
    return text;
}

std::string fieldsOf(const std::vector<Property>& all, const std::string& place) {
    std::string text;
    for (const Property& property : all) {
        std::string remark = place;
        if (property.setter.operations.empty()) remark += remark.empty() ? "read only" : ", read only";
        if (property.saved) remark += "templates set it";
        text += field(property.name, typeOf(*property.getter.operations.front().answer), remark);
    }
    return text;
}

std::string entryOf(const ClassInfo& info) {
    std::string text = "\n---@class " + info.name + (info.base ? " : " + info.base->name : "") + "\n";
    for (const auto& [name, value] : info.constants)
        text += field(name, value.isText() ? "string" : "number", value.toText());
    text += fieldsOf(info.statics, "of the class") + fieldsOf(info.properties, "");
    text += fieldsOf({info.makers}) + fieldsOf(info.functions) + fieldsOf(info.operations, info.name);
    text += info.name + " = {}\n";
    return info.module.empty() ? text : text + info.module + "." + info.name + " = " + info.name + "\n";
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 2)
        return std::fputs("write_reference FILE\n  Writes what every class offers to scripts.\n", stderr), 2;
    registerEngineClasses();
    registerFrameworkClasses();
    std::vector<const ClassInfo*> classes = ClassRegistry::all();
    std::ranges::sort(classes, {}, &ClassInfo::name);

    std::string text =
        "---@meta\n-- What every class offers to scripts. The build writes this file: don't change it.\n";
    std::set<std::string> modules{""};
    for (const ClassInfo* info : classes)
        if (modules.insert(info->module).second) text += info->module + " = {}\n";
    for (const ClassInfo* info : classes) text += entryOf(*info);
    try {
        Files::write(arguments[1], Bytes(text.begin(), text.end()));
        return 0;
    } catch (const Error& error) {
        std::fprintf(stderr, "write_reference: %s\n", error.what());
        return 1;
    }
}
