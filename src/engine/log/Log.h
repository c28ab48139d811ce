#pragma once
#include <functional>
#include <string>
#include <string_view>

/// The engine's log. Lines come from any thread and go to standard error, until somebody takes them over.
namespace dorvo::log {

enum class Kind { information, warning, error, exception };

void information(std::string_view message);
void warning(std::string_view message);
/// Something is wrong for the player: an error opens the game-error pop-up.
void error(std::string_view message);
/// An error that left a hook, a routine or a worker, with where it came from.
void exception(std::string_view origin, const std::exception& error);

struct Line {
    Kind kind;
    std::string message;
    std::string stack;
};
using Listener = std::function<void(const Line&)>;
/// Hears every line, on the thread that wrote it. Its own errors are only printed. The answer removes it again.
int listen(Listener listener);
void stopListening(int id);

/// Whether lines go to standard error.
void setPrinting(bool printing);

}  // namespace dorvo::log
