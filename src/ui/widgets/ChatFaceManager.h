#pragma once
#include <string>

#include "engine/log/Log.h"

namespace dorvo {

/// The faces of the chat.
class ChatFaceManager {
public:
    static void setFace(const std::string& face, const std::string& value) {
        log::notBuiltYet("ChatFaceManager::setFace");
    }
};

}  // namespace dorvo
