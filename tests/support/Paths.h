#pragma once
#include <filesystem>
#include <string>

namespace dorvo::testing {

/// The whole checkout.
std::string sourceFolder();
/// What ships inside the app.
std::string contentFolder();
/// Files that tests read.
std::string dataFolder();
/// The built program.
std::string program();

/// An empty folder of its own, gone with the object.
class TemporaryFolder {
public:
    TemporaryFolder();
    ~TemporaryFolder();
    const std::string& path() const { return path_; }
    std::string operator/(const std::string& name) const { return path_ + "/" + name; }

private:
    std::string path_;
};

}  // namespace dorvo::testing
