#pragma once
#include <string>

#include "core/DorvoDyBehaviour.h"

namespace dorvo {

class IDorvoLoader;

/// Finds what updates have brought: the cached configuration, and newer copies of what ships inside the app.
class VersionControl : public DorvoDyBehaviour {
public:
    static void describe(ClassOf<VersionControl>& it);

    /// The configuration of the last start.
    static std::string getXMLPath();
    /// Replaces it. False, with a warning, when it can't be written.
    static bool write(const std::string& s);
    static std::string getUIPath();

    /// Whether the cache's folder "external" has a copy of a packaged file. `url` becomes the place of that copy.
    static bool checkExternalFile(const std::string& s, std::string& url);
    /// The entry of a downloaded package that stands for a resource, given by path, address or name. Then the loader,
    /// if any, is handed the entry, and `haveCach` is set. Otherwise, and outside of release builds, it answers `s`.
    static std::string checkNewUIFile(const std::string& s, const Ref<IDorvoLoader>& ld, bool& haveCach);

    /// What `dict` says of the file that an address names; 1 when it says nothing.
    static std::int32_t getVersion(const std::string& s);
    /// Without the base of the packaged resources.
    static std::string removeHttp(const std::string& s);
    /// One holds the other.
    static bool isEqual(const std::string& url1, const std::string& url2);

    static Ref<Dictionary> dict;  // versions by file name, if the scripts keep any
};

}  // namespace dorvo
