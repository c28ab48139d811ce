#pragma once
#include <map>
#include <string>

namespace dorvo {

/// Where the frames of a face are: those sprites of an atlas whose names have `faceName` in them.
struct ChatFaceData {
    std::string faceAtlasPath, faceAtlasName, faceName;
};

/// Which face a token such as "[12_3]" stands for in a chat. The scripts fill it.
class ChatFaceManager {
public:
    /// `value` is the path of an atlas, a dot, and the name of a face.
    static void setFace(const std::string& token, const std::string& value);
    /// The default face for an unknown token. That isn't noted: other players can make up any number of them.
    static ChatFaceData getFacePath(const std::string& token);

private:
    static std::map<std::string, ChatFaceData>& map();
};

}  // namespace dorvo
