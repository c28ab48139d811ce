/*
 * Turns host names and written addresses into plain numeric addresses through the system's
 * resolver.
 */
#include "engine/net/Address.h"

#include <netdb.h>

namespace dorvo {
namespace {

std::vector<Address> lookUp(const std::string& host, int flags) {
    std::vector<Address> found;
    addrinfo wanted{}, *first = nullptr;
    // With one socket type asked for, an address isn't listed again for each of the others.
    wanted.ai_socktype = SOCK_STREAM;
    wanted.ai_flags = flags;
    if (host.empty() || getaddrinfo(host.c_str(), nullptr, &wanted, &first) != 0) return found;
    for (addrinfo* one = first; one; one = one->ai_next) {
        char text[NI_MAXHOST];
        if (getnameinfo(one->ai_addr, one->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST) == 0)
            found.push_back({text, one->ai_family == AF_INET6});
    }
    freeaddrinfo(first);
    return found;
}

}  // namespace

std::optional<Address> Address::parse(const std::string& text) {
    // The flag rules out any name lookup, so this doesn't wait for the network.
    std::vector<Address> found = lookUp(text, AI_NUMERICHOST);
    return found.empty() ? std::nullopt : std::optional(found.front());
}

std::vector<Address> Address::resolve(const std::string& host) { return lookUp(host, 0); }

}  // namespace dorvo
