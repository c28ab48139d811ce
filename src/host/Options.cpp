/*
 * Turns the command line into an Options and holds the text that --help prints. Options::read
 * walks the arguments once and looks each name up in two tables: flags stand alone, while settings
 * take the argument after them as their value. The handlers write straight into the Options being
 * built, after number, folder or file has checked the value, and what these refuse comes out as an
 * OptionError. Defaults that depend on other options are filled in after the walk, so the order of
 * different options doesn't matter, and of a repeated one the last counts.
 */
#include "host/Options.h"

#include <cstdlib>
#include <filesystem>
#include <functional>
#include <map>

#include "engine/object/Text.h"

namespace dorvo {
namespace {

// The names are repeated by hand in helpText, so a new platform belongs in both places.
const std::map<std::string, Platform::Kind> platforms{{"windows", Platform::Kind::windowsPlayer},
                                                      {"android", Platform::Kind::android},
                                                      {"iphone", Platform::Kind::iphone},
                                                      {"windows-editor", Platform::Kind::windowsEditor},
                                                      {"mac-editor", Platform::Kind::macEditor}};

/// Where programs keep what belongs to the user.
std::string userFolder() {
    // A variable that is set but empty counts as not set. With XDG_DATA_HOME=/data the result is
    // /data/dorvo. The folder is only named here, not made.
    if (const char* folder = std::getenv("XDG_DATA_HOME"); folder && *folder) return std::string(folder) + "/dorvo";
    if (const char* home = std::getenv("HOME"); home && *home) return std::string(home) + "/.local/share/dorvo";
    return std::filesystem::temp_directory_path() / "dorvo";
}

// Both bounds are allowed values. T has to be spelled out where the bounds differ in type, as 1
// and INT64_MAX do; for --step it follows from two doubles.
template <class T>
T number(const std::string& value, T lowest, T highest) {
    std::optional<T> read = text::to<T>(value);
    if (read && *read >= lowest && *read <= highest) return *read;
    throw OptionError("'" + value + "' is no number from " + text::of(lowest) + " to " + text::of(highest));
}

/// Fails unless there is such a thing, and says why when the path can't be looked at.
void require(const std::string& path, std::filesystem::file_type type, const std::string& word) {
    // With an error code, status reports failure instead of throwing. A path that doesn't exist is
    // not_found rather than none, so it falls through to the second check. Links are followed: a
    // link to a folder passes as a folder.
    std::error_code error;
    std::filesystem::file_type found = std::filesystem::status(path, error).type();
    if (found == std::filesystem::file_type::none) throw OptionError("can't read " + path + ": " + error.message());
    if (found != type) throw OptionError("there is no " + word + " " + path);
}

// The path is made absolute, so a later change of the working directory can't move it. From
// /home/a, "x/../game" becomes /home/a/game.
std::string folder(const std::string& value) {
    require(value, std::filesystem::file_type::directory, "folder");
    return std::filesystem::absolute(value).lexically_normal();
}

// Unlike folder, this returns the path as it was given, so a relative one stays relative.
std::string file(const std::string& value) {
    require(value, std::filesystem::file_type::regular, "file");
    return value;
}

}  // namespace

Options Options::read(const std::vector<std::string>& arguments) {
    Options options;
    bool platformGiven = false;
    // The handlers hold references to options and platformGiven, so neither table may outlive this
    // call.
    std::map<std::string, std::function<void()>> flags{{"--headless", [&] { options.headless = true; }},
                                                       {"--living", [&] { options.living = true; }},
                                                       {"--help", [&] { options.help = true; }}};
    // The lower bounds keep out the zero that means "not given" in Options: --frames and both
    // sides of --size begin at 1, --step at 0.000001. The seed is an optional, so 0 is a real seed
    // there.
    std::map<std::string, std::function<void(const std::string&)>> settings{
        {"--content", [&](auto& value) { options.content = folder(value); }},
        {"--data", [&](auto& value) { options.data = std::filesystem::absolute(value).lexically_normal(); }},
        {"--scripts",
         [&](auto& value) {
             options.scripts = folder(value);
             // Called only for its check; the path it returns isn't needed.
             file(options.scripts + "/GameMain.lua");
         }},
        {"--platform",
         [&](auto& value) {
             auto found = platforms.find(value);
             if (found == platforms.end()) throw OptionError("there is no platform '" + value + "'");
             options.platform = found->second;
             platformGiven = true;
         }},
        {"--step", [&](auto& value) { options.step = number(value, 0.000001, 3600.0); }},
        {"--seed", [&](auto& value) { options.seed = number<std::int64_t>(value, 0, INT64_MAX); }},
        {"--frames", [&](auto& value) { options.frames = number<std::int64_t>(value, 1, INT64_MAX); }},
        {"--size",
         [&](auto& value) {
             // The first x divides the sides: in 640x1136 it is at 3, so the width is read from
             // "640" and the height from "1136". The limit of 8192 lets both fit an int.
             std::size_t x = value.find('x');
             if (x == value.npos) throw OptionError("'" + value + "' is no size such as 640x1136");
             options.width = static_cast<int>(number<std::int64_t>(value.substr(0, x), 1, 8192));
             options.height = static_cast<int>(number<std::int64_t>(value.substr(x + 1), 1, 8192));
         }},
        {"--screenshot", [&](auto& value) { options.screenshot = value; }},
        {"--input", [&](auto& value) { options.input = file(value); }},
        {"--sdk", [&](auto& value) { options.sdk = file(value); }}};

    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string& name = arguments[i];
        if (auto flag = flags.find(name); flag != flags.end()) {
            flag->second();
            continue;
        }
        auto setting = settings.find(name);
        if (setting == settings.end()) throw OptionError("there is no option " + name + "; --help lists them");
        // The step forward comes before the comparison, so arguments[i] is read only if something
        // is left. The loop's own increment then passes the value.
        if (++i == arguments.size() || arguments[i].empty()) throw OptionError(name + " needs a value");
        // The helpers don't know which option they serve, so its name is put in front here:
        // "--frames: '0' is no number from 1 to ...".
        try {
            setting->second(arguments[i]);
        } catch (const OptionError& error) {
            throw OptionError(name + ": " + error.what());
        }
    }
    if (options.content.empty()) options.content = DORVO_CONTENT;
    // A start with loose scripts empties the cache, so it keeps away from the installed game's.
    if (options.data.empty()) options.data = userFolder() + (options.scripts.empty() ? "" : "-development");
    // The platform alone can't tell whether it was asked for, since windowsPlayer is also the
    // default. The flag lets "--scripts DIR --platform windows" stay windows.
    if (!options.scripts.empty() && !platformGiven) options.platform = Platform::Kind::windowsEditor;
    return options;
}

// Written by hand: a change to the tables or defaults in read has to be made here as well.
const char* Options::helpText() {
    return R"(dorvo [options]
  --content DIR     what ships inside the app           (default: the content built with it)
  --data DIR        the writable folder                 (default: the user's data folder; with --scripts, another)
  --scripts DIR     run loose scripts as a development build does; DIR/GameMain.lua is the main one,
                    and no content server is asked
  --platform NAME   windows | android | iphone | windows-editor | mac-editor
                    (default: windows; with --scripts, windows-editor)
  --headless        no window, no sound device
  --step SECONDS    advance the clock by this much each frame instead of by real time
                    (the network doesn't keep up with it: a request may time out before its answer can come)
  --seed N          seed of the random generator
  --frames N        quit after N frames
  --size WxH        screen size
  --screenshot FILE write the last frame as PNG
  --input FILE      timed touches, keys and pauses, one JSON object a line
  --sdk FILE        what the phone's native side answers, as JSON
  --living          say at the end which objects still live
)";
}

}  // namespace dorvo
