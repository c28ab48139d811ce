#pragma once
#include "ui/widgets/chat/ChatLineOf.h"
#include "ui/widgets/chat/DorvoChatTextArea.h"

namespace dorvo {

/// The message in a renderer of a `DorvoChatTextArea`.
class DorvoChatTextItem : public ChatLineOf<DorvoChatTextArea> {
public:
    static void describe(ClassOf<DorvoChatTextItem>& it);
};

}  // namespace dorvo
