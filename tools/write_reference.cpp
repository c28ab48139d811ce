// The reference for script authors: every class as annotations, which people read and script editors complete from.
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <set>
#include <string>
#include <vector>

#include "core/DorvoDebug.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/platform/Platform.h"
#include "engine/script/EngineClasses.h"
#include "reference/Sources.h"
#include "script/FrameworkClasses.h"
#include "script/LuaState.h"

using namespace dorvo;

namespace {

// A class wins over everything else, then a list's item, then the plain kind. Lists recurse, so a
// list of number lists becomes "number[][]". The kind's value is the index into the names, so
// their order must follow ParameterKind: a new kind in the enumeration needs its name at the same
// position.
std::string typeOf(const Parameter& parameter) {
    static const char* const names[] = {"any",        "boolean", "number", "string", "Vector2",  "Vector3", "Vector4",
                                        "Quaternion", "Color",   "Rect",   "Object", "function", "any[]",   "any"};
    if (parameter.classInfo) return parameter.classInfo().name;
    return parameter.item ? typeOf(*parameter.item) + "[]" : names[static_cast<int>(parameter.kind)];
}

/// As an argument of a script's function.
std::string written(const std::string& name, std::size_t index) {
    // Lua doesn't accept its reserved words as parameter names, so one listed here gets an
    // underscore: "end" becomes "end_".
    static const std::set<std::string> keywords{"and", "end", "function", "in",   "local", "nil",
                                                "not", "or",  "repeat",   "then", "until"};
    // The braces make a string of one character: index 0 gives "a", index 2 gives "c". The index
    // counts all parameters, not only the nameless ones, so a nameless third one is "c" even after
    // two with names.
    if (name.empty()) return {static_cast<char>('a' + index)};
    return keywords.contains(name) ? name + "_" : name;
}

/// "fun(self: DorvoPanel, seconds: number, label?: string): boolean". What has no name is called a, b, c.
std::string formOf(const Operation& operation, const std::string& self, const std::vector<std::string>& names) {
    // With a self the function reads as a method, called with a colon; an empty one leaves it out,
    // for calls with a dot.
    std::string given = self.empty() ? "" : "self: " + self;
    for (std::size_t i = 0; i < operation.parameters->size(); ++i) {
        // Names and parameters are matched by position, so the names must reach as far as the last
        // parameter that isn't the rest. The rest needs neither name nor type.
        const Parameter& parameter = (*operation.parameters)[i];
        if (!given.empty()) given += ", ";
        if (parameter.kind == ParameterKind::rest)
            given += "...";
        else
            given += written(names[i], i) + (parameter.optional ? "?: " : ": ") + typeOf(parameter);
    }
    // Without an answer the form ends at the bracket and promises no result.
    return "fun(" + given + ")" + (operation.answer ? ": " + typeOf(*operation.answer) : "");
}

// For example "x", "number" and "read only" give "---@field x number # read only".
std::string field(const std::string& name, const std::string& type, const std::string& remark = {}) {
    return "---@field " + name + " " + type + (remark.empty() ? "" : " # " + remark) + "\n";
}

// Joins what the registry knows about a class, its types and members, with what only the C++
// sources know: comments, parameter names and events.
class Reference {
public:
    explicit Reference(const std::string& project) : sources_(project + "/src") {}

    // The order matters to script editors: the fields have to follow their "---@class" line, and
    // the table after them is what the whole block describes. The empty line in front keeps it
    // apart from the previous entry.
    std::string entryOf(const ClassInfo& info) {
        std::string text = "\n" + sources_.introduction(info.name);
        std::string events;
        for (const std::string& event : sources_.events(info.name)) events += (events.empty() ? "" : ", ") + event;
        // The bare dashes end the introduction's paragraph, so that the events stand in one of
        // their own.
        if (!events.empty()) text += "---\n--- Sends " + events + ".\n";
        text += "---@class " + info.name + (info.base ? " : " + info.base->name : "") + "\n";
        // A constant's value is shown as the remark behind its type.
        for (const auto& [name, value] : info.constants)
            text += field(name, value.isText() ? "string" : "number", value.toText());
        // The third argument picks the overload for properties. It becomes the start of their
        // remarks.
        text += fieldsOf(info, info.statics, "of the class") + fieldsOf(info, info.properties, "");
        // The makers are a single set of overloads, so the braces make a list of one. Neither they
        // nor the functions get a self.
        text += fieldsOf(info, {info.makers}) + fieldsOf(info, info.functions);
        text += fieldsOf(info, info.operations, info.name);
        text += info.name + " = {}\n";
        // A class in a module is reachable by both names: Panel in module M adds "M.Panel =
        // Panel". The table M must have been written before this line.
        return info.module.empty() ? text : text + info.module + "." + info.name + " = " + info.name + "\n";
    }

private:
    // Each overload gets a field line of its own under the same name.
    std::string fieldsOf(const ClassInfo& info, const std::vector<Overloads>& all, const std::string& self = {}) {
        std::string text;
        for (const Overloads& overloads : all) {
            std::string before;
            for (const Operation& operation : overloads.operations) {
                const Sources::Member member = sources_.operation(info, operation);
                // Neighbouring overloads with the same comment show it once: comments A, A, B give
                // A, two fields, B, one field. An overload without a comment resets this, so A,
                // none, A shows A twice.
                if (member.comment != before) text += remark(before = member.comment);
                text += field(overloads.name, formOf(operation, self, member.names));
            }
        }
        return text;
    }

    std::string fieldsOf(const ClassInfo& info, const std::vector<Property>& all, const std::string& place) {
        std::string text;
        for (const Property& property : all) {
            std::string remarks = place;
            // A property counts as read only when its setter has no operations.
            if (property.setter.operations.empty()) remarks += remarks.empty() ? "read only" : ", read only";
            if (property.saved) remarks += "templates set it";
            text += remark(sources_.comment(info, property));
            // The type is what the first getter answers, so every property needs a getter with an
            // answer.
            text += field(property.name, typeOf(*property.getter.operations.front().answer), remarks);
        }
        return text;
    }

    // Only the start gets dashes, so the comment has to be a single line. An empty one adds
    // nothing.
    static std::string remark(const std::string& comment) { return comment.empty() ? "" : "--- " + comment + "\n"; }

    const Sources sources_;
};

/// Vectors, colours and their like are scripts. They are asked themselves what they have.
constexpr std::string_view describeValues = R"(
local folder = ...
local text, names = {}, { "Vector2", "Vector3", "Vector4", "Quaternion", "Color", "Rect", "Int64", "Frame" }
local function add(line) text[#text + 1] = line .. "\n" end
local function sorted(entries)
    local keys = {}
    for key in pairs(entries or {}) do keys[#keys + 1] = key end
    table.sort(keys)
    return keys
end
local function upvalue(called, name)
    for i = 1, called and debug.getinfo(called, "u").nups or 0 do
        local found, value = debug.getupvalue(called, i)
        if found == name then return value end
    end
end
local function typeOf(value)
    for _, name in ipairs(names) do
        if type(value) == "table" and getmetatable(value) == _G[name] then return name end
    end
    return type(value)
end
local function arguments(called)
    local all = {}
    for i = 1, debug.getinfo(called, "u").nparams do all[i] = debug.getlocal(called, i) end
    return all
end
local function addComment(called)
    local place, lines = debug.getinfo(called, "S"), {}
    for line in io.lines(folder .. place.source:match("%w+$") .. ".lua") do lines[#lines + 1] = line end
    local first = place.linedefined
    while lines[first - 1]:sub(1, 4) == "--- " do first = first - 1 end
    for i = first, place.linedefined - 1 do add(lines[i]) end
end
local function addFunctions(owner, entries)
    for _, key in ipairs(sorted(entries)) do
        local value = entries[key]
        if type(value) == "function" and key:sub(1, 2) ~= "__" then
            addComment(value)
            local given = arguments(value)
            local isMethod = given[1] == "self" and table.remove(given, 1)
            if key == "New" then add("---@return " .. owner) end
            add("function " .. owner .. (isMethod and ":" or ".") .. key .. "(" .. table.concat(given, ", ") .. ") end")
        end
    end
end

for _, name in ipairs(names) do
    local class = _G[name]
    local value = class.New and class.New(0)
    add("\n---@class " .. name)
    if type(value) == "table" then
        for _, field in ipairs(arguments(class.New)) do add("---@field " .. field .. " number") end
        local properties, constants = upvalue(class.__index, "properties"),
                                      upvalue(getmetatable(class).__index, "constants")
        for _, key in ipairs(sorted(properties)) do
            add("---@field " .. key .. " " .. typeOf(properties[key](value)) .. " # read only")
        end
        for _, key in ipairs(sorted(constants)) do add("---@field " .. key .. " " .. name .. " # of the class") end
    end
    add(name .. " = {}")
    addFunctions(name, class)
    for _, key in ipairs(sorted(class)) do
        if type(class[key]) == "table" and key ~= "__index" then
            add(name .. "." .. key .. " = {}")
            addFunctions(name .. "." .. key, getmetatable(class[key]))
        end
    end
end
return table.concat(text)
)";

// Runs the script above in a real Lua state. It makes a sample of each type with New(0) and calls
// the properties on it to learn their types. Properties and constants are found as upvalues called
// "properties" and "constants": if those are renamed in the value scripts, their fields vanish
// without an error.
std::string valueTypes(const std::string& project) {
    // These settings are global to the process and are made before the state exists, so that it
    // starts with them.
    Platform::current = Platform::Kind::windowsEditor;
    DorvoDebug::isEditor = true;
    Folders::set({project, project, project + "/content", project});
    Ref<LuaState> state = create<LuaState>();
    state->Start();
    // The slash at the end is needed: the script appends a name and ".lua" to it, to copy the
    // comments above each function.
    const std::string scripts = project + "/content/scripts/dorvo/zorBex/";
    const std::string text = state->compile(describeValues, "=write_reference")->call({scripts}).text();
    state->close();
    // The text was copied into a C++ string before the state closed, so it outlives it.
    return text;
}

// The classes have to be registered before the registry is asked for them.
std::string reference(const std::string& project) {
    registerEngineClasses();
    registerFrameworkClasses();
    // Sorted below with the classes outside any module first, then by name, so a class that serves
    // as a module has its table before others are put into it.
    std::vector<const ClassInfo*> classes = ClassRegistry::all();
    // A class may be the module of others.
    std::ranges::sort(classes, {}, [](const ClassInfo* info) { return std::pair(!info->module.empty(), info->name); });

    std::string text =
        "---@meta\n-- What every class offers to scripts. The build writes this file: don't change it.\n";
    // Starting with the empty name keeps classes without a module from writing " = {}". Each other
    // module gets its table once, unless it is a class itself, whose entry already creates it.
    std::set<std::string> modules{""};
    for (const ClassInfo* info : classes)
        if (modules.insert(info->module).second && !ClassRegistry::find(info->module)) text += info->module + " = {}\n";
    text += valueTypes(project);
    // One for all classes, so the sources are set up once.
    Reference reference(project);
    for (const ClassInfo* info : classes) text += reference.entryOf(*info);
    return text;
}

}  // namespace

int main(int count, char** arguments) {
    constexpr const char* help =
        "write_reference FILE PROJECT\n  Writes what every class offers to scripts, with the comments of its header.\n";
    // Wrong usage ends with 2, a failure with 1.
    if (count != 3) return std::fputs(help, stderr), 2;
    try {
        // The whole text is made before the writing begins, so an error while collecting leaves
        // the old file as it was.
        Files::write(arguments[1], reference(arguments[2]));
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "write_reference: %s\n", error.what());
        return 1;
    }
}
