/*
 * Collects the parts of a form and turns them into the body of a post together with its content
 * type. Fields and files go into one list, so their order survives in either encoding. A file
 * switches the whole form to multipart for good; until then it is written as name=value pairs.
 * Encoding changes nothing in the form, so it can be repeated and parts added in between.
 */
#include "engine/net/WebForm.h"

#include <algorithm>

#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

void append(Bytes& body, std::string_view text) { body.insert(body.end(), text.begin(), text.end()); }

/// As forms are URL-encoded: a space is a plus.
void appendEncoded(Bytes& body, const auto& text) {
    // Unsigned bytes keep the index of the high digit between 0 and 15 for text beyond ASCII too.
    // "é" in UTF-8, the bytes C3 A9, becomes "%C3%A9".
    for (std::uint8_t one : text) {
        if (std::isalnum(one) || one == '-' || one == '_' || one == '.' || one == '*')
            body.push_back(one);
        else if (one == ' ')
            body.push_back('+');
        else
            for (char digit : {'%', "0123456789ABCDEF"[one >> 4], "0123456789ABCDEF"[one & 15]}) body.push_back(digit);
    }
}

/// A name inside quotes. Nothing in it can end the quotes or the line.
std::string quoted(const std::string& name) {
    std::string safe = "\"";
    for (char one : name) {
        if (one == '"')
            safe += "%22";
        else if (one == '\r')
            safe += "%0D";
        else if (one == '\n')
            safe += "%0A";
        else
            safe += one;
    }
    return safe + "\"";
}

}  // namespace

void WebForm::addField(const std::string& name, const std::string& value) {
    parts_.push_back({name, Bytes(value.begin(), value.end()), "", ""});
}

void WebForm::addFile(const std::string& name, const Bytes& content, const std::string& fileName,
                      const std::string& type) {
    parts_.push_back({name, content, fileName, type});
    hasFile_ = true;
}

WebForm::Encoded WebForm::encode() const { return hasFile_ ? encodeParts() : encodeFields(); }

WebForm::Encoded WebForm::encodeFields() const {
    Encoded form{"application/x-www-form-urlencoded", {}};
    for (const Part& part : parts_) {
        // The "=" is written even for an empty name and value, so the body is empty before the
        // first pair only.
        if (!form.body.empty()) append(form.body, "&");
        appendEncoded(form.body, part.name);
        append(form.body, "=");
        appendEncoded(form.body, part.content);
    }
    return form;
}

WebForm::Encoded WebForm::encodeParts() const {
    // Any text will do as a boundary that no part contains.
    std::string boundary = "dorvo-form";
    auto occurs = [&](const Part& part) { return view(part.content).find(boundary) != std::string_view::npos; };
    // Each new candidate is searched for in all contents again. If a file holds "dorvo-form",
    // "dorvo-form-1" is tried next, then "dorvo-form-2".
    for (int i = 1; std::ranges::any_of(parts_, occurs); ++i) boundary = "dorvo-form-" + std::to_string(i);

    Encoded form{"multipart/form-data; boundary=" + boundary, {}};
    for (const Part& part : parts_) {
        append(form.body, "--" + boundary + "\r\nContent-Disposition: form-data; name=" + quoted(part.name));
        // The type tells a file from a field, not the file name, which may be empty.
        if (!part.type.empty())
            append(form.body, "; filename=" + quoted(part.fileName) + "\r\nContent-Type: " + part.type);
        append(form.body, "\r\n\r\n");
        form.body.insert(form.body.end(), part.content.begin(), part.content.end());
        append(form.body, "\r\n");
    }
    // The two dashes behind the last boundary close the form; even one without parts gets this
    // line.
    append(form.body, "--" + boundary + "--\r\n");
    return form;
}

void WebForm::describe(ClassOf<WebForm>& it) {
    it.extends<Object>();
    it.constructor();
    it.operation("addField", &WebForm::addField);
    it.operation(
        "addFile", +[](WebForm& form, std::string name, Bytes content, std::string fileName) {
            form.addFile(name, content, fileName);
        });
}
DORVO_CLASS(WebForm);

}  // namespace dorvo
