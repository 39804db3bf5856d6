#include "engine/draw/Picture.h"

#include <SDL.h>
#include <png.h>

#include "base/Log.h"

inline namespace Engine {

void Picture::Resize(int width, int height) {
    if (width == _width && height == _height) return;
    _width = std::max(width, 0);
    _height = std::max(height, 0);
    if (Count() <= _room) return;
    _room = Count();
    _own.reset();
    _own = std::make_unique_for_overwrite<std::uint32_t[]>(_room);
    _pixels = _own.get();
}

Picture Picture::ViewOf(std::uint32_t* pixels, int width, int height) {
    Picture picture;
    picture._pixels = pixels;
    picture._width = width, picture._height = height;
    return picture;
}

bool Picture::LoadPng(const std::string& path) {
    png_image image{.version = PNG_IMAGE_VERSION};
    if (png_image_begin_read_from_file(&image, path.c_str())) {
        image.format = PNG_FORMAT_BGRA;
        Resize(int(image.width), int(image.height));
        png_image_finish_read(&image, nullptr, _pixels, 0, nullptr);
    }
    if (PNG_IMAGE_FAILED(image)) {
        Resize(0, 0);
        LogLine(LogLevel::Warning, "No picture in '" + path + "': " + image.message);
        return false;
    }
    SDL_PremultiplyAlpha(_width, _height, SDL_PIXELFORMAT_ARGB8888, _pixels, _width * 4, SDL_PIXELFORMAT_ARGB8888, _pixels,
                         _width * 4);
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
    png_image image{
        .version = PNG_IMAGE_VERSION, .width = png_uint_32(_width), .height = png_uint_32(_height), .format = PNG_FORMAT_BGRA};
    const bool saved = png_image_write_to_file(&image, path.c_str(), 0, straight.data(), 0, nullptr);
    if (!saved) LogLine(LogLevel::Warning, "Cannot save the picture '" + path + "': " + image.message);
    return saved;
}

unsigned NewVersion() {
    static unsigned last = 0;
    return ++last;
}

}  // namespace Engine
