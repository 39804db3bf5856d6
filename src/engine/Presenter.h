#pragma once

#include <SDL.h>

#include <memory>

inline namespace Engine {

// Brings the screen's picture into the window. Where there is a graphics card, it gets what changed and enlarges it. Where there
// is none, the picture is drawn into the window's own pixels if the two are alike, and else stretched over them.
class Presenter {
 public:
    explicit Presenter(SDL_Window* window);
    ~Presenter();

    void BeforeDrawing();
    void Show();                     // what the last drawing changed
    void ShowAll() { _all = true; }  // next time: the window has lost its pixels

 private:
    void ShowByCard();
    void ShowByWindow(SDL_Surface& surface);

    SDL_Window* const _window;
    SDL_Renderer* _card = nullptr;
    SDL_Texture* _texture = nullptr;
    bool _all = true;
};

}  // namespace Engine
