#pragma once

#include <SDL.h>

#include <memory>
#include <string>

inline namespace Engine {

// What enlarges the picture, for whoever has to find out why a screen stays dark.
struct GraphicsCard {
    std::string Name = "processor", Vendor = "none", Version = "none", Type = "none";
    int LargestTexture = 0;
};

// Brings the screen's picture into the window. Where there is a graphics card, it gets what changed and enlarges it. Where there
// is none, the picture is drawn into the window's own pixels if the two are alike, and else stretched over them.
class Presenter {
 public:
    explicit Presenter(SDL_Window* window);
    ~Presenter();

    void BeforeDrawing();
    void Show();                     // what the last drawing changed
    void ShowAll() { _all = true; }  // next time: the window has lost its pixels

    static const GraphicsCard& Card() { return current; }

 private:
    void ShowByCard();
    void ShowByWindow(SDL_Surface& surface);

    static inline GraphicsCard current;

    SDL_Window* const _window;
    SDL_Renderer* _card = nullptr;
    SDL_Texture* _texture = nullptr;
    bool _all = true;
};

}  // namespace Engine
