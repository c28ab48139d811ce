#pragma once
#include <filesystem>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/ClassInfo.h"

namespace dorvo {

/// What the framework's own sources say of its classes, and their descriptions at run time don't: comments, the names
/// of arguments, and the events that are sent.
class Sources {
public:
    /// Reads every header and source below a folder.
    explicit Sources(const std::filesystem::path& folder);

    /// The comment above a class, and where to read on.
    std::string introduction(const std::string& cls) const;
    const std::set<std::string>& events(const std::string& cls) const { return of(cls).events; }

    /// `names` has one for each parameter; where the sources have none, it is empty.
    struct Member {
        std::vector<std::string> names;
        std::string comment;
    };
    Member operation(const ClassInfo& owner, const Operation& operation) const;
    std::string comment(const ClassInfo& owner, const Property& property) const;

private:
    struct Argument {
        std::string type, name;
    };
    using Arguments = std::vector<Argument>;
    /// `it.operation("show", &DorvoPanel::show)`, or with a lambda, which has its arguments itself.
    struct Entry {
        std::string name, owner, target;
        Arguments arguments;
    };
    struct Class {
        std::string header, introduction;
        std::string body, code;  // as it stands, and with blanks in its comments and texts
        std::vector<std::string> bases;
        std::vector<Entry> entries;
        std::set<std::string> events;
    };
    struct Declaration {
        Arguments arguments;
        std::string comment;
    };

    void readClasses(const std::string& path, std::string_view source);
    void readDescriptions(std::string_view source);
    void readEvents(std::string_view source);
    const Class& of(const std::string& cls) const;
    std::vector<Declaration> declared(const std::string& cls, const std::string& member) const;

    static Arguments argumentsIn(std::string_view list);
    static std::optional<std::size_t> firstOf(const Arguments& arguments, const Operation& operation);
    static int fit(const Arguments& arguments, const Operation& operation);

    std::map<std::string, Class> classes_;  // "" has the descriptions that several classes share
};

}  // namespace dorvo
