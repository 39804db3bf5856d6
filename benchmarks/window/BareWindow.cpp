#include <SDL.h>

// The least that shows a picture: the yardstick for the start of the game.
int main() {
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    SDL_Init(SDL_INIT_VIDEO);
    SDL_Window* window =
        SDL_CreateWindow("bare", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, 1440, 810, SDL_WINDOW_RESIZABLE);
    SDL_Surface* surface = SDL_GetWindowSurface(window);
    SDL_FillRect(surface, nullptr, 0x66AA33);
    SDL_UpdateWindowSurface(window);
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
    }
    SDL_Quit();
}
