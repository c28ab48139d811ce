#include "net/HttpForm.h"

#include <algorithm>

#include "config/DorvoVer.h"
#include "engine/net/WebForm.h"
#include "engine/net/WebRequest.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"

namespace dorvo {

WebForm& HttpForm::form() {
    if (!form_) form_ = create<WebForm>();
    return *form_;
}

void HttpForm::AddHeader(const std::string& name, const std::string& value) { header_.set(name, value); }

void HttpForm::AddField(const std::string& name, const std::optional<std::string>& value) {
    if (name.empty()) return;
    form().addField(name, value.value_or(""));
    if (!recorded(name)) bodyMap_.emplace_back(name, value.value_or(""));
}

void HttpForm::AddBinaryData(const std::string& name, const Bytes& bytes, const std::string& fileName) {
    form().addFile(name, bytes, fileName);
    isFile_ = true;
}

void HttpForm::ClearForm() {
    form_ = nullptr;
    header_ = {};
    bodyMap_.clear();
    isFile_ = false;
}

const std::string* HttpForm::recorded(const std::string& name) const {
    auto field = std::ranges::find(bodyMap_, name, &Fields::value_type::first);
    return field == bodyMap_.end() ? nullptr : &field->second;
}

void HttpForm::addLanguage() {
    if (!recorded("local")) AddField("local", DorvoVer::getSDKLanguage());
}

void HttpForm::recordVerifyKey() {
    if (key.empty()) return;
    if (recorded("verifyKey")) throw ArgumentError("the form has a field 'verifyKey' already: clear it before the next request");
    std::ranges::stable_sort(bodyMap_, [](const auto& a, const auto& b) { return text::compare(a.first, b.first) < 0; });
    std::string all;
    for (const auto& [name, value] : bodyMap_) all += name + "= " + value;
    bodyMap_.emplace_back("verifyKey", all);
}

bool HttpForm::becomeMultipart() {
    if (isFile_ || header_.get("Content-Type") != "multipart/form-data") return false;
    AddBinaryData("file", {}, "");
    return true;
}

Ref<WebRequest> HttpForm::makePost(const std::string& url) {
    Ref<WebRequest> request = WebRequest::post(url, Ref<WebForm>(&form()));
    for (const auto& [name, value] : header_.lines)
        if (strcasecmp(name.c_str(), "Content-Type") != 0) request->setHeader(name, value);  // the form knows its own type
    return request;
}

void HttpForm::releaseHeld() {
    DorvoDyBehaviour::releaseHeld();
    form_ = nullptr;
}

}  // namespace dorvo
