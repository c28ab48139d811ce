/*
 * Makes texts from outside fit to be logged. Messages that parse as JSON are walked value by value
 * and written again; a text within them that looks like JSON goes back through the same parse,
 * with the depth carried along. What can't be parsed shrinks to its length. Plain lines only lose
 * parts of their addresses.
 */
#include "engine/log/Secrets.h"

#include <strings.h>

#include <algorithm>
#include <span>

#include "engine/data/Json.h"
#include "engine/object/Collections.h"
#include "engine/object/Error.h"

namespace dorvo::secrets {
namespace {

constexpr int deepest = 32;  // what lies below is masked unseen: a message doesn't decide how much stack it takes

// Case doesn't count: `TOKEN` is found by `token`.
bool isAmong(std::span<const char* const> names, const std::string& key) {
    return std::ranges::any_of(names, [&](const char* name) { return strcasecmp(name, key.c_str()) == 0; });
}

bool isCredential(const std::string& key) {
    static constexpr const char* names[] = {
        "token",  "sdkToken", "tokenJson", "pwd",      "pword",    "password",
        "zaf_mk", "appKey",   "ArParams",  "GameInfo", "errorInfo"};  // a licence key, the identity record, and what
                                                                      // may quote a server
    return isAmong(names, key);
}

/// What a player has typed or said.
bool isPlayersText(const std::string& key) {
    static constexpr const char* names[] = {
        "passport", "pport",     "pp",    "channelPPort",  // the account's name, often a phone number or a mail address
        "roleName", "RoleParty", "title", "result"};       // the last is speech as text
    return isAmong(names, key);
}

// Only the first character after blanks decides, so `[hello` counts as JSON too; it then fails to
// parse and ends as its length.
bool looksLikeJson(const std::string& text) {
    std::size_t first = text.find_first_not_of(" \t\r\n");
    return first != text.npos && (text[first] == '{' || text[first] == '[');
}

std::string maskedFrom(int depth, std::string_view message);

std::string shownText(int depth, const std::string& text) {
    if (looksLikeJson(text)) return maskedFrom(depth + 1, text);
    return text.find("://") != text.npos ? address(text) : text;
}

Value shown(int depth, const Value& value) {
    if (depth > deepest) return "***";
    if (value.kind() == Value::Kind::text) return shownText(depth, value.text());
    if (Ref<List> list = value.as<List>())
        for (Value& item : list->items) item = shown(depth + 1, item);
    if (Ref<Dictionary> fields = value.as<Dictionary>())
        for (const auto& [key, item] : fields->entries) {
            // A credential goes whatever its kind, with what lies below it. A player's key hides
            // only texts: a list or an object under it is walked like others.
            if (isCredential(key.text()))
                fields->set(key, "***");
            else if (item.isText() && isPlayersText(key.text()))
                fields->set(key, lengthOf(item.text()));
            else
                fields->set(key, shown(depth + 1, item));
        }
    return value;
}

std::string maskedFrom(int depth, std::string_view message) {
    try {
        const Value value = json::parse(message);
        // A lone number or quoted text parses too, but has no key to judge it by, so only its
        // length is left.
        return value.kind() == Value::Kind::object ? json::write(shown(depth, value)) : lengthOf(message);
    } catch (const FormatError&) {
        return lengthOf(message);
    }
}

}  // namespace

std::string address(std::string_view url) {
    std::string plain(url.substr(0, url.find_first_of("?#")));
    if (std::size_t scheme = plain.find("://"); scheme != plain.npos) {
        const std::size_t host = scheme + 3, user = plain.rfind('@', plain.find('/', host));
        if (user != plain.npos && user >= host) plain.erase(host, user + 1 - host);
    }
    return plain;
}

std::string withPlainAddresses(std::string_view line) {
    std::string plain;
    for (std::size_t scheme; (scheme = line.find("://")) != line.npos;) {
        const std::size_t end = std::min(line.find_first_of(" \t\r\n\"", scheme), line.size());
        // The scheme's name is copied with the text before it; `address` gets the part from `://`
        // on, where the host starts at 3.
        plain.append(line.substr(0, scheme)).append(address(line.substr(scheme, end - scheme)));
        line.remove_prefix(end);
    }
    return plain.append(line);
}

std::string masked(std::string_view message) { return maskedFrom(0, message); }

std::string masked(const std::string& name, const std::string& value) {
    return isCredential(name) ? "***" : isPlayersText(name) ? lengthOf(value) : shownText(0, value);
}

std::string lengthOf(std::string_view text) { return "(" + std::to_string(text.size()) + " bytes)"; }

}  // namespace dorvo::secrets
