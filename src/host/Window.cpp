#include "host/Window.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <string>
#include <utility>
#include <vector>

#include "engine/drawing/Screen.h"
#include "engine/input/Input.h"
#include "engine/platform/DeviceFacts.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

/// A letter's key is where it is written. One that this keyboard doesn't write, as a Russian one writes none, is where
/// others have it.
Key keyOf(const SDL_Keysym& pressed) {
    SDL_Keycode code = pressed.sym;
    if (pressed.scancode >= SDL_SCANCODE_A && pressed.scancode <= SDL_SCANCODE_Z) {
        SDL_Keycode letter = SDLK_a + (pressed.scancode - SDL_SCANCODE_A);
        if (SDL_GetScancodeFromKey(letter) == SDL_SCANCODE_UNKNOWN) code = letter;
    }
    switch (code) {
        case SDLK_KP_ENTER: return Key::enter;
        case SDLK_UP: return Key::up;
        case SDLK_DOWN: return Key::down;
        case SDLK_RIGHT: return Key::right;
        case SDLK_LEFT: return Key::left;
        case SDLK_INSERT: return Key::insert;
        case SDLK_HOME: return Key::home;
        case SDLK_END: return Key::end;
        case SDLK_PAGEUP: return Key::pageUp;
        case SDLK_PAGEDOWN: return Key::pageDown;
        case SDLK_LSHIFT: return Key::leftShift;
        case SDLK_RSHIFT: return Key::rightShift;
        case SDLK_LCTRL: return Key::leftControl;
        case SDLK_RCTRL: return Key::rightControl;
        case SDLK_LALT: return Key::leftAlt;
        case SDLK_RALT: return Key::rightAlt;
        default: break;
    }
    if (code >= SDLK_F1 && code <= SDLK_F12) return static_cast<Key>(static_cast<int>(Key::f1) + code - SDLK_F1);
    return code < 128 ? static_cast<Key>(code) : Key::none;  // characters have the same numbers
}

bool isModifier(Key key) { return key >= Key::rightShift && key <= Key::leftAlt; }

/// SDL counts left, middle, right.
int buttonOf(int number) { return number == SDL_BUTTON_LEFT ? 0 : number == SDL_BUTTON_RIGHT ? 1 : 2; }

}  // namespace

std::unique_ptr<Window> Window::open(int width, int height) {
    // A finger and the mouse are told apart here; `Input` brings them together.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");   // the click that brings it to the front is a click, too
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // a composition comes whole, however long
    // Only what a player can see: the drivers that draw into nowhere must be asked for by SDL_VIDEODRIVER.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, std::getenv("WAYLAND_DISPLAY") ? "x11,wayland" : "x11");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return nullptr;
    SDL_Window* window = SDL_CreateWindow("dorvo", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                          SDL_WINDOW_RESIZABLE | SDL_WINDOW_HIDDEN);
    if (!window) {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return nullptr;
    }
    std::unique_ptr<Window> made(new Window(window));
    made->resize(width, height);
    SDL_ShowWindow(window);  // only now: making the renderer may replace it, which would flicker
    return made;
}

Window::Window(SDL_Window* window) : window_(window), renderer_(SDL_CreateRenderer(window, -1, 0)) {
    if (!renderer_) renderer_ = SDL_CreateRenderer(window, -1, SDL_RENDERER_SOFTWARE);
    SDL_DisplayMode display;
    if (SDL_GetCurrentDisplayMode(0, &display) == 0) {
        DeviceFacts::set("displayWidth", std::to_string(display.w));
        DeviceFacts::set("displayHeight", std::to_string(display.h));
    }
    SDL_StartTextInput();
}

Window::~Window() {
    if (texture_) SDL_DestroyTexture(texture_);
    if (renderer_) SDL_DestroyRenderer(renderer_);
    SDL_DestroyWindow(window_);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::resize(int width, int height) {
    wantedWidth_ = width, wantedHeight_ = height;
    int number = std::max(SDL_GetWindowDisplayIndex(window_), 0), top = 0, left = 0, bottom = 0, right = 0;
    SDL_Rect display{}, room{}, now{};
    SDL_GetDisplayBounds(number, &display);
    SDL_GetDisplayUsableBounds(number, &room);
    SDL_GetWindowBordersSize(window_, &top, &left, &bottom, &right);  // none before it shows
    room = {room.x + left, room.y + top, room.w - left - right, room.h - top - bottom};
    float scale = std::min({1.0f, static_cast<float>(room.w) / width, static_cast<float>(room.h) / height});
    width = static_cast<int>(width * scale);
    height = static_cast<int>(height * scale);

    SDL_GetWindowPosition(window_, &now.x, &now.y);
    SDL_GetWindowSize(window_, &now.w, &now.h);
    SDL_Rect both;
    SDL_UnionRect(&now, &room, &both);  // the room itself, when all is in sight already
    if (now.w != width || now.h != height || !SDL_RectEquals(&both, &room)) {
        SDL_SetWindowSize(window_, width, height);
        SDL_SetWindowPosition(window_, std::clamp(display.x + (display.w - width) / 2, room.x, room.x + room.w - width),
                              std::clamp(display.y + (display.h - height) / 2, room.y, room.y + room.h - height));
        SDL_GetWindowSize(window_, &width, &height);
    }
    Screen::setSize(width, height);
}

/// The window manager puts the frame around the window when that shows, or a little later.
void Window::fitFrame() {
    int top = 0;
    if (hasFrame_ || SDL_GetWindowBordersSize(window_, &top, nullptr, nullptr, nullptr) != 0 || top == 0) return;
    hasFrame_ = true;
    resize(wantedWidth_, wantedHeight_);
}

/// What is being composed is typed as it stands, before something takes the focus from its field or moves the caret.
/// The input method begins anew; it is another process, so what it still sends of this comes later, and is dropped.
void Window::endComposing() {
    if (composing_.empty()) return;
    if (std::string text = Input::takeComposition(); !text.empty()) Input::type(text);
    taken_ = std::exchange(composing_, {});
    SDL_StopTextInput();
    SDL_StartTextInput();
}

void Window::compose(const char* text) {
    composing_ = text;
    if (!composing_.empty()) taken_.clear();
    Input::compose(composing_);
}

void Window::placeCaret() {
    if (caret_ == Input::caret) return;
    caret_ = Input::caret;
    SDL_Rect place{static_cast<int>(caret_.x), static_cast<int>(Screen::height() - caret_.top()),
                   static_cast<int>(caret_.width), static_cast<int>(caret_.height)};
    SDL_SetTextInputRect(&place);
}

Vector2 Window::fromTop(float x, float y) const { return {x, Screen::height() - 1 - y}; }

void Window::take(const SDL_Event& event) {
    auto finger = [&] { return fromTop(event.tfinger.x * Screen::width(), event.tfinger.y * Screen::height()); };
    switch (event.type) {
        case SDL_QUIT: World::quit(); break;
        case SDL_MOUSEMOTION: Input::mouseMove(fromTop(event.motion.x, event.motion.y)); break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.button > SDL_BUTTON_RIGHT) break;
            if (event.type == SDL_MOUSEBUTTONDOWN) endComposing();
            Input::mouseMove(fromTop(event.button.x, event.button.y));
            event.type == SDL_MOUSEBUTTONDOWN ? Input::mouseDown(buttonOf(event.button.button))
                                              : Input::mouseUp(buttonOf(event.button.button));
            break;
        case SDL_MOUSEWHEEL: Input::wheelTurn({event.wheel.preciseX, event.wheel.preciseY}); break;
        case SDL_FINGERDOWN:
            endComposing();
            Input::fingerDown(event.tfinger.fingerId, finger());
            break;
        case SDL_FINGERMOTION: Input::fingerMove(event.tfinger.fingerId, finger()); break;
        case SDL_FINGERUP: Input::fingerUp(event.tfinger.fingerId, finger()); break;
        case SDL_KEYDOWN: {
            const SDL_Keysym& pressed = event.key.keysym;
            Key key = held_.try_emplace(pressed.scancode, keyOf(pressed)).first->second;
            taken_.clear();
            // AltGr writes, and may be Control and Alt at once.
            isShortcut_ = !isModifier(key) && (pressed.mod & KMOD_CTRL) && !(pressed.mod & (KMOD_ALT | KMOD_MODE));
            if (key != Key::none) Input::keyDown(key);
            break;
        }
        case SDL_KEYUP:
            isShortcut_ = false;
            // The layout may have changed since it went down.
            if (auto key = held_.extract(event.key.keysym.scancode); key && key.mapped() != Key::none)
                Input::keyUp(key.mapped());
            break;
        case SDL_TEXTINPUT:
            if (taken_.starts_with(event.text.text))
                taken_.erase(0, std::strlen(event.text.text));
            else if (!isShortcut_)
                Input::type(event.text.text);
            break;
        case SDL_TEXTEDITING: compose(event.edit.text); break;
        case SDL_TEXTEDITING_EXT:
            compose(event.editExt.text);
            SDL_free(event.editExt.text);
            break;
        case SDL_WINDOWEVENT:
            switch (event.window.event) {
                case SDL_WINDOWEVENT_SIZE_CHANGED: Screen::setSize(event.window.data1, event.window.data2); break;
                case SDL_WINDOWEVENT_EXPOSED: shown_ = 0; break;
                case SDL_WINDOWEVENT_MINIMIZED: isHidden_ = true; break;
                case SDL_WINDOWEVENT_RESTORED: isHidden_ = false; break;
                case SDL_WINDOWEVENT_FOCUS_GAINED: World::setFocused(true); break;
                case SDL_WINDOWEVENT_FOCUS_LOST:
                    endComposing();
                    World::setFocused(false);
                    break;
            }
            break;
    }
}

void Window::poll(const std::atomic<bool>* isInterrupted) {
    if (Input::composition().empty()) endComposing();  // its field has taken it, since the focus went elsewhere
    placeCaret();
    // SDL asks the input method last, so its answers come behind all keys and clicks of this moment. They belong before
    // those that it has left to us. Only the text right behind a key is the key's own, unless it is what was composed.
    SDL_Event event;
    std::vector<SDL_Event> answers, others;  // out of SDL's queue, where the end of a composition would drop the texts
    std::string composed = composing_;
    while (SDL_PollEvent(&event)) {
        bool isAnswer = event.type == SDL_TEXTEDITING || event.type == SDL_TEXTEDITING_EXT;
        if (event.type == SDL_TEXTEDITING && *event.edit.text) composed = event.edit.text;
        if (event.type == SDL_TEXTINPUT && !composed.empty())
            isAnswer = others.empty() || others.back().type != SDL_KEYDOWN || composed == event.text.text;
        (isAnswer ? answers : others).push_back(event);
    }
    for (const SDL_Event& one : answers) take(one);
    for (const SDL_Event& one : others) take(one);
    fitFrame();
    if (!isHidden_) return;

    using Steady = std::chrono::steady_clock;
    auto start = Steady::now();
    World::setPaused(true);
    constexpr int untilNextLook = 100;  // a signal wakes nobody up
    while (isHidden_ && !World::isQuitting() && !(isInterrupted && *isInterrupted))
        if (SDL_WaitEventTimeout(&event, untilNextLook)) take(event);
    Clock::skip(std::chrono::duration<double>(Steady::now() - start).count());
    World::setPaused(false);
}

void Window::show() {
    const Picture& picture = Screen::picture();
    if (shown_ == Screen::version() || !renderer_) return;
    shown_ = Screen::version();
    if (picture.width() != textureWidth_ || picture.height() != textureHeight_) {
        if (texture_) SDL_DestroyTexture(texture_);
        textureWidth_ = picture.width();
        textureHeight_ = picture.height();
        texture_ = SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STREAMING, textureWidth_,
                                     textureHeight_);
        SDL_SetTextureBlendMode(texture_, SDL_BLENDMODE_NONE);
    }
    // Its first row is the lowest. Without a graphics card, letting SDL flip it would take longer than a frame.
    void* pixels = nullptr;
    int pitch = 0;
    if (SDL_LockTexture(texture_, nullptr, &pixels, &pitch) != 0) return;
    for (int y = 0; y < textureHeight_; ++y)
        std::memcpy(static_cast<char*>(pixels) + y * pitch, picture.row(textureHeight_ - 1 - y), textureWidth_ * 4);
    SDL_UnlockTexture(texture_);
    SDL_RenderCopy(renderer_, texture_, nullptr, nullptr);
    SDL_RenderPresent(renderer_);
}

}  // namespace dorvo
