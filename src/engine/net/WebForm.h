#pragma once
#include <string>
#include <vector>

#include "engine/object/Value.h"

namespace dorvo {

/// A form to post: fields and files in their order. It travels URL-encoded, and as multipart once it holds a file.
class WebForm : public Object {
public:
    static void describe(ClassOf<WebForm>& it);

    void addField(const std::string& name, const std::string& value);
    void addFile(const std::string& name, const Bytes& content, const std::string& fileName,
                 const std::string& type = "application/octet-stream");

    struct Encoded {
        std::string contentType;
        Bytes body;
    };
    Encoded encode() const;

private:
    struct Part {
        std::string name;
        Bytes content;
        std::string fileName;
        std::string type;  // empty for a field
    };
    Encoded encodeFields() const;
    Encoded encodeParts() const;

    std::vector<Part> parts_;
    bool hasFile_ = false;
};

}  // namespace dorvo
