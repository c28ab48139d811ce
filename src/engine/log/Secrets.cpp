#include "engine/log/Secrets.h"

#include <strings.h>

#include <algorithm>
#include <nlohmann/json.hpp>

namespace dorvo::secrets {
namespace {

using Json = nlohmann::ordered_json;

constexpr int deepest = 32;  // what lies below is masked unseen: a message doesn't decide how much stack it takes

bool isCredential(const std::string& key) {
    static constexpr const char* names[] = {
        "token", "sdkToken", "tokenJson", "pwd", "pword", "password", "zaf_mk", "appKey",
        "ArParams", "GameInfo", "errorInfo"};  // a licence key, the identity record, and what may quote a server
    return std::ranges::any_of(names, [&](const char* name) { return strcasecmp(name, key.c_str()) == 0; });
}

bool looksLikeJson(const std::string& text) {
    std::size_t first = text.find_first_not_of(" \t\r\n");
    return first != text.npos && (text[first] == '{' || text[first] == '[');
}

std::string maskedFrom(int depth, std::string_view message);

void mask(Json& value, int depth) {
    if (depth > deepest) {
        value = "***";
    } else if (value.is_structured()) {
        for (auto item = value.begin(); item != value.end(); ++item) {
            if (value.is_object() && isCredential(item.key()))
                *item = "***";
            else
                mask(*item, depth + 1);
        }
    } else if (const auto* text = value.get_ptr<const std::string*>()) {
        if (looksLikeJson(*text))
            value = maskedFrom(depth + 1, *text);
        else if (text->find("://") != text->npos)
            value = address(*text);
    }
}

std::string maskedFrom(int depth, std::string_view message) {
    Json value = Json::parse(message, nullptr, false);
    if (!value.is_structured()) return lengthOf(message);
    mask(value, depth);
    return value.dump();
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

std::string masked(std::string_view message) { return maskedFrom(0, message); }

std::string masked(const std::string& name, const std::string& value) {
    if (isCredential(name)) return "***";
    Json shown = value;
    mask(shown, 0);
    return shown.get<std::string>();
}

std::string lengthOf(std::string_view text) { return "(" + std::to_string(text.size()) + " bytes)"; }

}  // namespace dorvo::secrets
