// The reference for script authors: every class as annotations, which people read and script editors complete from.
#include <algorithm>
#include <cctype>
#include <cstdio>
#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/files/Files.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/script/EngineClasses.h"
#include "script/FrameworkClasses.h"

using namespace dorvo;

namespace {

using Names = std::vector<std::string>;

bool isOfAName(char letter) { return std::isalnum(static_cast<unsigned char>(letter)) || letter == '_'; }

/// Of "const Ref<Transform>& parent = nullptr". Empty when there is only a type.
std::string nameIn(const std::string& parameter) {
    const std::string declared = text::trim(parameter.substr(0, parameter.find('=')));
    const auto first = std::find_if_not(declared.rbegin(), declared.rend(), isOfAName).base();
    return first != declared.begin() && first[-1] == ' ' ? std::string(first, declared.end()) : "";
}

/// Of the parameters up to the bracket that closes their list.
Names namesIn(std::string_view list) {
    Names names;
    std::string parameter;
    int depth = 0;
    for (char letter : list) {
        if (depth == 0 && (letter == ',' || letter == ')')) {
            names.push_back(nameIn(std::exchange(parameter, "")));
            if (letter == ')') break;
            continue;
        }
        depth += std::string_view("(<{").find(letter) != list.npos;
        depth -= std::string_view(")>}").find(letter) != list.npos;
        parameter += letter;
    }
    return names;
}

/// What a class's description doesn't know, and the header of its name does.
struct Header {
    std::string path, source;

    /// The comment above the class, and where to read on.
    std::string introduction(const std::string& name) const {
        std::string comment;
        for (const std::string& line : text::split(source, "\n")) {
            if (line.starts_with("class " + name + " ")) return comment + "--- (" + path + ")\n";
            comment = line.starts_with("///") ? comment + "---" + line.substr(3) + "\n" : "";
        }
        return "";
    }

    /// None unless there is just one way to read them.
    Names parameterNames(const std::string& operation, std::size_t count) const {
        std::set<Names> found;
        const std::string opening = " " + operation + "(";
        for (std::size_t at = source.find(opening); at != source.npos; at = source.find(opening, at + 1)) {
            const Names names = namesIn(std::string_view(source).substr(at + opening.size()));
            if (names.size() == count && std::ranges::count(names, "") == 0) found.insert(names);
        }
        return found.size() == 1 ? *found.begin() : Names();
    }
};

/// By their names without the ending.
std::map<std::string, Header> headersIn(const std::filesystem::path& sources) {
    std::map<std::string, Header> headers;
    for (const std::filesystem::path& file : std::filesystem::recursive_directory_iterator(sources))
        if (file.extension() == ".h")
            headers[file.stem()] = {"src" / file.lexically_relative(sources), Files::readText(file)};
    return headers;
}

std::string typeOf(const Parameter& parameter) {
    static const char* const names[] = {"any",        "boolean", "number", "string", "Vector2",  "Vector3", "Vector4",
                                        "Quaternion", "Color",   "Rect",   "Object", "function", "any[]",   "any"};
    if (parameter.classInfo) return parameter.classInfo().name;
    return parameter.item ? typeOf(*parameter.item) + "[]" : names[static_cast<int>(parameter.kind)];
}

/// "fun(self: DorvoPanel, seconds: number, label?: string): boolean". Without `names` the parameters are a, b, c.
std::string formOf(const Operation& operation, const std::string& self, const Names& names) {
    std::string given = self.empty() ? "" : "self: " + self;
    for (std::size_t i = 0; i < operation.parameters->size(); ++i) {
        const Parameter& parameter = (*operation.parameters)[i];
        const std::string name = names.empty() ? std::string(1, static_cast<char>('a' + i)) : names[i];
        if (!given.empty()) given += ", ";
        if (parameter.kind == ParameterKind::rest) given += "...";
        else given += name + (parameter.optional ? "?: " : ": ") + typeOf(parameter);
    }
    return "fun(" + given + ")" + (operation.answer ? ": " + typeOf(*operation.answer) : "");
}

std::string field(const std::string& name, const std::string& type, const std::string& remark = {}) {
    return "---@field " + name + " " + type + (remark.empty() ? "" : " # " + remark) + "\n";
}

std::string fieldsOf(const std::vector<Overloads>& all, const Header& header, const std::string& self = {}) {
    std::string text;
    for (const Overloads& overloads : all) {
        for (const Operation& operation : overloads.operations) {
            const Names names = header.parameterNames(overloads.name, operation.parameters->size());
            text += field(overloads.name, formOf(operation, self, names));
        }
    }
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

std::string entryOf(const ClassInfo& info, const Header& header) {
    std::string text = "\n" + header.introduction(info.name);
    text += "---@class " + info.name + (info.base ? " : " + info.base->name : "") + "\n";
    for (const auto& [name, value] : info.constants)
        text += field(name, value.isText() ? "string" : "number", value.toText());
    text += fieldsOf(info.statics, "of the class") + fieldsOf(info.properties, "");
    text += fieldsOf({info.makers}, header) + fieldsOf(info.functions, header);
    text += fieldsOf(info.operations, header, info.name);
    text += info.name + " = {}\n";
    return info.module.empty() ? text : text + info.module + "." + info.name + " = " + info.name + "\n";
}

std::string reference(const std::string& sources) {
    registerEngineClasses();
    registerFrameworkClasses();
    std::vector<const ClassInfo*> classes = ClassRegistry::all();
    std::ranges::sort(classes, {}, &ClassInfo::name);

    std::string text =
        "---@meta\n-- What every class offers to scripts. The build writes this file: don't change it.\n";
    std::set<std::string> modules{""};
    for (const ClassInfo* info : classes)
        if (modules.insert(info->module).second) text += info->module + " = {}\n";
    std::map<std::string, Header> headers = headersIn(sources);
    for (const ClassInfo* info : classes) text += entryOf(*info, headers[info->name]);
    return text;
}

}  // namespace

int main(int count, char** arguments) {
    constexpr const char* help = "write_reference FILE SRC\n  Writes what every class offers to scripts.\n";
    if (count != 3) return std::fputs(help, stderr), 2;
    try {
        Files::write(arguments[1], reference(arguments[2]));
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "write_reference: %s\n", error.what());
        return 1;
    }
}
