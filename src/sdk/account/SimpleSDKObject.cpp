#include "sdk/account/SimpleSDKObject.h"

#include <cctype>
#include <ctime>

#include "base/JsonObject.h"
#include "config/DorvoCore.h"
#include "core/DorvoBehaviour.h"
#include "core/DorvoEventEnum.h"
#include "engine/data/Checksum.h"
#include "engine/data/Json.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/files/Preferences.h"
#include "engine/files/ProtectedStore.h"
#include "engine/log/Secrets.h"
#include "engine/net/WebRequest.h"
#include "engine/platform/DeviceFacts.h"
#include "engine/time/Clock.h"
#include "sdk/LoginSuccVO.h"
#include "sdk/ProxyEvent2.h"
#include "sdk/account/SDKProxyManager2.h"
#include "services/DorvoLuaIO.h"
#include "update/VersionListVO.h"

namespace dorvo::Tolvane {

namespace {

using Service = SimpleSDKObject;

constexpr const char* prefsPrefix = "Tolvane.SimpleSDK.";
constexpr const char* passwordKey = "Tolvane.SimpleSDK.Password";
constexpr double timeoutSeconds = 15;
constexpr std::int64_t ticksPerMillisecond = Clock::ticksPerSecond / 1000;

/// Stricter than a form's encoding: a space is "%20".
std::string escaped(const std::string& text) {
    std::string safe;
    for (unsigned char one : text) {
        if (std::isalnum(one) || std::string_view("-._~").find(one) != std::string_view::npos)
            safe += one;
        else
            safe += {'%', "0123456789ABCDEF"[one >> 4], "0123456789ABCDEF"[one & 15]};
    }
    return safe;
}

std::string deviceQuery() {
    const std::string device = escaped(DeviceFacts::get("deviceUniqueIdentifier"));
    return "&mac=" + device + "&device=" + device;
}

std::string accountSign(const std::string& time) {
    const SDKParam& app = Service::ChannelParam;
    return Service::CalcSign(Service::UUID() + app.appID + time + app.appKey + Service::MD5Key);
}

std::string configUrl(const std::string& domain) {
    return Service::FixProtocol(domain) + "/version/" + Service::SDKChannelCode + "/client/" + Service::PlatformFlag() +
           "/1/clientConf.json?v=" + std::to_string(Service::GetCurUnixTime());
}

std::string appQuery() {
    return "uuid=" + Service::UUID() + "&appid=" + Service::ChannelParam.appID +
           "&platformid=" + Service::ChannelParam.channelCode;
}

std::string gameLoginUrl(const SDKLoginObject& account) {
    const SDKParam& app = Service::ChannelParam;
    const std::string product = DorvoCore::packclientVersion->PRODUCTCODE;
    const std::string sign =
        Service::CalcSign(app.channelCode + product + "v1.0.0" + account.uid + account.token + Service::QJMD5Key);
    return Service::FixProtocol(Service::QJDomain) + "/rest/" + app.channelCode + "/v1.0.0/" + product +
           "/login.do?pport=" + account.uid + "&pword=" + account.token + "&adId=" + app.ADCode + deviceQuery() +
           "&sysVersion=" + escaped(DeviceFacts::get("operatingSystem")) +
           "&model=" + escaped(DeviceFacts::get("deviceModel")) +
           "&screen=&netType=WIFI&sid=&qjVersion=1.0.0&auditState=&sign=" + sign;
}

/// A request that is under way. An address that can't be used is a failure like any other.
class Question {
public:
    Question(const char* what, const std::string& url) {
        DorvoDebug::Log(what, secrets::address(url));
        try {
            request_ = WebRequest::get(url);
            request_->setTimeout(timeoutSeconds);
            request_->send();
        } catch (const Error& error) {
            request_ = nullptr;
            refusal_ = error.what();
        }
    }

    Wait end() const { return request_ ? until(request_) : nextFrame(); }
    /// Why no answer has come; empty when one has.
    const std::string& error() const { return request_ ? request_->error() : refusal_; }
    template <class Record>
    std::optional<Record> answer() const {
        if (!error().empty()) return std::nullopt;
        DorvoDebug::Log("[SimpleSDKObject] reply : ", secrets::masked(request_->text()));
        return Record::FromJson(request_->text());
    }

private:
    Ref<WebRequest> request_;
    std::string refusal_;
};

void succeed(const char* eventName, const SDKCommonResultObj& obj = {}) {
    SDKProxyManager2::Receive(eventName, SDKCommonResult{ProxyEvent2::CODE_SUCCESS, "", obj});
}

void fail(const char* eventName, const std::string& msg) {
    DorvoDebug::Log("[SimpleSDKObject] failed : ", eventName, secrets::masked("msg", msg));
    SDKProxyManager2::Receive(eventName, SDKCommonResult{ProxyEvent2::CODE_ERROR, msg, {}});
}

void OnInitSuccess() {
    DorvoLuaIO::sdkInited = true;
    succeed(ProxyEvent2::SDK_INIT);
}
void OnInitFailed(const std::string& msg) { fail(ProxyEvent2::SDK_INIT, msg); }
void OnLoginFailed(const std::string& msg) { fail(ProxyEvent2::SDK_LOGIN, msg); }

void OnPCLoginSuccess() {
    SDKLoginResultObject result{ProxyEvent2::CODE_SUCCESS, "", {}};
    result.obj.pport = Service::Passport();
    result.obj.pword = Service::Password();
    SDKProxyManager2::Receive(ProxyEvent2::SDK_LOGIN, result);
}

void OnQJLoginSuccess(const SDKLoginObject& obj) {
    SDKProxyManager2::Receive(ProxyEvent2::SDK_LOGIN, SDKLoginResultObject{ProxyEvent2::CODE_SUCCESS, "", obj});
    auto login =
        create<LoginSuccVO>("", "", "", "", "", obj.userId, obj.token, "", "", obj.uid, obj.token, obj.uid, "0");
    DorvoBehaviour::sendAppEvent(create<DorvoEvent>(DorvoEventEnum::OnLoginSuccessEvent, login));
}

/// None, after `OnLoginFailed`, unless the server has let the player in. An answer without a code reads as a success,
/// and so would a proxy's error text: it must name somebody.
std::optional<SDKLoginObject> admitted(const Question& question) {
    const std::optional<SDKLoginResult> result = question.answer<SDKLoginResult>();
    if (result && result->code == "0" && !(result->obj.uid.empty() && result->obj.token.empty())) return result->obj;
    OnLoginFailed(result ? result->msg : "");
    return std::nullopt;
}

Routine playDownload() {
    for (std::int32_t percent = 0; percent <= 100; percent += 5) {
        succeed(ProxyEvent2::SDK_CHECK_OBB, {.totalSize = "102400000",
                                             .currentSize = std::to_string(percent * 1024000),
                                             .speed = "1024000",
                                             .percent = std::to_string(percent)});
        co_await nextFrame();
    }
}

}  // namespace

constinit Ref<SimpleSDKObject> SimpleSDKObject::m_Instance;

void SimpleSDKObject::Initialize() {
    if (m_Instance) return;
    Ref<SceneObject> host = SceneObject::make("SimpleSDKObject");
    host->keepAcrossScenes();
    host->add<SimpleSDKObject>();
}

void SimpleSDKObject::DeInitialize() {
    if (Ref<SimpleSDKObject> service = std::exchange(m_Instance, nullptr)) service->sceneObject().destroy();
}

void SimpleSDKObject::onCreated() { m_Instance = Ref<SimpleSDKObject>(this); }

void SimpleSDKObject::onDestroyed() {
    if (m_Instance.behind() == this) m_Instance = nullptr;
}

void SimpleSDKObject::readSettings() {
    const std::string file = Folders::persistentData() + "/SimpleSDK.json";
    if (!Files::isFile(file)) return DorvoDebug::LogWarning("the account service has no settings", file);
    Ref<Dictionary> fields = json::parse(Files::readText(file)).as<Dictionary>();
    if (!fields) throw FormatError(file + " isn't a JSON object");
    const Ref<JsonObject> settings = create<JsonObject>(fields), app = settings->GetJsonObject("ChannelParam");
    SDKChannelCode = settings->GetString("SDKChannelCode");
    ChannelParam = {app->GetString("channelCode"), app->GetString("appID"), app->GetString("appKey"),
                    app->GetString("platformFlag"), app->GetString("ADCode")};
    MD5Key = settings->GetString("MD5Key");
    QJMD5Key = settings->GetString("QJMD5Key");
    QJDomain = settings->GetString("QJDomain");
    if (Ref<List> domains = fields->get("DomainList").as<List>())
        for (const Value& domain : domains->items) DomainList.push_back(domain.toText());
}

SimpleSDKObject& SimpleSDKObject::service() {
    Initialize();
    return *m_Instance;
}

// The steps ----------------------------------------------------------------------------------------------------------

void SimpleSDKObject::StartInit(PCUseSDKType useType) {
    if (useType == PCUseSDKType::PC) return OnInitSuccess();
    if (DomainList.empty()) readSettings();
    service().DoStartInitSDK();
}

void SimpleSDKObject::StartLogin(PCUseSDKType useType) {
    if (useType == PCUseSDKType::PC) return OnPCLoginSuccess();
    service().SDKLogin();
}

void SimpleSDKObject::StartRegister(PCUseSDKType useType) {
    if (useType == PCUseSDKType::PC) return OnPCLoginSuccess();
    service().SDKRegister();
}

void SimpleSDKObject::StartCheckUpdate() { succeed(ProxyEvent2::SDK_UPDATE); }
void SimpleSDKObject::DoLogout() { succeed(ProxyEvent2::SDK_LOGOUT); }
void SimpleSDKObject::CheckRequisitePermissions() { succeed(ProxyEvent2::SDK_CHECK_REQUISITE_PERMISSIONS); }
void SimpleSDKObject::CheckOBB() { service().start(playDownload()); }

Routine SimpleSDKObject::askForConfig(Ref<SimpleSDKObject> self) {
    std::optional<SDKConfig> config;
    std::string error = "no configuration address";
    for (std::size_t asked = 0; asked < DomainList.size() && !error.empty(); ++asked) {
        const Question question("[SimpleSDKObject] SDKConfigUrl : ", configUrl(*GetNextDomain()));
        Wait wait = question.end();
        co_await wait;
        error = question.error();
        config = question.answer<SDKConfig>();
    }
    if (!config || config->service_sdk_domain.empty()) co_return OnInitFailed(error);
    config_ = config;
    self->OnGetSDKConfig();
}

Routine SimpleSDKObject::introduceDevice() {
    if (!config_) co_return OnInitFailed("");
    const std::string time = std::to_string(GetCurUnixTime());
    const Question question(
        "[SimpleSDKObject] SDKInitUrl : ",
        accountUrl("app/sdk/init.do?") + appQuery() + "&version=1.0.0&sign=" + accountSign(time) + "&vtime=" + time);
    Wait wait = question.end();
    co_await wait;
    const std::optional<SDKInitResult> result = question.answer<SDKInitResult>();
    if (!result || result->code != "0") co_return OnInitFailed(result ? result->msg : question.error());
    if (!result->obj.uuid.empty()) setUUID(result->obj.uuid);
    DorvoDebug::Log("uid", UUID());
    if (!result->obj.areaList.empty()) areaData_ = result->obj;
    OnInitSuccess();
}

Routine SimpleSDKObject::askAccountServer(Ref<SimpleSDKObject> self, bool isNewAccount) {
    if (!config_) co_return OnLoginFailed("");  // nobody has said yet where the account server is
    const char* what =
        isNewAccount ? "[SimpleSDKObject] BuildSDKRegisterUrl : " : "[SimpleSDKObject] BuildSDKLoginUrl : ";
    const Question question(what, loginUrl(isNewAccount));
    Wait wait = question.end();
    co_await wait;
    if (const std::optional<SDKLoginObject> account = admitted(question)) self->OnLoginSuccess(*account);
}

Routine SimpleSDKObject::askLoginServer(SDKLoginObject account) {
    const Question question("DoQJLogin", gameLoginUrl(account));
    Wait wait = question.end();
    co_await wait;
    if (const std::optional<SDKLoginObject> player = admitted(question)) OnQJLoginSuccess(*player);
}

// Addresses ----------------------------------------------------------------------------------------------------------

std::string SimpleSDKObject::accountUrl(const std::string& page) {
    return FixProtocol(config_->service_sdk_domain) + "/tl/" + page;
}

std::string SimpleSDKObject::loginUrl(bool isNewAccount) {
    const std::string time = std::to_string(GetCurUnixTime());
    const std::string model = DeviceFacts::get("deviceModel") + "|" + DeviceFacts::get("operatingSystem");
    return accountUrl(isNewAccount ? "pp/sdk/register.do" : "pp/sdk/login.do") + "?version=1.0.0&" + appQuery() +
           "&pp=" + escaped(Passport()) + "&pwd=" + escaped(Password()) + deviceQuery() + "&model=" + escaped(model) +
           "&sign=" + accountSign(time) + (isNewAccount ? "&email=&channel=" + escaped(ChannelParam.ADCode) : "") +
           "&vtime=" + time;
}

std::optional<std::string> SimpleSDKObject::GetCurDomain() {
    if (domainIndex_ >= DomainList.size()) return std::nullopt;
    return DomainList[domainIndex_];
}

std::optional<std::string> SimpleSDKObject::GetNextDomain() {
    if (++domainIndex_ >= DomainList.size()) domainIndex_ = 0;
    return GetCurDomain();
}

std::string SimpleSDKObject::FixProtocol(std::string url) {
    for (std::string_view scheme : {"https://", "http://"})
        if (url.starts_with(scheme)) url.erase(0, scheme.size());
    return (IsUseHttps() ? "https://" : "http://") + url;
}

std::string SimpleSDKObject::CalcSign(const std::string& text) { return checksum::md5(text); }

std::int64_t SimpleSDKObject::ToUnixTime(std::int64_t utcTicks) {
    return (utcTicks - Clock::ticksIn1970) / ticksPerMillisecond;
}
std::int64_t SimpleSDKObject::FromUnixTime(std::int64_t milliseconds) {
    return Clock::ticksIn1970 + milliseconds * ticksPerMillisecond;
}
std::int64_t SimpleSDKObject::GetCurUnixTime() { return ToUnixTime(Clock::utcTicks()); }

std::int64_t SimpleSDKObject::GetTodayUnixTime() {
    const std::time_t now = GetCurUnixTime() / 1000;
    std::tm midnight{};
    localtime_r(&now, &midnight);
    midnight.tm_hour = midnight.tm_min = midnight.tm_sec = 0;
    midnight.tm_isdst = -1;  // the clocks may have changed since
    return std::int64_t{std::mktime(&midnight)} * 1000;
}

// What is kept -------------------------------------------------------------------------------------------------------

std::string SimpleSDKObject::GetPrefs(const std::string& key) { return Preferences::getText(prefsPrefix + key); }

void SimpleSDKObject::SetPrefs(const std::string& key, const std::string& value) {
    Preferences::setText(prefsPrefix + key, value);
    Preferences::save();
}

std::string SimpleSDKObject::Password() {
    if (Preferences::has(passwordKey)) setPassword(Preferences::getText(passwordKey));  // left by an earlier version
    return ProtectedStore::get(passwordKey);
}

void SimpleSDKObject::setPassword(const std::string& password) {
    ProtectedStore::set(passwordKey, password);
    if (!Preferences::has(passwordKey)) return;
    Preferences::remove(passwordKey);
    Preferences::save();
}

std::string SimpleSDKObject::AreaData() {
    if (!areaData_) return "";
    Ref<List> areas = create<List>();
    for (const AreaInfo& info : areaData_->areaList) {
        Ref<Dictionary> area = create<Dictionary>();
        area->set("id", info.id);
        area->set("name", info.name);
        areas->items.push_back(area);
    }
    Ref<JsonObject> data = create<JsonObject>();
    data->set("currAreaId", areaData_->currAreaId);
    data->set("areaList", areas);
    return data->Serialize();
}

void SimpleSDKObject::describe(ClassOf<SimpleSDKObject>& it) { it.extends<Component>(); }

}  // namespace dorvo::Tolvane

namespace dorvo {
DORVO_CLASS(Tolvane::SimpleSDKObject);
}  // namespace dorvo
