#pragma once
#include <string>

namespace dorvo {

/// The settings store: small texts that outlive the run. A prefix of product, platform and, after login, role and
/// server keeps apart who plays on one device.
class SharedObject {
public:
    static const std::string& sharedObjectKey() { return prefix; }
    static void setSharedObjectKey(const std::string& prefix);

    /// Stored at once, under the prefix.
    static void setValue(const std::string& name, const std::string& value) { setValue("", name, value); }
    /// With another key in place of the prefix, unless that is empty.
    static void setValue(const std::string& key, const std::string& name, const std::string& value);
    /// The same for what nobody may read in the log.
    static void setPrivateValue(const std::string& key, const std::string& name, const std::string& value);
    /// Empty when there is none.
    static std::string getValue(const std::string& name);
    static std::string getValue(const std::string& key, const std::string& name);
    /// The value as a number; 0 when it isn't one.
    static double getValueReInt(const std::string& name);
    static void remove(const std::string& name) { remove(prefix, name); }
    /// Takes the key as it comes, also an empty one.
    static void remove(const std::string& key, const std::string& name);
    /// Deletes every setting of the program, whatever its prefix.
    static void clear();

    // A text that the device keeps safe, also when the app is removed. Only phones have one.
    static std::string getGameInfo();
    static void setGameInfo(const std::string& info);
    static void clearGameInfo() { setGameInfo(""); }

    // Under which an iPhone keeps the text: the start puts the region in front of the base name.
    static constexpr const char* ios_key_base = "gameInfo";
    static inline std::string ios_key = ios_key_base;

private:
    static std::string fullKey(const std::string& key, const std::string& name);

    static inline std::string prefix;
    static inline std::string gameInfo_c;  // what was read last
};

}  // namespace dorvo
