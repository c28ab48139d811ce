#pragma once
#include <string>
#include <string_view>

/// The log is uploaded, and error texts end up in it. These say what may stand there of a text from outside.
namespace dorvo::secrets {

/// An address without its query, its fragment, and the name and password before its host.
std::string address(std::string_view url);
/// A line in which that is done to every address. Each line goes through it on its way into a log.
std::string withPlainAddresses(std::string_view line);
/// A JSON message with "***" for every credential: at any depth, and inside texts that are JSON themselves.
/// Addresses in it lose what `address` takes. Of players' texts, and of what isn't JSON, only the length is left.
std::string masked(std::string_view message);
/// The same for one value that goes by a name.
std::string masked(const std::string& name, const std::string& value);
/// "(12 bytes)", in the place of a text.
std::string lengthOf(std::string_view text);

}  // namespace dorvo::secrets
