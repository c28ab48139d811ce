#pragma once
#include <string>

#include "core/DorvoEvent.h"

namespace dorvo {

/// The device's network, and the upload of the log to the developers.
class NetUtils {
public:
    /// From 0 to 1.
    using uploadProgress = Callback<void(float)>;
    /// Hears how uploads go, this one and later ones.
    static uploadProgress mCachedCallback;

    /// The device's address of version 4, empty when it has none.
    static std::string getIP();
    /// Whether the device can reach the internet at all.
    static bool connectNet();
    /// Sends the framework's log, or the engine's, in the background. Nothing happens when there is none.
    static void uploadLog(bool engineLog);
    /// gzip.
    static Bytes Compress(const Bytes& bytes);

private:
    static void postLog(const std::string& name, const Bytes& packed);
    static void onPress(DorvoEvent& event);
};

}  // namespace dorvo
