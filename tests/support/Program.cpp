#include "support/Program.h"

#include <gtest/gtest.h>
#include <sys/wait.h>

#include <cstdlib>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "support/Paths.h"

namespace dorvo::testing {
namespace {

std::string quoted(const std::string& text) {
    std::string result = "'";
    for (char c : text) result += c == '\'' ? "'\\''" : std::string(1, c);
    return result + "'";
}
std::string contentOf(const std::string& path) {
    std::ifstream stream(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(stream), {}};
}

/// What the sanitizers find in a program fails the test that started it, also one that has no use for its status.
void expectSound(const std::string& log) {
    for (const char* finding : {"ERROR: AddressSanitizer", "ERROR: LeakSanitizer", "runtime error: "})
        EXPECT_EQ(log.find(finding), std::string::npos) << log;
}

/// Runs one of ours. `ninja dorvo_tests` renews only the libraries that it is made of.
ProgramRun runBuilt(const std::string& name, const std::vector<std::string>& libraries,
                    const std::vector<std::string>& arguments) {
    namespace fs = std::filesystem;
    const fs::path folder = fs::path(program()).parent_path();
    std::error_code missing;  // is older than everything
    for (const std::string& library : libraries)
        if (fs::last_write_time(folder / name, missing) < fs::last_write_time(folder / ("libdorvo_" + library + ".a")))
            throw std::runtime_error(name + " isn't up to date: ninja -C " + folder.string() + " " + name);
    return runCommand(folder / name, arguments);
}

}  // namespace

ProgramRun runCommand(const std::string& path, const std::vector<std::string>& arguments) {
    TemporaryFolder folder;
    std::string command = quoted(path);
    for (const std::string& argument : arguments) command += " " + quoted(argument);
    int result = std::system((command + " >" + folder / "output" + " 2>" + folder / "log").c_str());
    ProgramRun how{WIFEXITED(result) ? WEXITSTATUS(result) : -1, contentOf(folder / "output"),
                   contentOf(folder / "log")};
    expectSound(how.log);
    return how;
}

ProgramRun runProgram(const std::vector<std::string>& arguments) {
    return runBuilt("dorvo", {"engine", "framework"}, arguments);
}

ProgramRun runTool(const std::string& name, const std::vector<std::string>& arguments) {
    return runBuilt(name, {"engine", "framework", "packing"}, arguments);
}

}  // namespace dorvo::testing
