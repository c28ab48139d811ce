#pragma once

namespace dorvo {

/// The framework's own resource scenes. They are registered at the start, and stay.
class DorvoSceneEnum {
public:
    static constexpr const char* scene50 = "ui";
    static constexpr const char* scene60 = "modelShow";
    static constexpr const char* scene70 = "deleteRes";  // emptied at every change of scene
    static constexpr const char* scene80 = "sound";      // so is this
    static constexpr const char* scene90 = "xml";
    static constexpr const char* scene100 = "popScene";
    static constexpr const char* scene1 = "cache";  // pop-ups that are loaded ahead

    /// Once: configuration texts wait a frame in their queue.
    static void init();

    static inline bool inited = false;
};

}  // namespace dorvo
