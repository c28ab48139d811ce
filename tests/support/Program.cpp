#include "support/Program.h"

#include <gtest/gtest.h>
#include <sys/wait.h>

#include <cstdlib>
#include <fstream>
#include <iterator>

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

ProgramRun runProgram(const std::vector<std::string>& arguments) { return runCommand(program(), arguments); }

ProgramRun runTool(const std::string& name, const std::vector<std::string>& arguments) {
    return runCommand(std::filesystem::path(program()).replace_filename(name), arguments);
}

}  // namespace dorvo::testing
