#pragma once
#include <string>
#include <system_error>

#include "engine/object/Error.h"

namespace dorvo {

/// The file system refused something. The message names the path, and says "denied" when a permission was refused.
class FileError : public Error {
public:
    FileError(const std::string& path, std::error_code code);
    const std::error_code& code() const { return code_; }
    bool isDenied() const;
    bool isDiskFull() const;

private:
    std::error_code code_;
};

}  // namespace dorvo
