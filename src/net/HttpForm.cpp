#include "net/HttpForm.h"

#include <algorithm>

#include "config/DorvoVer.h"
#include "engine/net/WebForm.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"

namespace dorvo {

WebForm& HttpForm::form() {
    if (!form_) form_ = create<WebForm>();
    return *form_;
}

void HttpForm::beginForm() {
    if (std::exchange(isFinished_, false)) bodyMap_.clear();
}

void HttpForm::finishForm() {
    form_ = nullptr;
    isFile_ = false;
    isFinished_ = true;
}

void HttpForm::AddHeader(const std::string& name, const std::string& value) {
    beginForm();
    header_.set(name, value);
}

void HttpForm::AddField(const std::string& name, const std::optional<std::string>& value) {
    beginForm();
    if (name.empty()) return;
    form().addField(name, value.value_or(""));
    if (!recorded(name)) bodyMap_.emplace_back(name, value.value_or(""));
}

void HttpForm::AddBinaryData(const std::string& name, const Bytes& bytes, const std::string& fileName) {
    beginForm();
    form().addFile(name, bytes, fileName);
    isFile_ = true;
}

void HttpForm::ClearForm() {
    finishForm();
    beginForm();
    header_ = {};
}

const std::string* HttpForm::recorded(const std::string& name) const {
    auto field = std::ranges::find(bodyMap_, name, &Fields::value_type::first);
    return field == bodyMap_.end() ? nullptr : &field->second;
}

void HttpForm::addLanguage() {
    beginForm();
    if (!recorded("local")) AddField("local", DorvoVer::getSDKLanguage());
}

void HttpForm::recordVerifyKey() {
    if (key.empty()) return;
    if (recorded("verifyKey"))
        throw ArgumentError("the form has a field 'verifyKey' already: clear it before the next request");
    std::ranges::stable_sort(bodyMap_,
                             [](const auto& a, const auto& b) { return text::compare(a.first, b.first) < 0; });
    std::string all;
    for (const auto& [name, value] : bodyMap_) all += name + "= " + value;
    bodyMap_.emplace_back("verifyKey", all);
}

bool HttpForm::becomeMultipart() {
    if (isFile_ || header_.get("Content-Type") != "multipart/form-data") return false;
    AddBinaryData("file", {}, "");
    return true;
}

HttpRequest HttpForm::makePost(const std::string& url) {
    WebForm::Encoded encoded = form().encode();
    HttpRequest request{.url = url, .headers = header_, .body = std::move(encoded.body)};
    request.headers.set("Content-Type", encoded.contentType);  // the form knows its own type
    return request;
}

}  // namespace dorvo
