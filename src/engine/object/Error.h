#pragma once
#include <stdexcept>
#include <string>

namespace dorvo {

/// The root of all errors thrown here. They are caught where the engine calls out, logged, and the frame goes on.
class Error : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// An empty reference was used, or the engine side of a destroyed object.
class NullReference : public Error {
public:
    explicit NullReference(const std::string& what = "the object is none or was destroyed") : Error(what) {}
};

/// An operation was called with arguments that it can't take.
class ArgumentError : public Error {
public:
    using Error::Error;
};

/// Data isn't in the form that it should have: a text that is no number, a cut-off archive, a wrong field.
class FormatError : public Error {
public:
    using Error::Error;
};

/// A script failed. `what()` is the script's message; the trace says where.
class ScriptError : public Error {
public:
    explicit ScriptError(const std::string& message, std::string trace = {})
        : Error(message), trace_(std::move(trace)) {}
    const std::string& trace() const { return trace_; }

private:
    std::string trace_;
};

}  // namespace dorvo
