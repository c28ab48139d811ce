#pragma once
#include <string>
#include <vector>

namespace dorvo::testing {

/// How a run of the built program ended, and what it said.
struct ProgramRun {
    int status;
    std::string output;  // what scripts print
    std::string log;
};
ProgramRun runProgram(const std::vector<std::string>& arguments);
/// The same for a program of `tools/`.
ProgramRun runTool(const std::string& name, const std::vector<std::string>& arguments);
/// The same for any other.
ProgramRun runCommand(const std::string& path, const std::vector<std::string>& arguments);

}  // namespace dorvo::testing
