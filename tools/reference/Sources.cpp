/*
 * Searches C++ sources as text for classes, for the descriptions that bind them to scripts and for
 * the events they send, and answers with parameter names and comments for what is bound. The
 * constructor fills `classes_` from a folder, and the lookups afterwards just read it. A lookup
 * goes from a bound name through its description to a C++ member, finds the declarations of that
 * member in the class or its bases, and takes the one whose types fit best. Nothing is really
 * parsed: the searches rely on how the sources are laid out, such as classes that begin in the
 * first column.
 */
#include "Sources.h"

#include <algorithm>
#include <cctype>
#include <regex>

#include "engine/files/Files.h"
#include "engine/object/Text.h"

namespace dorvo {
namespace {

bool isOfAName(char letter) { return std::isalnum(static_cast<unsigned char>(letter)) || letter == '_'; }

/// Up to the bracket that closes the one which `text` begins with.
std::string_view bracketed(std::string_view text) {
    // The result keeps the opening bracket and lacks the closing one: "{a(b)c} d" gives "{a(b)c".
    // Round and curly brackets count alike. Text that begins with no bracket gives nothing, and
    // one that is never closed comes back whole.
    int depth = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        depth += text[i] == '{' || text[i] == '(';
        depth -= text[i] == '}' || text[i] == ')';
        if (depth == 0) return text.substr(0, i);
    }
    return text;
}

/// The same with blanks in the place of what comments and texts say: only code is found in it, and the beginnings of
/// comments.
std::string codeOf(std::string_view source) {
    // Length and line breaks must stay those of the source, since positions found in the result
    // are used in the source too. `int a;  // of b` keeps its slashes and loses just the words
    // behind them.
    std::string code(source);
    char quote = 0;
    bool isComment = false;
    for (std::size_t i = 0; i < code.size(); ++i) {
        const char letter = code[i];
        if (letter == '\n') {
            // Neither a quote nor a comment lasts beyond its line, so an odd quote can't blank the
            // rest of the source.
            quote = 0;
            isComment = false;
        } else if (isComment) {
            code[i] = ' ';
        } else if (quote) {
            if (letter == quote)
                quote = 0;
            else
                code[i] = ' ';
            // The character after a backslash is skipped as well, or an escaped quote would end
            // the text too early.
            if (letter == '\\' && i + 1 < code.size()) code[++i] = ' ';
        } else if (letter == '"' || (letter == '\'' && (i == 0 || !isOfAName(code[i - 1])))) {
            // An apostrophe right after a letter or digit separates digits, as in 1'000, and opens
            // nothing.
            quote = letter;
        } else if (source.substr(i).starts_with("//")) {
            // Steps over the second slash, so that both stay visible for `commentAt`.
            ++i;
            isComment = true;
        }
    }
    return code;
}

// Without a colon `rfind` gives npos, which plus one is 0, and the whole name is returned.
std::string lastName(const std::string& qualified) { return qualified.substr(qualified.rfind(':') + 1); }

/// The words of the `///` lines that end where `declaration` begins, or of the remark behind it.
std::string commentAt(std::string_view source, std::string_view code, std::size_t declaration) {
    // `declaration` is a position in both texts, which must be of equal length. The same wrap from
    // npos to 0 gives the start of the first line.
    std::size_t line = source.rfind('\n', declaration) + 1;
    std::string comment;
    for (std::size_t end = line; end > 1;) {
        // `end - 2` steps over the line break that ends the line above, so this finds the start of
        // that line.
        const std::size_t start = source.rfind('\n', end - 2) + 1;
        const std::string above = text::trim(source.substr(start, end - start));
        if (!above.starts_with("///") || start == 0) break;
        // Lines are met from the bottom up, so each goes in front of what has been gathered.
        comment = text::trim(above.substr(3)) + (comment.empty() ? "" : " " + comment);
        end = start;
    }
    if (!comment.empty()) return comment;
    // A declaration may take several lines, so the remark is looked for up to the end of the line
    // with its first ";" or "{".
    const std::size_t end = code.find('\n', code.find_first_of(";{", declaration));
    const std::size_t remark = code.substr(0, end).find("//", line);
    if (remark == code.npos) return "";
    // Found in the code, where slashes within texts are blanked, but taken from the source, where
    // its words still are.
    const std::string_view said = source.substr(remark, end - remark);
    // Drops the marks of "//", "///" and "///<". A remark of nothing but marks gives npos here,
    // which the minimum turns into an empty text.
    return text::trim(said.substr(std::min(said.find_first_not_of("/<"), said.size())));
}

}  // namespace

Sources::Sources(const std::filesystem::path& folder) {
    for (const std::filesystem::path& file : std::filesystem::recursive_directory_iterator(folder)) {
        if (file.extension() != ".h" && file.extension() != ".cpp") continue;
        const std::string source = Files::readText(file);
        // Classes are taken from headers, descriptions and events from both kinds of file. No
        // class is looked up while reading, so a description may come before the class it is
        // about.
        if (file.extension() == ".h") readClasses("src" / file.lexically_relative(folder), source);
        readDescriptions(source);
        readEvents(source);
    }
}

void Sources::readClasses(const std::string& path, std::string_view source) {
    // Captures the last part of a public base's name: "public ui::Widget" gives "Widget", the form
    // in which classes are stored.
    static const std::regex word("public (?:[\\w]+::)*(\\w+)");
    const std::string code = codeOf(source);
    std::string comment;
    for (std::size_t at = 0, end; at < source.size(); at = end + 1) {
        end = std::min(source.find('\n', at), source.size());
        const std::string_view line = source.substr(at, end - at);
        const bool isClass = line.starts_with("class ") || line.starts_with("struct ");
        // A ";" before any "{" means a forward declaration, which has no body to record.
        const std::size_t opening = isClass ? source.find_first_of("{;", at) : source.npos;
        if (opening != source.npos && source[opening] == '{') {
            const std::string head(source.substr(at, opening - at));
            const std::size_t name = head.find(' ') + 1;
            // The name runs from the first blank to the next blank, colon or line break: "class
            // Button : public Widget" gives "Button".
            Class& found = classes_[head.substr(name, head.find_first_of(" :\n", name) - name)];
            found.header = path;
            found.introduction = comment;
            // The end is measured in the blanked code, where brackets within comments and texts
            // don't count. The body is then cut to the same length, so a position in one is valid
            // in the other.
            found.code = bracketed(std::string_view(code).substr(opening));
            found.body = source.substr(opening, found.code.size());
            for (std::sregex_iterator base(head.begin(), head.end(), word), none; base != none; ++base)
                found.bases.push_back((*base)[1]);
        }
        // Any line without "///" empties this, so an introduction has to stand directly above its
        // class.
        comment = line.starts_with("///") ? comment + "---" + std::string(line.substr(3)) + "\n" : "";
    }
}

void Sources::readDescriptions(std::string_view source) {
    static const std::regex target("&([A-Za-z_][\\w:]*)");
    constexpr std::string_view opening = "(ClassOf<";
    for (std::size_t at = source.find(opening); at != source.npos; at = source.find(opening, at + 1)) {
        const std::size_t named = at + opening.size(), close = source.find('>', named);
        const std::size_t end = source.find(')', close);
        // Passes over mentions of `ClassOf<` that don't open a function's body. `end + 2` below is
        // then the place of its "{".
        if (close == source.npos || !source.substr(end).starts_with(") {")) continue;
        const std::string cls = lastName(std::string(source.substr(named, close - named)));
        const std::string_view body = bracketed(source.substr(end + 2));
        std::vector<Entry> entries;
        std::string scriptName = cls;
        for (std::size_t next = body.find("it."); next != body.npos; next = body.find("it.", next + 1)) {
            const std::size_t call = body.find('(', next);
            if (call == body.npos) break;
            const std::string_view given = bracketed(body.substr(call));
            const std::size_t first = given.find('"'), last = given.find('"', first + 1);
            // When no text is given, `first` is npos, the second search starts at 0 and fails too,
            // and the call is skipped.
            if (last == given.npos) continue;
            Entry entry{.name = std::string(given.substr(first + 1, last - first - 1)), .owner = cls};
            // The entries are filed under the name that scripts use, while their owner remains the
            // C++ class, where the member is declared.
            if (body.substr(next).starts_with("it.name(")) scriptName = entry.name;
            const std::string rest(given.substr(last));
            // Whichever comes first decides: a lambda brings its own parameters, while "&" names a
            // member to look up. The "&" of a lambda's reference parameters comes after "[](" and
            // so doesn't mislead.
            if (const std::size_t lambda = rest.find("[]("), member = rest.find('&'); lambda < member) {
                entry.arguments = argumentsIn(std::string_view(rest).substr(lambda + 3));
            } else if (std::smatch match; std::regex_search(rest, match, target)) {
                const std::string path = match[1];
                // "&Button::setText" gives the target "setText" and the owner "Button". If the
                // same source has "using Button = ui::PushButton;", the owner becomes
                // "PushButton".
                entry.target = lastName(path);
                if (path.find(':') != path.npos) entry.owner = lastName(path.substr(0, path.rfind("::")));
                const std::string alias = "using " + entry.owner + " = ";
                if (const std::size_t real = source.find(alias); real != source.npos) {
                    const std::size_t begin = real + alias.size();
                    entry.owner = lastName(std::string(source.substr(begin, source.find(';', begin) - begin)));
                }
            }
            entries.push_back(std::move(entry));
        }
        // Entries described under these names go under the empty name, which the lookups try for
        // any class after its own. Their targets are then searched in the class that was asked
        // about, not in the entry's owner.
        const bool isShared = cls == "T" || cls == "Self" || cls == "Widget" || cls == "Bar";
        std::vector<Entry>& all = classes_[isShared ? "" : scriptName].entries;
        all.insert(all.end(), entries.begin(), entries.end());
    }
}

/// Within the operations of a class, whatever sends an event with one of the listed names.
void Sources::readEvents(std::string_view source) {
    // Takes the class from the start of an operation's definition: "void Button::onTap(" gives
    // "Button".
    static const std::regex definition("^[\\w:<>&* ]*?(\\w+)::~?\\w+\\(");
    // Matches a call whose first argument is the event's name, bare or wrapped: `send(Event::Tap)`
    // and `send(create<DorvoEvent>(Event::Tap))` both give "send" and "Tap".
    static const std::regex sending("\\b(\\w+)\\((?:create<DorvoEvent>\\()?(?:Dorvo)?Event(?:Enum)?::(\\w+)");
    std::string cls;
    for (const std::string& line : text::split(source, "\n")) {
        std::smatch match;
        // Definitions begin in the first column, so the indented lines after one keep its class.
        if (!line.empty() && isOfAName(line[0]) && std::regex_search(line, match, definition)) cls = match[1];
        if (line.find("Event") == line.npos || cls.empty()) continue;
        for (std::sregex_iterator one(line.begin(), line.end(), sending), none; one != none; ++one) {
            const std::string call = (*one)[1];
            // "istener" without its first letter covers both spellings of calls that add or remove
            // listeners, which name an event without sending it.
            if (call.find("istener") == call.npos && call.find("App") == call.npos && call != "if")
                classes_[cls].events.insert((*one)[2]);
        }
    }
}

const Sources::Class& Sources::of(const std::string& cls) const {
    // An unknown class gives this shared empty one, so callers can search the result without a
    // test and the map doesn't grow.
    static const Class none;
    auto found = classes_.find(cls);
    return found == classes_.end() ? none : found->second;
}

std::string Sources::introduction(const std::string& cls) const {
    const Class& known = of(cls);
    // Without a header the class is known merely from descriptions or events, and has nothing to
    // introduce it.
    return known.header.empty() ? "" : known.introduction + "--- (" + known.header + ")\n";
}

/// Of the parameters up to the bracket that closes their list.
Sources::Arguments Sources::argumentsIn(std::string_view list) {
    // `list` begins behind the opening bracket, so a ")" at depth 0 is the closing one. Commas
    // deeper down belong to a type or a default: "std::map<int, int> all, int n" gives two
    // arguments.
    Arguments arguments;
    std::string parameter;
    int depth = 0;
    for (char letter : list) {
        if (depth == 0 && (letter == ',' || letter == ')')) {
            const std::string declared = text::trim(parameter.substr(0, parameter.find('=')));
            // Goes back over the last word. In "const std::string& text" it has a blank before it,
            // so it is the name and the rest is the type. In "int" it begins the declaration, and
            // "const Button&" ends in no word, so both have a type but no name.
            const auto first = std::find_if_not(declared.rbegin(), declared.rend(), isOfAName).base();
            const bool isNamed = first != declared.begin() && first[-1] == ' ';
            if (!declared.empty())
                arguments.push_back({{declared.begin(), isNamed ? first - 1 : declared.end()},
                                     isNamed ? std::string(first, declared.end()) : ""});
            parameter = "";
            if (letter == ')') break;
            continue;
        }
        depth += std::string_view("(<{").find(letter) != list.npos;
        depth -= std::string_view(")>}").find(letter) != list.npos;
        parameter += letter == '\n' ? ' ' : letter;
    }
    return arguments;
}

/// Which argument is the operation's first, or none when they can't be its own. In front of them a function or lambda
/// may have the object; behind them a constructor may have some that needn't be given.
std::optional<std::size_t> Sources::firstOf(const Arguments& arguments, const Operation& operation) {
    const std::size_t count = operation.parameters->size();
    if (arguments.size() < count) return std::nullopt;
    if (operation.name == "New") return 0;
    // Three arguments for an operation of two leave 1: the object comes first and the operation's
    // own begin at index 1. With two or more left over they can't be matched.
    const std::size_t surplus = arguments.size() - count;
    return surplus > 1 ? std::nullopt : std::optional(surplus);
}

/// How well they serve as the operation's: 0 not at all.
int Sources::fit(const Arguments& arguments, const Operation& operation) {
    const std::optional<std::size_t> first = firstOf(arguments, operation);
    if (!first) return 0;
    const Parameters& parameters = *operation.parameters;
    // Having enough arguments is worth one point, so an operation without parameters can be
    // matched too.
    int points = 1;
    for (std::size_t i = 0; i < parameters.size(); ++i) {
        const std::string& type = arguments[*first + i].type;
        const ParameterKind kind = parameters[i].kind;
        if (type.empty() || kind == ParameterKind::list || kind == ParameterKind::any) continue;
        const bool isText = type.find("string") != type.npos;
        const bool isNumber = type.find("int") != type.npos || type == "float" || type == "double";
        // A text or number against another kind rules the candidate out. Other types neither add
        // nor refuse: (const std::string& a, int b) for a text and a number scores 3, (Ref<List>
        // a, int b) scores 2.
        if (isText ? kind != ParameterKind::text : isNumber && kind != ParameterKind::number) return 0;
        points += isText || isNumber;
    }
    return points;
}

/// A class's own, or those of the next base that has one. Calls have no types, so that their arguments have no names.
std::vector<Sources::Declaration> Sources::declared(const std::string& cls, const std::string& member) const {
    const Class& known = of(cls);
    std::vector<Declaration> all;
    const std::string& code = known.code;
    int brackets = 0;  // around what is looked at: within them are arguments, no members
    for (std::size_t at = code.find(member), seen = 0; at != code.npos; at = code.find(member, at + 1)) {
        for (; seen < at; ++seen) brackets += (code[seen] == '(') - (code[seen] == ')');
        const std::size_t end = at + member.size();
        // Refuses the end of a longer name, such as "setText" in "resetText", and a member called
        // on another object.
        if (brackets > 0 || at == 0 || isOfAName(code[at - 1]) || code[at - 1] == '.' || end >= code.size()) continue;
        Declaration one;
        if (code[end] == '(') {
            // An unnamed argument marks a call, or a declaration that has no names to offer.
            one.arguments = argumentsIn(std::string_view(code).substr(end + 1));
            if (std::ranges::any_of(one.arguments, [](const Argument& argument) { return argument.name.empty(); }))
                continue;
        } else if (std::string_view(";={,").find(code[end]) == std::string_view::npos &&
                   !std::string_view(code).substr(end).starts_with(" = ")) {
            continue;
        }
        one.comment = commentAt(known.body, code, at);
        all.push_back(std::move(one));
    }
    // Bases are searched just when the class has no declaration itself, and the first base that
    // yields one ends the search.
    for (std::size_t i = 0; all.empty() && i < known.bases.size(); ++i) all = declared(known.bases[i], member);
    return all;
}

Sources::Member Sources::operation(const ClassInfo& owner, const Operation& operation) const {
    Member member{std::vector<std::string>(operation.parameters->size()), ""};
    // Names come from the candidate with the most points, the earlier one at a tie. A comment is
    // also accepted from a weaker candidate while there is none: a lambda may supply the names and
    // a declaration the comment.
    int best = 0;
    auto consider = [&](const Arguments& arguments, const std::string& comment) {
        const int points = fit(arguments, operation);
        const std::size_t first = firstOf(arguments, operation).value_or(0);
        if (points > 0 && (points > best || member.comment.empty())) member.comment = comment;
        if (points <= best) return;
        best = points;
        for (std::size_t i = 0; i < member.names.size(); ++i) member.names[i] = arguments[first + i].name;
    };
    auto considerDeclared = [&](const std::string& cls, const std::string& name) {
        for (const Declaration& one : declared(cls, name)) consider(one.arguments, one.comment);
    };
    if (operation.name == "New") {
        // Constructors are declared under the name of their class, not as "New".
        considerDeclared(owner.name, owner.name);
        for (const std::string& base : of(owner.name).bases)
            if (best == 0) considerDeclared(base, base);  // whose constructors it has
    }
    // The class's own descriptions go first, then the shared ones under the empty name.
    for (const std::string& described : {owner.name, std::string()})
        for (const Entry& entry : of(described).entries) {
            if (entry.name != operation.name) continue;
            if (entry.target.empty())
                consider(entry.arguments, "");
            else
                considerDeclared(described.empty() ? owner.name : entry.owner, entry.target);
        }
    // The description may have led to no names or no comment; a member with the operation's own
    // name may still supply them.
    if (best == 0 || member.comment.empty()) considerDeclared(owner.name, operation.name);
    return member;
}

std::string Sources::comment(const ClassInfo& owner, const Property& property) const {
    // Follows the order of `operation`: own descriptions, shared ones, then a member of the same
    // name. The first comment that isn't empty wins, and entries with a lambda are passed over,
    // having no member to look up.
    for (const std::string& described : {owner.name, std::string()})
        for (const Entry& entry : of(described).entries)
            if (entry.name == property.name && !entry.target.empty())
                for (const Declaration& one : declared(described.empty() ? owner.name : entry.owner, entry.target))
                    if (!one.comment.empty()) return one.comment;
    for (const Declaration& one : declared(owner.name, property.name))
        if (!one.comment.empty()) return one.comment;
    return "";
}

}  // namespace dorvo
