#pragma once
#include <atomic>
#include <cstdint>
#include <map>
#include <memory>
#include <string>

#include "engine/input/Key.h"
#include "engine/object/Math.h"

struct SDL_Renderer;
struct SDL_Texture;
struct SDL_Window;
union SDL_Event;

namespace dorvo {

/// Shows the screen's picture, and hands the player's mouse, fingers and keys to `Input`. The screen is as large as
/// the window.
class Window {
public:
    /// None where there is no display.
    static std::unique_ptr<Window> open(int width, int height);
    ~Window();
    Window(const Window&) = delete;

    /// Makes it this large, or as large as the display lets it be with its frame, in the same shape.
    void resize(int width, int height);
    /// Hands over what happened since the last frame. While the window is minimised the game is in the background: then
    /// this waits until it comes back, or until the flag is set.
    void poll(const std::atomic<bool>* isInterrupted = nullptr);
    /// Shows the picture, where it has changed.
    void show();

private:
    explicit Window(SDL_Window* window);
    void take(const SDL_Event& event);
    Vector2 fromTop(float x, float y) const;
    void fitFrame();
    void compose(const char* text);
    void endComposing();
    void placeCaret();

    SDL_Window* window_;
    SDL_Renderer* renderer_;
    SDL_Texture* texture_ = nullptr;
    std::uint64_t shown_ = 0;  // the version of the picture
    int textureWidth_ = 0, textureHeight_ = 0;
    bool isHidden_ = false;
    int wantedWidth_ = 0, wantedHeight_ = 0;  // before it was made to fit
    bool hasFrame_ = false;
    std::map<int, Key> held_;  // by their place on the keyboard
    bool isShortcut_ = false;  // what the last key writes is no text
    std::string composing_;    // by the input method
    std::string taken_;        // what was typed without waiting for it, and which it may send as well
    Rect caret_{};
};

}  // namespace dorvo
