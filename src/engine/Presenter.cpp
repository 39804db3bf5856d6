#include "engine/Presenter.h"

#include <SDL_opengl.h>

#include <algorithm>
#include <iterator>
#include <utility>
#include <vector>

#include "engine/Files.h"
#include "engine/draw/Blit.h"
#include "engine/draw/Screen.h"

inline namespace Engine {

namespace {

bool HasCard() {
    return std::ranges::any_of(Files::List("/dev/dri"), [](const std::string& name) { return name.starts_with("renderD"); });
}

GraphicsCard CardOf(SDL_Renderer* renderer) {
    SDL_RendererInfo info{};
    SDL_GetRendererInfo(renderer, &info);
    const auto glGetString = reinterpret_cast<const char* (*)(unsigned)>(SDL_GL_GetProcAddress("glGetString"));
    const auto ask = [glGetString](unsigned what) -> std::string {
        const char* const answer = glGetString ? glGetString(what) : nullptr;
        return answer ? answer : "unknown";
    };
    return {ask(GL_RENDERER), ask(GL_VENDOR), ask(GL_VERSION), info.name ? info.name : "unknown", info.max_texture_width};
}

// Some drivers only emulate a card on the CPU, on all its cores and many times slower than our own drawing code.
bool IsEmulated(const GraphicsCard& card) {
    const auto isCalled = [&card](const char* name) { return SDL_strcasestr(card.Name.c_str(), name); };
    return isCalled("llvmpipe") || isCalled("softpipe") || isCalled("software");
}

bool HasOurColors(const SDL_Surface& surface) {
    return surface.format->BytesPerPixel == 4 && surface.format->Rmask == 0xFF0000 && surface.format->Bmask == 0xFF;
}

SDL_Rect ToSdl(const PixelRect& rect) { return {rect.x, rect.y, rect.w, rect.h}; }

}  // namespace

Presenter::Presenter(SDL_Window* window) : _window(window) {
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
    const bool named = SDL_GetHint(SDL_HINT_RENDER_DRIVER);  // a driver chosen by SDL_RENDER_DRIVER is used in any case
    if (named || HasCard()) _card = SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED);
    if (!_card) return;
    if (const GraphicsCard card = CardOf(_card); named || !IsEmulated(card))
        current = card;
    else
        SDL_DestroyRenderer(std::exchange(_card, nullptr));
}

Presenter::~Presenter() {
    if (_card) SDL_DestroyRenderer(_card);  // also destroys _texture
}

void Presenter::BeforeDrawing() {
    if (_card) return;
    SDL_Surface* surface = SDL_GetWindowSurface(_window);
    const int width = Screen::Width(), height = Screen::Height();
    if (surface && !surface->userdata) {  // a new surface, as the window was resized: all its pixels are empty
        surface->userdata = this;
        Screen::Resize(width, height);
        _all = true;
    }
    const bool alike =
        surface && HasOurColors(*surface) && surface->w == width && surface->h == height && surface->pitch == width * 4;
    Screen::DrawInto(alike ? static_cast<std::uint32_t*>(surface->pixels) : nullptr);
}

void Presenter::Show() {
    if (!_all && Screen::Changed().empty()) return;
    if (_card)
        ShowByCard();
    else if (SDL_Surface* surface = SDL_GetWindowSurface(_window))
        ShowByWindow(*surface);
    _all = false;
}

void Presenter::ShowByCard() {
    const Picture& picture = Screen::Shown();
    int width = 0, height = 0;
    if (_texture) SDL_QueryTexture(_texture, nullptr, nullptr, &width, &height);
    if (width != picture.Width() || height != picture.Height()) {
        if (_texture) SDL_DestroyTexture(_texture);
        _texture =
            SDL_CreateTexture(_card, SDL_PIXELFORMAT_RGB888, SDL_TEXTUREACCESS_STREAMING, picture.Width(), picture.Height());
        _all = true;
    }
    const auto update = [&](const PixelRect& part) {
        const SDL_Rect rect = ToSdl(part);
        SDL_UpdateTexture(_texture, &rect, picture.Row(part.y) + part.x, picture.Width() * 4);
    };
    if (_all)
        update(picture.Area());
    else
        std::ranges::for_each(Screen::Changed(), update);
    SDL_RenderCopy(_card, _texture, nullptr, nullptr);
    SDL_RenderPresent(_card);
}

void Presenter::ShowByWindow(SDL_Surface& surface) {
    const Picture& picture = Screen::Shown();
    std::vector<SDL_Rect> updated;
    if (picture.Row(0) == surface.pixels) {
        std::ranges::transform(Screen::Changed(), std::back_inserter(updated), ToSdl);
    } else if (HasOurColors(surface) && surface.pitch == surface.w * 4) {
        Picture shown = Picture::ViewOf(static_cast<std::uint32_t*>(surface.pixels), surface.w, surface.h);
        const auto stretch = [&](const PixelRect& part) { updated.push_back(ToSdl(Stretch(picture, part, shown))); };
        _all ? stretch(picture.Area()) : void(std::ranges::for_each(Screen::Changed(), stretch));
    } else {  // another pixel format, such as 16 bits
        SDL_Surface* source =
            SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint32_t*>(picture.Row(0)), picture.Width(), picture.Height(), 32,
                                               picture.Width() * 4, SDL_PIXELFORMAT_RGB888);
        SDL_BlitScaled(source, nullptr, &surface, nullptr);
        SDL_FreeSurface(source);
        _all = true;
    }
    if (_all) updated = {{0, 0, surface.w, surface.h}};
    SDL_UpdateWindowSurfaceRects(_window, updated.data(), int(updated.size()));
}

}  // namespace Engine
