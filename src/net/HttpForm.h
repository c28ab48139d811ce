#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "core/DorvoDyBehaviour.h"
#include "engine/net/HttpRequest.h"

namespace dorvo {

class WebForm;

/// What both HTTP clients share: a form with its headers, built up field by field. A form that has been answered leaves
/// the client before anybody hears of it, so a listener fills the next one from nothing.
class HttpForm : public DorvoDyBehaviour {
public:
    /// Replaces an earlier one of that name.
    void AddHeader(const std::string& name, const std::string& value);
    /// Sent as often as it is added; the first value is the one that is remembered.
    void AddField(const std::string& name, const std::optional<std::string>& value);
    /// From now on the form is multipart.
    void AddBinaryData(const std::string& name, const Bytes& bytes, const std::string& fileName);
    void ClearForm();

    std::string key;  // with one, "verifyKey" is recorded among the fields; it isn't sent

protected:
    using Fields = std::vector<std::pair<std::string, std::string>>;
    const std::string* recorded(const std::string& name) const;
    /// Every post says the SDK's language.
    void addLanguage();
    void recordVerifyKey();
    /// Scripts ask for a multipart form by a header too. True when that took an empty part.
    bool becomeMultipart();
    /// The form as a request with all its headers.
    HttpRequest makePost(const std::string& url);
    /// Lets the form go. Its fields can still be read until the next one is begun.
    void finishForm();
    /// Before anything is added.
    void beginForm();

    Ref<WebForm> form_;
    HttpHeaders header_;
    Fields bodyMap_;  // the fields as they were given
    bool isFile_ = false;

private:
    WebForm& form();

    bool isFinished_ = false;  // `bodyMap_` is that of a form that has left
};

}  // namespace dorvo
