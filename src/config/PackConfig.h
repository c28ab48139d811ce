#pragma once
#include <cstdint>
#include <string>

#include "engine/assets/Asset.h"

namespace dorvo {

/// How a build is packed.
enum class PackModeType : std::int32_t {
    Whole_Package,  // everything is in the app
    iOS_EXP,        // an expansion package is downloaded after the install
    Android_OBB,    // expansion files of the store
    Android_EXP
};

/// The packaged data asset "PackConfig", which the build tool writes: what kind of build this is.
class PackConfig : public Asset {
public:
    static constexpr const char* PACK_CONFIG_NAME = "PackConfig";
    static void describe(ClassOf<PackConfig>& it);
    /// Loaded on first use.
    static const Ref<PackConfig>& GetInstance();

    bool isOBB() const { return n_Pack_Mode == PackModeType::Android_OBB; }

    bool is_Simulate_Mobile = false;  // a desktop build behaves as on a phone
    bool is_Test_Environment = false;
    bool is_Inner = false;
    std::string Inner_URL = "http://127.0.0.1:8081";  // the one folder with the lists and packages of inner builds
    bool is_Read_Config_From_Local = false;  // the client configuration comes from the package, not the network
    std::string soundPKG_url;
    std::string resPkg_url;
    bool is_International = true;
    bool isTwoExp = false;  // the expansion comes as two packages
    bool isSmallExp = false;
    bool isSmallMain = false;
    PackModeType n_Pack_Mode = PackModeType::Whole_Package;
    bool Read_Lua_From_Exp = false;
    bool Read_Lua_From_Obb = false;
    std::string Product_Name;
    std::int32_t luaVersion = 36;  // what the scripts compare their own version with
    std::string Log_Report_URL;
    std::string Report_Host;  // of the start report, with its "https://"
    // Made for one deployment, together with what they open. Never log them.
    std::string Secret_Key;      // of scrambled texts and the script archive
    std::string Picture_Key;     // of enciphered pictures, 8 characters
    std::string Picture_Vector;  // the same
    std::string Report_Salt;     // by which the report server knows a start report to be ours, 13 characters

    static Ref<PackConfig> instance;
};

}  // namespace dorvo
