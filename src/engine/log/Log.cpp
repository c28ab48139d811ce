/*
 * Sends each line to stderr, unless printing is off, and to the registered listeners. Every kind
 * of line goes through write(), which passes the message through withPlainAddresses() and then
 * prints and calls the listeners under one lock, so that lines of several threads don't mix.
 */
#include "engine/log/Log.h"

#include <cstdio>
#include <map>
#include <mutex>

#include "engine/log/Secrets.h"
#include "engine/object/Error.h"

namespace dorvo::log {
namespace {

// Re-entrant, because a listener may write lines and add or remove listeners.
std::recursive_mutex lock;
std::map<int, Listener>& listeners() {
    static std::map<int, Listener> all;
    return all;
}
// Only counts up, so the id of a removed listener isn't given out again.
int lastId = 0;
bool printing = true;

void print(const Line& line) {
    // Picked by the number of the kind, so the order here must follow that of Kind.
    static constexpr const char* prefixes[] = {"", "warning: ", "error: ", "exception: "};
    if (!printing) return;
    std::string text = prefixes[static_cast<int>(line.kind)] + line.message + "\n";
    if (!line.stack.empty()) text += line.stack + "\n";
    std::fwrite(text.data(), 1, text.size(), stderr);
}

void write(Line line) {
    line.message = secrets::withPlainAddresses(line.message);
    std::lock_guard guard(lock);
    print(line);
    // A copy, since a listener may add or remove others during the loop: an added one starts with
    // the next line, and a removed one may still get this one.
    std::map<int, Listener> all = listeners();
    for (auto& [id, listener] : all) {
        try {
            listener(line);
        } catch (const std::exception& error) {
            print({Kind::exception, error.what(), "log listener"});  // to tell the listeners would fail again
        }
    }
}

}  // namespace

void information(std::string_view message) { write({Kind::information, std::string(message), {}}); }
void warning(std::string_view message) { write({Kind::warning, std::string(message), {}}); }
void error(std::string_view message) { write({Kind::error, std::string(message), {}}); }

void exception(std::string_view origin, const std::exception& error) {
    auto* script = dynamic_cast<const ScriptError*>(&error);
    std::string stack = std::string(origin);
    // The origin comes first, and a script error's own trace follows on the next line.
    if (script && !script->trace().empty()) stack += "\n" + script->trace();
    write({Kind::exception, error.what(), stack});
}

int listen(Listener listener) {
    std::lock_guard guard(lock);
    listeners().emplace(++lastId, std::move(listener));
    return lastId;
}
void stopListening(int id) {
    std::lock_guard guard(lock);
    listeners().erase(id);
}

void setPrinting(bool value) {
    std::lock_guard guard(lock);
    printing = value;
}

}  // namespace dorvo::log
