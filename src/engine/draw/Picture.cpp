#include "engine/draw/Picture.h"

#include <SDL.h>
#include <SDL_image.h>

#include "base/Log.h"

void Picture::Resize(int width, int height) {
    if (width == _width && height == _height) return;
    _width = std::max(width, 0);
    _height = std::max(height, 0);
    if (Count() <= _room) return;
    _room = Count();
    _pixels = std::make_unique_for_overwrite<std::uint32_t[]>(_room);
}

bool Picture::LoadPng(const std::string& path) {
    SDL_Surface* read = IMG_Load(path.c_str());
    SDL_Surface* surface = read ? SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_ARGB8888, 0) : nullptr;
    SDL_FreeSurface(read);
    if (!surface) {
        LogLine(LogLevel::Warning, "No picture in '" + path + "': " + SDL_GetError());
        return false;
    }
    Resize(surface->w, surface->h);
    SDL_PremultiplyAlpha(surface->w, surface->h, SDL_PIXELFORMAT_ARGB8888, surface->pixels, surface->pitch,
                         SDL_PIXELFORMAT_ARGB8888, _pixels.get(), _width * 4);
    SDL_FreeSurface(surface);
    return true;
}

bool Picture::SavePng(const std::string& path) const {
    std::vector<std::uint32_t> straight(Row(0), Row(0) + Count());
    for (std::uint32_t& pixel : straight) {
        std::uint32_t alpha = pixel >> 24;
        if (alpha == 0 || alpha == 255) continue;
        auto whole = [&](int shift) { return std::min(255u, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha) << shift; };
        pixel = alpha << 24 | whole(16) | whole(8) | whole(0);
    }
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormatFrom(straight.data(), _width, _height, 32, _width * 4, SDL_PIXELFORMAT_ARGB8888);
    bool saved = surface && IMG_SavePNG(surface, path.c_str()) == 0;
    if (!saved) LogLine(LogLevel::Warning, "Cannot save the picture '" + path + "': " + SDL_GetError());
    SDL_FreeSurface(surface);
    return saved;
}

unsigned NewVersion() {
    static unsigned last = 0;
    return ++last;
}
