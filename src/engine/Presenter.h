#pragma once

#include <SDL.h>

#include <memory>
#include <string>

inline namespace Engine {

// The graphics card in use, for the system information in support logs.
struct GraphicsCard {
    std::string Name = "processor", Vendor = "none", Version = "none", Type = "none";
    int LargestTexture = 0;
};

// Brings the picture that was drawn into the window. With a graphics card, the changed parts are uploaded to a texture, and the
// card scales it. Without one, the game draws directly into the window's pixels if they have the same size and format;
// otherwise the picture is scaled into them.
class Presenter {
 public:
    explicit Presenter(SDL_Window* window);
    ~Presenter();

    void BeforeDrawing();
    void Show();                     // updates what has changed in the last drawing
    void ShowAll() { _all = true; }  // the next Show updates everything, as the window has lost its content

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
