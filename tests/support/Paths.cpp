/*
 * Tells tests where the checkout and the built program are, from paths fixed at compile time, and
 * makes temporary folders.
 */
#include "support/Paths.h"

#include <cstdlib>

namespace dorvo::testing {

std::string sourceFolder() { return SOURCE_FOLDER; }
std::string contentFolder() { return SOURCE_FOLDER "/content"; }
std::string dataFolder() { return SOURCE_FOLDER "/tests/data"; }
std::string program() { return BINARY_FOLDER "/dorvo"; }

TemporaryFolder::TemporaryFolder() : path_((std::filesystem::temp_directory_path() / "dorvo-XXXXXX").string()) {
    // mkdtemp writes the final name over the Xs, so `path_` then names the real folder.
    if (!mkdtemp(path_.data())) throw std::runtime_error("no temporary folder at " + path_);
}
TemporaryFolder::~TemporaryFolder() {
    std::error_code ignored;
    // With an error code this doesn't throw, which a destructor must not.
    std::filesystem::remove_all(path_, ignored);
}

}  // namespace dorvo::testing
