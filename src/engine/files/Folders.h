#pragma once
#include <string>
#include <string_view>

namespace dorvo {

/// Where things are. The host names the places before anything else starts.
class Folders {
public:
    struct Places {
        std::string data;            ///< the program's own folder; code also asks for its parent
        std::string persistentData;  ///< writable, kept across runs
        std::string packagedAssets;  ///< what ships inside the app, read-only
        std::string settings;        ///< the user's preferences, out of reach of those who empty caches
    };
    static void set(Places places);

    // Without a slash at the end.
    static const std::string& data();
    static const std::string& persistentData();
    static const std::string& packagedAssets();
    static const std::string& settings();

    /// The plain path behind an address: `file:///…`, and `jar:file://…!/assets/…` or `…!assets/…`, which name files
    /// inside the app package and lead to the packaged assets here. A plain path stays as it is.
    static std::string plainPath(std::string_view address);
    /// The same for a file that is about to be loaded. Addresses of pictures and voices come from other players, so
    /// this fails with a `FileError` where ".." leads out of the app's or the writable folder, and for what is no
    /// regular file: a device may have no end.
    static std::string fileToLoad(std::string_view address);
};

}  // namespace dorvo
