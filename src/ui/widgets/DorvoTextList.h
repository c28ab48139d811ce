#pragma once
#include "ui/widgets/DorvoScrollView.h"

namespace dorvo {

/// A scroll view that shows lines of text, without their emoji.
class DorvoTextList : public DorvoScrollView {
public:
    static void describe(ClassOf<DorvoTextList>& it);

    void appendText(const std::string& line) { appendList({line}); }
    void appendList(const std::vector<std::string>& lines);
    void clear();

private:
    void build();

    std::optional<std::string> joined_;  // none before the first line, which may be empty
};

}  // namespace dorvo
