/*
 * Turns a command line into a Publication, lets it write the server's and the app's files, and
 * tells on standard output what came of it. The three places come first, then pairs of option and
 * value, each of which overwrites a default. The whole line is read before anything is published,
 * so a mistyped option leaves no files behind. Exit code 2 means a wrong command line, 1 a failed
 * publication.
 */
#include <cmath>
#include <cstdio>
#include <string>

#include "engine/files/Files.h"
#include "packing/Publication.h"

using dorvo::packing::Publication;

namespace {

constexpr const char* help =
    "make_content ADDRESS SERVER APP [options]\n"
    "  Writes a content server's files into the folder SERVER, and into APP an app that asks for them at ADDRESS\n"
    "  (\"host:port\"; several with \",\" between). Run again, it adds the next package with what has changed.\n"
    "  --content DIR    what ships inside the app          (default: content)\n"
    "  --scripts DIR    the game's scripts                 (default: \"game\" in the content)\n"
    "  --version A.B.C  the app's version                  (default: that of the content's AppConfig.xml)\n"
    "  --set KEY=VALUE  a key of clientConf.json, in place of the content's\n";

// False for an unknown option and for a "--set" without "=". The value is split at its first "=",
// so "--set a=b=c" stores "b=c" under "a".
bool readOption(Publication& what, const std::string& option, const std::string& value) {
    const std::size_t sign = value.find('=');
    if (option == "--content")
        what.content = value;
    else if (option == "--scripts")
        what.scripts = value;
    else if (option == "--version")
        what.version = value;
    else if (option == "--set" && sign != value.npos)
        what.remote[value.substr(0, sign)] = value.substr(sign + 1);
    else
        return false;
    return true;
}

/// In megabytes, as phones show it, and never 0.
double packageSize(const Publication& what, const Publication::Outcome& outcome) {
    // The patches folder begins with "/", so it is joined to the server's folder as it is.
    const std::string package = what.server + outcome.patches + "/" + std::to_string(outcome.patch) + ".pkg";
    // Rounds up to hundredths: 1,500,000 bytes are 1.4305 megabytes and give 1.44, and a single
    // byte gives 0.01.
    return std::ceil(static_cast<double>(dorvo::Files::size(package)) / (1 << 20) * 100) / 100;
}

}  // namespace

int main(int count, char** arguments) {
    // The program's name and three places make 4, and each option adds two, so an odd count means
    // that an option lacks its value.
    if (count < 4 || count % 2 != 0) return std::fputs(help, stderr), 2;
    Publication what{.address = arguments[1], .content = "content", .server = arguments[2], .app = arguments[3]};
    for (int i = 4; i < count; i += 2)
        if (!readOption(what, arguments[i], arguments[i + 1])) return std::fputs(help, stderr), 2;
    // Waits until all options are read, because the default depends on "--content", which may come
    // after other options.
    if (what.scripts.empty()) what.scripts = what.content + "/game";
    try {
        const Publication::Outcome outcome = what.publish();
        std::printf("%s%s", what.server.c_str(), outcome.patches.c_str());
        if (outcome.isNew)
            std::puts(" is new. Its patches are only for players who install this version from now on.");
        else if (outcome.changed.empty())
            std::printf(": patch %d, no new package\n", outcome.patch);
        else
            std::printf(": patch %d is new, %.2f MB, with\n", outcome.patch, packageSize(what, outcome));
        for (const std::string& name : outcome.changed) std::printf("  %s\n", name.c_str());
        if (const std::string& version = outcome.lockedOut; !version.empty())
            std::printf(
                "Players of %s can't play before they have the new app: \"update_type\" is \"1\".\n"
                "Until the store has it, publish with --set app_version=%s\n",
                version.c_str(), version.c_str());
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "make_content: %s\n", error.what());
        return 1;
    }
}
