#pragma once
#include "ui/widgets/chat/DorvoChatTextAreaBase.h"

namespace dorvo {

/// A chat of the last `maxTotal` messages: a new one comes below the others, and the oldest gives way.
class DorvoChatTextArea : public DorvoChatTextAreaBase {
public:
    static void describe(ClassOf<DorvoChatTextArea>& it);

    /// `d` is what the scripts know the message by.
    void addMsg(std::int32_t d);
    /// Puts the lines one below the other.
    void resetContent();
};

}  // namespace dorvo
