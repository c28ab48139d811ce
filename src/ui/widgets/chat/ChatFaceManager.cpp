/*
 * Keeps one table of chat faces for the whole program and splits the value of an entry when it is
 * set.
 */
#include "ui/widgets/chat/ChatFaceManager.h"

namespace dorvo {

std::map<std::string, ChatFaceData>& ChatFaceManager::map() {
    static std::map<std::string, ChatFaceData> faces;
    return faces;
}

void ChatFaceManager::setFace(const std::string& token, const std::string& value) {
    // "atlas2/face/faceatlas.f1-1" gives the path before the dot, the atlas name "faceatlas" and
    // the face "f1-1". Without a slash the name is the whole path; without a dot faceName is
    // empty.
    const std::size_t dot = value.find('.');
    const std::string path = value.substr(0, dot);
    map()[token] = {path, path.substr(path.rfind('/') + 1), dot == value.npos ? "" : value.substr(dot + 1)};
}

ChatFaceData ChatFaceManager::getFacePath(const std::string& token) {
    auto found = map().find(token);
    return found != map().end() ? found->second : ChatFaceData{"atlas2/face/faceatlas", "faceatlas", "f1-1"};
}

}  // namespace dorvo
