#pragma once
#include <string>

#include "engine/object/Object.h"

namespace dorvo {

/// Where things are: the packaged resources of this platform and the folders below them, the cache, and the addresses
/// that the remote configuration names.
class DorvoServices : public Object {
public:
    static void describe(ClassOf<DorvoServices>& it);

    /// Once at the start.
    static void init();
    /// The address under which the packaged resources lie. Worked out anew until `init` has run.
    static std::string getGamePathURL();
    static const std::string& getPathURL() { return PathURL; }
    static const std::string& getDataPath() { return res; }
    /// The plain path behind the address of a package.
    static std::string getPhoneUrl(const std::string& address);

    static inline std::string paltype;  // "i", "a" or "p"
    static inline std::string server;   // the resources of a desktop editor
    static inline std::string PathURL;
    static inline std::string lua;
    static inline std::string res;
    static inline std::string bound_res;
    static inline std::string res_res;
    static inline std::string sound_res;
    static inline std::string ui;
    static inline std::string config;
    static inline std::string version;  // the packaged configuration, as a built-in resource
    static inline std::string cacheFold;

    static inline std::string serverListURL;   // zipped
    static inline std::string serverListURL2;  // JSON
    static inline std::string serverListStr;
    static inline std::string clientConfURL;
    static inline std::string serverdynDataURL;
    static inline std::string loginURL;
};

}  // namespace dorvo
