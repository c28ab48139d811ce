#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace dorvo::packing {

/// Makes a content server, and the app that asks it.
///
///     SERVER/version/PRODUCTCODE/client/PC/SSF/clientConf.json
///     SERVER/version/PRODUCTCODE/client/GROUP/SSF/server_list.json, server_list.zip
///     SERVER/res/VERSION/Patches.json, 1.pkg, 0_1.pkg, 2.pkg, 0_2.pkg …
///     SERVER/res/VERSION/published.json     what was published, to find out what has changed
///
///     APP/…                                 the content's "resources", "res", "scenes" and "scripts"
///     APP/resources/config/AppConfig.xml    with the address and the version
///     APP/lua/lua.zip                       the scripts
///     APP/res/ui/…                          the resources as packages, for phones
///
/// The codes, the remote configuration and the server list come from the content's "resources/config". The first
/// publication of a version has no packages. Each later one that finds changes adds "n.pkg" with these, and "0_n.pkg"
/// with all that has changed since the first. A package can't take a file away: installed apps keep what was deleted.
///
/// What phones couldn't read is refused before anything is written: a script that doesn't compile, scripts without
/// "GameMain.lua" or in a linked folder, a template that is no JSON, a resource with a name that patches would miss, a
/// remote configuration with a wrong number. Who publishes into a server's folder waits until nobody else does.
struct Publication {
    struct Outcome {
        bool isNew = false;                // the server had nothing of this version
        std::int32_t patch = 0;            // the highest that it has now
        std::vector<std::string> changed;  // what is in its new package; empty when it has none
        std::string patches;               // the folder of the packages, as a path on the server: "/res/1.0.0"
        std::string clientConf;            // the remote configuration, likewise
        std::string lockedOut;             // the app version whose players have to go to the store from now on
    };
    /// The files that announce a package are written after it, so the server may be in use meanwhile.
    Outcome publish() const;

    std::string address;  // "host" or "host:port"; several, with "," between, are mirrors and download lines
    std::string content, scripts;
    std::string server;
    std::string app;                            // empty: only the server is made
    std::string version;                        // empty: that of the content's "AppConfig.xml"
    std::map<std::string, std::string> remote;  // keys of "clientConf.json" that are set otherwise
};

}  // namespace dorvo::packing
