/*
 * Holds the version and address settings that steer updates, in one record type that is filled
 * from either of two texts. parser reads AppConfig.xml, and getXML puts changed fields back into
 * that same text, kept in cachexml. parserJson reads clientConf.json in stages and publishes the
 * outcome to DorvoVer, DorvoServices and the switches once texts and numbers have passed;
 * checkJson runs just those first two stages on a record of its own. Records meet through
 * DorvoCore: several write methods copy from httpVersion, and service addresses take parts from
 * packclientVersion.
 */
#include "update/VersionListVO.h"

#include <algorithm>

#include "app/DorvoGame.h"
#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "config/DorvoServices.h"
#include "config/DorvoVer.h"
#include "config/RemoteTexts.h"
#include "core/DorvoDebug.h"
#include "core/DorvoEventEnum.h"
#include "engine/data/Json.h"
#include "engine/data/Xml.h"
#include "engine/log/Secrets.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/time/Clock.h"
#include "sdk/CollectionManager.h"
#include "sdk/SDK.h"
#include "update/FeatureSwitches.h"
#include "update/PatchesVO.h"
#include "update/VersionControl.h"

namespace dorvo {
namespace {

using It = VersionListVO;

/// The keys of "clientConf.json" that are texts, empty when they are missing, in a field of their own name.
constexpr std::pair<const char*, std::string It::*> plainKeys[] = {
    {"app_version", &It::app_version},
    {"serverlist_group", &It::serverlist_group},
    {"server_list_sid", &It::server_list_sid},
    {"server_list_sid_3", &It::server_list_sid_3},
    {"server_list_sid_5", &It::server_list_sid_5},
    {"gam_server_list", &It::gam_server_list},
    {"server_list_version", &It::server_list_version},
    {"res_version", &It::res_version},
    {"update_type", &It::update_type},
    {"func_open", &It::func_open},
    {"app_download_url", &It::app_download_url},
    {"app_comment_url", &It::app_comment_url},
    {"sh_version_list", &It::sh_version_list},
    {"review_status", &It::review_status},
    {"review_open_state", &It::review_open_state},
    {"pre_status", &It::pre_status},
    {"open_https", &It::open_https},
    {"domain_proxy", &It::domain_proxy},
    {"domain_dyn_conf", &It::domain_dyn_conf},
    {"domain_gam", &It::domain_gam},
    {"crash_domain", &It::crash_domain},
    {"domain_login_record", &It::domain_login_record},
    {"domain_login_record_3", &It::domain_login_record_3},
    {"domain_login_record_5", &It::domain_login_record_5},
    {"voice_upload_url", &It::voice_upload_url},
    {"log_upload_url", &It::log_upload_url},
    {"zaf_url", &It::zaf_url},
    {"zaf_mk", &It::zaf_mk},
    {"zaf_appid", &It::zaf_appid},
    {"report_start", &It::report_start},
    {"report_patch", &It::report_patch},
    {"report_fullcollect", &It::report_fullcollect},
    {"report_exception", &It::report_exception},
    {"report_page_event", &It::report_page_event},
    {"age_version", &It::age_version},
    {"gvoice_state", &It::gvoice_state},
    {"voice_state", &It::voice_state},
    {"tickling_state", &It::tickling_state},
    {"share_state", &It::share_state},
    {"area_tip_type", &It::area_tip_type},
    {"bulletin_date", &It::bulletin_date},
    {"version_bulletin", &It::version_bulletin},
    {"twitter_callback_url", &It::twitter_callback_url},
    {"fb_permissions", &It::fb_permissions},
    {"customer_email", &It::customer_email},
    {"open_third_login", &It::open_third_login},
    {"rw_permission", &It::rw_permission},
    {"close_permissondialog_again", &It::close_permissondialog_again},
};

template <class T = std::int32_t>
T numberIn(std::string_view written, std::string_view name) {
    // Parsing into 64 bits first lets the range check see the true value before it is narrowed.
    // For uint32_t, "4294967295" passes, while "4294967296" and "-1" throw.
    std::optional<std::int64_t> number = text::to<std::int64_t>(written);
    if (!number || !std::in_range<T>(*number))
        throw FormatError(std::string(name) + ": a whole number is needed, not \"" + std::string(written) + "\"");
    return static_cast<T>(*number);
}

/// The element that "AppConfig.xml" consists of.
class Attributes {
public:
    explicit Attributes(const std::string& text) : document_(xml::parse(text)), root_(document_.child("AppConfig")) {
        if (!root_) throw FormatError("there is no element AppConfig");
    }

    bool has(const std::string& name) const { return root_.attribute(name.c_str()); }
    // pugixml answers a missing attribute with an empty handle whose value is "", so missing and
    // empty look alike here. Use has where the difference matters.
    std::string optional(const std::string& name) const { return root_.attribute(name.c_str()).value(); }
    std::string required(const std::string& name) const { return existing(name).value(); }
    template <class T = std::int32_t>
    T number(const std::string& name) const {
        // Only a missing attribute gives 0; one that is present has to hold a number that fits, or
        // numberIn throws.
        return has(name) ? numberIn<T>(optional(name), name) : 0;
    }
    It::Checksums checksums(const std::string& name) const {
        // No attribute means no list, which callers can tell from a list with entries. "12|34"
        // becomes {12, 34}, and a single bad item fails the whole list.
        if (!has(name)) return std::nullopt;
        std::vector<std::uint32_t> all;
        for (const std::string& one : text::split(optional(name), "|"))
            all.push_back(numberIn<std::uint32_t>(one, name));
        return all;
    }

    void replace(const std::string& name, const Value& value) { existing(name).set_value(value.toText().c_str()); }
    void put(const std::string& name, const Value& value) {
        // replace insists on an existing attribute, so a missing one is first appended empty.
        if (!has(name)) root_.append_attribute(name.c_str());
        replace(name, value);
    }
    std::string write() const { return xml::write(document_); }

private:
    pugi::xml_attribute existing(const std::string& name) const {
        if (!has(name)) throw FormatError("AppConfig has no attribute " + name);
        return root_.attribute(name.c_str());
    }

    // root_ is a handle into this document, and members are initialized in the order of their
    // declaration, so the document has to stay first.
    pugi::xml_document document_;
    pugi::xml_node root_;
};

std::string textAt(const Dictionary& keys, const char* key) { return keys.get(key).toText(); }

/// 0 when it is missing or empty.
std::int32_t optionalNumberAt(const Dictionary& keys, const char* key) {
    std::string written = textAt(keys, key);
    return written.empty() ? 0 : numberIn(written, key);
}

}  // namespace

// "AppConfig.xml" -----------------------------------------------------------------------------------------------------

bool VersionListVO::parser(const std::string& text) {
    DorvoDebug::Log("AppConfig.xml " + text);
    // The text is kept even when parsing fails below. getXML later edits this text instead of
    // building a new one from the fields, so attributes that this record doesn't know survive a
    // rewrite.
    cachexml = text;
    try {
        // Fields are assigned one by one while reading, so after a failure those read before the
        // bad attribute already have new values.
        readAttributes();
    } catch (const FormatError& error) {
        DorvoDebug::LogWarning("AppConfig.xml", error.what());
        return false;
    }
    DorvoDebug::Log("cl_pc", PC, "cl_PRODUCTCODE", PRODUCTCODE, "cl_PRODUCTID", PRODUCTID, "cl_CLIENTCONF", CLIENTCONF,
                    "cl_APPVERSION", APPVERSION, "cl_res_v", res_v);
    DorvoDebug::Log("cl_res_version", res_version, "pkgCrc", pkgCrc, "pkgCrcs", pkgCrcs ? pkgCrcs->size() : 0,
                    "pkgSize", pkgSize, "downRes_version", downRes_version);
    DorvoDebug::Log("obb_main", pkgCrc_obb_main, "obb_path", pkgCrc_obb_patch);
    return true;
}

void VersionListVO::readAttributes() {
    const Attributes file(cachexml);
    PC = file.required("PC");
    OPR = file.required("OPR");
    SSF = file.required("SSF");
    INNER = file.required("INNER");
    PRODUCTCODE = file.required("PRODUCTCODE");
    PRODUCTID = file.required("PRODUCTID");

    // The main package and the two obb packages carry the same four attributes, told apart by an
    // ending: "_obb_main" leads to "pkgCrc_obb_main", the empty one to "pkgCrc". All four are
    // optional and fall back to empty text, no list or 0.
    auto readExpansion = [&](const std::string& ending, auto& crc, auto& crcs, auto& size, auto& byteSize) {
        crc = file.optional("pkgCrc" + ending);
        crcs = file.checksums("pkgCrcs" + ending);
        size = file.optional("pkgSize" + ending);
        byteSize = file.number<std::int64_t>("pkgByteSize" + ending);
    };
    readExpansion("_obb_main", pkgCrc_obb_main, pkgCrcs_obb_main, pkgSize_obb_main, pkgByteSize_obb_main);
    readExpansion("_obb_patch", pkgCrc_obb_patch, pkgCrcs_obb_patch, pkgSize_obb_patch, pkgByteSize_obb_patch);
    readExpansion("", pkgCrc, pkgCrcs, pkgSize, pkgByteSize);
    sound_version = file.optional("sound_version");
    exp_crc_checked = file.number("exp_crc_checked");
    luaCrc = file.optional("luaCrc");
    // The test for emptiness comes first because number treats only a missing attribute as 0; an
    // empty one would go on to numberIn.
    forceLog = !file.optional("log").empty() && file.number("log") == 1;

    PLUGIN = file.required("PLUGIN");
    APPVERSION = file.required("APPVERSION");
    // For the record with isInPack set, the version that the SDK reports replaces the file's,
    // except in test mode. Without an SDK, or with an empty answer from it, the file's value
    // stays. setReportVersion follows so that it gets the final choice.
    if (isInPack && SDK::instance && !DorvoCore::IsTest())
        if (std::string installed = SDK::instance->GetVersion(); !installed.empty()) APPVERSION = installed;
    DorvoVer::setReportVersion(APPVERSION);

    CLIENTCONF = file.required("CLIENTCONF");
    clientConf_a = text::split(CLIENTCONF, ",");
    // -1 stands for a missing or empty res_v and keeps it apart from a real 0.
    res_v = file.optional("res_v").empty() ? -1 : file.number("res_v");
    res_version = file.optional("res_version");
    server_list_version = file.optional("server_list_version");
    myv = file.number("myv");
    downRes_version = file.number("downRes");
}

std::string VersionListVO::getXML() const {
    try {
        Attributes file(cachexml);
        // replace throws when its attribute is absent, so a text that lacks one of these first
        // five gives the empty result, which writeToCache refuses to write.
        file.replace("res_v", res_v);
        file.replace("APPVERSION", APPVERSION);
        file.replace("res_version", res_version);
        file.replace("server_list_version", server_list_version);
        file.replace("sound_version", sound_version);
        // myv is updated only where the text already has it, whereas the next two attributes are
        // added if need be.
        if (file.has("myv")) file.replace("myv", myv);
        file.put("downRes", downRes_version);
        file.put("exp_crc_checked", exp_crc_checked);
        return file.write();
    } catch (const FormatError& error) {
        DorvoDebug::LogWarning(error.what());
        return "";
    }
}

bool VersionListVO::writeToCache() const {
    std::string text = getXML();
    // An empty text means that getXML failed; stopping here keeps the cached file as it was.
    return !text.empty() && VersionControl::write(text);
}

bool VersionListVO::writeToCacheAfterUpdate(std::int32_t n, bool force) {
    // The condition is (n > 0 || force). So 12 is stored as 12, while 0 becomes MaxVersion, unless
    // force is set and 0 itself is stored.
    res_v = n > 0 || force ? n : DorvoCore::patches->MaxVersion;
    return writeToCache();
}

bool VersionListVO::writeToCacheAfterUpdate2() {
    // The field changes before the write, so this record has the new value even when false comes
    // back. The sibling methods around it work the same way.
    res_version = DorvoCore::httpVersion->res_version;
    return writeToCache();
}

bool VersionListVO::writeToCacheAfterUpdate3() {
    server_list_version = DorvoCore::httpVersion->server_list_version;
    return writeToCache();
}

bool VersionListVO::writeToCacheAfterUpdate4() {
    exp_crc_checked = 1;
    return writeToCache();
}

bool VersionListVO::writeSoundPkgVersion() {
    sound_version = DorvoCore::httpVersion->soundPKG_v;
    return writeToCache();
}

bool VersionListVO::writeDownResPkgVersion() {
    downRes_version = DorvoCore::httpVersion->downResPKG_v;
    return writeToCache();
}

// Versions ------------------------------------------------------------------------------------------------------------

bool VersionListVO::checkVer(const std::string& cl, const std::string& sl, bool sam) {
    const std::int32_t client = getVersionNumber(cl), server = getVersionNumber(sl);
    // sam decides whether equal versions count. "1.2.3" against "1.2.4" compares 123 with 124 and
    // is true either way; "1.2.3" against itself is true only with sam.
    return client < server || (sam && client == server);
}

std::int32_t VersionListVO::getVersionNumber(const std::string& v) {
    const std::vector<std::string> numbers = text::split(v, ".");
    if (numbers.size() < 3) throw FormatError("version " + v + ": three numbers are needed");
    std::int64_t weight = 0;
    for (int i = 0; i < 3; ++i) weight = weight * 10 + numberIn(numbers[i], "version " + v);
    // Three 32-bit parts weigh at most 111 times the largest of them, which 64 bits hold easily,
    // so limiting the final sum is enough.
    return static_cast<std::int32_t>(std::clamp<std::int64_t>(weight, INT32_MIN, INT32_MAX));
}

// "clientConf.json" ---------------------------------------------------------------------------------------------------

bool VersionListVO::parserJson(const std::string& text) {
    DorvoDebug::Log("clientConf.json", secrets::masked(text));
    const Ref<Dictionary> keys = readTexts(text);
    // A missing app_version is answered with false, but a FormatError from a malformed text or
    // value isn't caught here and reaches the caller.
    if (!keys) return false;

    // The order matters. Numbers are checked before the first value leaves this record;
    // readSources may then rewrite clientConfURL and domain_proxy, from which setServiceAddresses
    // builds its addresses.
    readNumbers(*keys);
    if (!log_upload_url.empty()) DorvoVer::setUpdatelog_url(log_upload_url);
    readSources(*keys);
    DorvoVer::logRec = logRec;
    FeatureSwitches::apply(*this);
    UpdateReportSwitch();
    setServiceAddresses();
    logSummary();
    // Sent last, so that listeners find switches and addresses already in place.
    if (DorvoCore::game) DorvoCore::game->dispatchEvent(DorvoEventEnum::clientConf_loadEnd_event);
    return true;
}

void VersionListVO::checkJson(const std::string& text) {
    // A record of its own takes the values, so no live one changes. Returning without an exception
    // is the only sign of success, and a missing app_version throws here, where parserJson answers
    // false.
    const Ref<VersionListVO> record = create<VersionListVO>();
    const Ref<Dictionary> keys = record->readTexts(text);
    if (!keys) throw FormatError("app_version is missing");
    record->readNumbers(*keys);
}

/// None without `app_version`.
Ref<Dictionary> VersionListVO::readTexts(const std::string& text) {
    cachexml = text;
    const Ref<Dictionary> found = json::parse(text).as<Dictionary>();
    if (!found) throw FormatError("clientConf.json is no JSON object");
    Dictionary& keys = *found;
    // The names are copied first because makeRemoteText gets the dictionary itself, and a change
    // to its entries could upset a loop that is still running over them.
    std::vector<std::string> names;
    for (const auto& [name, value] : keys.entries) names.push_back(name.toText());
    for (const std::string& name : names) makeRemoteText(keys, name);
    app_version = textAt(keys, "app_version");
    // Leaving here keeps the remaining fields as they were; only cachexml and app_version have
    // been replaced by now.
    if (app_version.empty()) return nullptr;

    // The table pairs a key with a pointer to a member, so one loop fills all the plain fields. A
    // missing key overwrites too, which keeps a reused record from holding on to old texts.
    for (auto [key, field] : plainKeys) this->*field = textAt(keys, key);
    // usesHttps parses open_https without a test for emptiness, so it needs a number; "0" makes a
    // missing key mean plain http.
    for (std::string* field : {&open_https, &review_open_state, &age_version})
        if (field->empty()) *field = "0";
    // Unlike the plain keys, these two keep their former value when the key is missing.
    if (keys.find("applyidfa_status")) applyidfa_status = textAt(keys, "applyidfa_status");
    if (keys.find("app_use_rgx")) app_use_rgx = textAt(keys, "app_use_rgx");
    sh_version_list_a = text::split(sh_version_list, ",");
    shareVideoUrl = textAt(keys, "share_video_url");
    return found;
}

/// All that can be wrong with a value fails here, before anything is set beyond this record.
void VersionListVO::readNumbers(const Dictionary& keys) {
    if (keys.find("report_device_caps"))
        report_device_caps = numberIn(textAt(keys, "report_device_caps"), "report_device_caps") == 1;
    // This one goes straight to numberIn, without the rule of the next two that an empty text
    // means 0.
    toolbar_type = numberIn(textAt(keys, "toolbar_type"), "toolbar_type");
    downResPKG_v = optionalNumberAt(keys, "respkg_version");
    logRec = optionalNumberAt(keys, "log_rec");
    // Both calls are made for their failures, and the answers are dropped. usesHttps throws if
    // open_https is no number, and isOpen(0) makes sure that func_open has been parsed, so a bad
    // item shows up before addresses are published.
    usesHttps();
    isOpen(0);
}

/// Where packages come from, and by which scheme.
void VersionListVO::readSources(const Dictionary& keys) {
    // All four conditions must hold: an iPhone, a review list with content, the client's version
    // among those that httpVersion lists as in review, and the state "1". If one fails, the normal
    // res_url and cdn_list are taken and domain_proxy stays as readTexts set it.
    const bool isReviewed = ToolUtils::isIphone() && !textAt(keys, "review_cdn_list").empty() &&
                            DorvoCore::httpVersion->IsApppInReview(DorvoCore::clientVersion->APPVERSION) &&
                            review_open_state == "1";
    if (isReviewed) domain_proxy = textAt(keys, "review_domain_proxy");
    setResUrl(textAt(keys, isReviewed ? "review_res_url" : "res_url"));
    std::string lines = textAt(keys, isReviewed ? "review_cdn_list" : "cdn_list");

    soundPKG_url = textAt(keys, "voicepkg_url");
    soundPKG_v = textAt(keys, "voicepkg_version");
    downResPKG_url = textAt(keys, "respkg_url");
    if (ToolUtils::isPC()) {  // developers get the sounds anew at every start
        soundPKG_url = DorvoVer::soundPKG_url();
        soundPKG_v = std::to_string(Random::whole(0, 10000));
    }

    // Runs after the review and PC replacements, so those addresses are converted too, and before
    // the list is split, so one replacement covers all its lines. cache_res_url isn't in the list
    // and keeps the address as it was given.
    if (usesHttps())
        for (std::string* address :
             {&DorvoServices::clientConfURL, &res_url, &domain_proxy, &domain_dyn_conf, &domain_gam, &app_download_url,
              &lines, &voice_upload_url, &crash_domain, &domain_login_record, &soundPKG_url, &domain_login_record_3,
              &domain_login_record_5})
            *address = text::replace(*address, "http://", "https://");
    // An empty list leaves the former cdns in place.
    if (!lines.empty()) cdns = text::split(lines, ",");
}

void VersionListVO::setResUrl(const std::string& url) {
    const bool hasScheme = url.find("http://") != url.npos || url.find("https://") != url.npos;
    res_url = DorvoCore::IsTest() && !hasScheme ? "http://" + url : url;
    cache_res_url = url;
}

bool VersionListVO::usesHttps() const { return numberIn(open_https, "open_https") == 1; }

void VersionListVO::setServiceAddresses() const {
    // PRODUCTCODE, SSF and PC come from AppConfig.xml, which parserJson doesn't read, so they are
    // taken from the packaged record and not from this one. It must have been loaded before.
    const Ref<VersionListVO>& app = DorvoCore::packclientVersion;
    const std::string& mirror = DorvoServices::clientConfURL;
    std::string lists = mirror + "/version/" + app->PRODUCTCODE + "/client/" + serverlist_group + "/" + app->SSF;
    DorvoServices::serverListURL = lists + "/server_list.zip";
    DorvoServices::serverListURL2 = lists + "/server_list.json";
    // The scheme is put in front here, so domain_proxy is used as a bare host.
    DorvoServices::loginURL =
        (usesHttps() ? "https://" : "http://") + domain_proxy + "/" + app->PRODUCTCODE + "/" + app->PC + "/login.do";
    DorvoServices::serverdynDataURL = mirror + "/dynData/";
}

void VersionListVO::logSummary() const {
    using secrets::address;
    // getCDN(0) answers with an empty text when there are no lines, so the summary needs no test
    // for that.
    DorvoDebug::Log(
        "sl_app_version:", app_version, "sl_res_url:", address(res_url), "sl_res_version:", res_version,
        "sl_serverListURL:", address(DorvoServices::serverListURL), "sl_loginURL:", address(DorvoServices::loginURL),
        "sl_domain_dyn_conf", address(domain_dyn_conf), "sl_cdn", address(getCDN(0)), "sl_log", logRec, "sl_domain_gam",
        address(domain_gam), "server_list_sid", server_list_sid, "new_lua_loader", new_lua_loader, "isopen67",
        isOpen(67), "isopen68", isOpen(68), "server_list_sid_3", server_list_sid_3, "server_list_sid_5",
        server_list_sid_5, "domain_login_record_3", address(domain_login_record_3), "domain_login_record_5",
        address(domain_login_record_5), "area_tip_type", area_tip_type, "applyidfa_status", applyidfa_status);
    if (SDK::instance) DorvoDebug::Log("sdk version", SDK::instance->GetVersion());
}

void VersionListVO::UpdateReportSwitch() const {
    DorvoDebug::Log("report_start:" + report_start + " | report_patch:" + report_patch +
                    " | report_fullcollect:" + report_fullcollect);
    using Tolvane::CollectionManager;
    // Only the exact text "1" switches these on; a missing key, read as empty, means off.
    CollectionManager::SetStartupCollectionSwitch(report_start == "1", false);
    CollectionManager::SetPatchCollectionSwitch(report_patch == "1", true);
    CollectionManager::SetFullCollectionSwitch(report_fullcollect);
    // The sense is reversed: listing feature 103 in func_open turns page events off. With an empty
    // func_open they are on.
    CollectionManager::SetPageEventSwitch(!isOpen(103), true);
}

bool VersionListVO::isOpen(std::int32_t feature) const {
    // Leaves open_sa unset, so a func_open that arrives later is still parsed.
    if (func_open.empty()) return false;
    // The set is built on first use and then reused. It is stored only after every item has been
    // parsed, so a bad one throws and leaves nothing half done. "5,67,0" gives {5, 67}; since zero
    // and negative numbers are skipped, isOpen(0) is false whatever the list says.
    if (!open_sa) {
        std::set<std::int32_t> features;
        for (const std::string& item : text::split(func_open, ","))
            if (std::int32_t number = numberIn(item, "func_open"); number > 0) features.insert(number);
        open_sa = std::move(features);
    }
    return open_sa->contains(feature);
}

bool VersionListVO::IsApppInReview(const std::string& version) const {
    // The whole text has to match, so "1.2" isn't found in a list with "1.2.0". Before a list has
    // been read the answer is false.
    return sh_version_list_a && std::ranges::count(*sh_version_list_a, version) > 0;
}

std::string VersionListVO::getCDN(std::int32_t n) const {
    // No list and a position outside it are both answered with an empty text instead of a failure.
    if (!cdns || n < 0 || n >= std::ssize(*cdns)) return "";
    const std::string& line = (*cdns)[n];
    const std::size_t sign = line.find('$');
    // The address is what follows the first '$': "main$host/a" gives "host/a". A line without the
    // sign has no address.
    return sign == line.npos ? "" : line.substr(sign + 1);
}

std::vector<std::string> VersionListVO::getAllCDN() const {
    std::vector<std::string> addresses;
    // Testing cdns in the condition gives an empty answer when there is no list. A line without an
    // address still takes its place as an empty text, so positions here match those of getCDN.
    for (std::int32_t n = 0; cdns && n < std::ssize(*cdns); ++n) addresses.push_back(getCDN(n));
    return addresses;
}

void VersionListVO::describe(ClassOf<VersionListVO>& it) {
    it.extends<Object>();
    it.constructor<bool>();
    it.operation("parser", &It::parser);
    it.operation("getXML", &It::getXML);
    it.operation("writeToCacheAfterUpdate", &It::writeToCacheAfterUpdate);
    it.operation("writeToCacheAfterUpdate2", &It::writeToCacheAfterUpdate2);
    it.operation("writeToCacheAfterUpdate3", &It::writeToCacheAfterUpdate3);
    it.operation("writeToCacheAfterUpdate4", &It::writeToCacheAfterUpdate4);
    it.operation("writeSoundPkgVersion", &It::writeSoundPkgVersion);
    it.operation("writeDownResPkgVersion", &It::writeDownResPkgVersion);
    it.operation("check_app_version", &It::check_app_version);
    it.operation("parserJson", &It::parserJson);
    it.operation("isOpen", &It::isOpen);
    it.operation("IsApppInReview", &It::IsApppInReview);
    it.operation("getCDN", &It::getCDN);
    it.operation("getAllCDN", &It::getAllCDN);
    it.operation("UpdateReportSwitch", &It::UpdateReportSwitch);
    // checkVer is static, but scripts call it on an object, so the wrapper accepts a record and
    // ignores it.
    it.operation("checkVer", +[](It&, std::string cl, std::string sl, bool sam) { return checkVer(cl, sl, sam); });
    it.function("getVersionNumber", &It::getVersionNumber);

    // The table that readTexts fills from also names the script properties, so a further plain key
    // needs just its row and its field.
    for (auto [key, field] : plainKeys) it.property(key, field);
    it.property("isInPack", &It::isInPack);
    it.property("cachexml", &It::cachexml);
    it.property("RESVERSION", &It::RESVERSION);
    it.property("img_upload_url", &It::img_upload_url);
    it.property("img_download_url", &It::img_download_url);
    it.property("PC", &It::PC);
    it.property("OPR", &It::OPR);
    it.property("SSF", &It::SSF);
    it.property("INNER", &It::INNER);
    it.property("PRODUCTCODE", &It::PRODUCTCODE);
    it.property("PRODUCTID", &It::PRODUCTID);
    it.property("PLUGIN", &It::PLUGIN);
    it.property("APPVERSION", &It::APPVERSION);
    it.property("CLIENTCONF", &It::CLIENTCONF);
    it.property("clientConf_a", &It::clientConf_a);
    it.property("res_v", &It::res_v);
    it.property("sound_version", &It::sound_version);
    it.property("luaCrc", &It::luaCrc);
    it.property("myv", &It::myv);
    it.property("downRes_version", &It::downRes_version);
    it.property("exp_crc_checked", &It::exp_crc_checked);
    it.property("forceLog", &It::forceLog);
    it.property("pkgCrc", &It::pkgCrc);
    it.property("pkgCrcs", &It::pkgCrcs);
    it.property("pkgSize", &It::pkgSize);
    it.property("pkgByteSize", &It::pkgByteSize);
    it.property("pkgCrc_obb_main", &It::pkgCrc_obb_main);
    it.property("pkgCrcs_obb_main", &It::pkgCrcs_obb_main);
    it.property("pkgSize_obb_main", &It::pkgSize_obb_main);
    it.property("pkgByteSize_obb_main", &It::pkgByteSize_obb_main);
    it.property("pkgCrc_obb_patch", &It::pkgCrc_obb_patch);
    it.property("pkgCrcs_obb_patch", &It::pkgCrcs_obb_patch);
    it.property("pkgSize_obb_patch", &It::pkgSize_obb_patch);
    it.property("pkgByteSize_obb_patch", &It::pkgByteSize_obb_patch);
    it.property("res_url", &It::res_url);
    it.property("cache_res_url", &It::cache_res_url);
    it.property("cdns", &It::cdns);
    it.property("setCDN_url", &It::setCDN_url);
    it.property("soundPKG_url", &It::soundPKG_url);
    it.property("soundPKG_v", &It::soundPKG_v);
    it.property("downResPKG_url", &It::downResPKG_url);
    it.property("downResPKG_v", &It::downResPKG_v);
    it.property("new_lua_loader", &It::new_lua_loader);
    it.property("sh_version_list_a", &It::sh_version_list_a);
    it.property("shareVideoUrl", &It::shareVideoUrl);
    it.property("report_device_caps", &It::report_device_caps);
    it.property("logRec", &It::logRec);
    it.property("app_use_rgx", &It::app_use_rgx);
    it.property("applyidfa_status", &It::applyidfa_status);
    it.property("enable_pay", &It::enable_pay);
    it.property("toolbar_type", &It::toolbar_type);
}
DORVO_CLASS(VersionListVO);

}  // namespace dorvo
