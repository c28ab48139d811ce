/*
 * Turns a system error code into a message and keeps the code, so that callers can ask later
 * whether access was refused or space ran out.
 */
#include "engine/files/FileError.h"

namespace dorvo {
namespace {

bool denied(const std::error_code& code) {
    return code == std::errc::permission_denied || code == std::errc::operation_not_permitted ||
           code == std::errc::read_only_file_system;
}

}  // namespace

FileError::FileError(const std::string& path, std::error_code code)
    : Error(denied(code) ? "access to " + path + " is denied" : path + ": " + code.message()), code_(code) {}

bool FileError::isDenied() const { return denied(code_); }
bool FileError::isDiskFull() const {
    // A used-up quota is compared as a raw EDQUOT, because std::errc has no name for it.
    return code_ == std::errc::no_space_on_device || code_ == std::error_code(EDQUOT, std::generic_category());
}

}  // namespace dorvo
