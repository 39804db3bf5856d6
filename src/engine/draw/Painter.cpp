#include "engine/draw/Painter.h"

#include <cmath>

#include "base/Fault.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/PixelCache.h"

inline namespace Engine {

Painter::Painter(DrawList& list, int width, int height) : _list(list), _width(width), _height(height) {
    _clips.push_back({0, 0, width, height});
}

PixelRect BoxOf(const Affine& m, Rect rect) {
    Vec2 corners[] = {m({rect.x, rect.y}), m({rect.Right(), rect.y}), m({rect.x, rect.Top()}), m({rect.Right(), rect.Top()})};
    float left = corners[0].x, right = left, top = corners[0].y, bottom = top;
    for (Vec2 corner : corners) {
        left = std::min(left, corner.x), right = std::max(right, corner.x);
        top = std::min(top, corner.y), bottom = std::max(bottom, corner.y);
    }
    auto whole = [](float value) { return std::clamp(value, -1e6f, 1e6f); };
    int x = int(std::floor(whole(left) + 0.001f)), y = int(std::floor(whole(top) + 0.001f));
    return {x, y, int(std::ceil(whole(right) - 0.001f)) - x, int(std::ceil(whole(bottom) - 0.001f)) - y};
}

bool Painter::Shows(Rect rect) const {
    return !BoxOf(Affine{1, 0, 0, -1, 0, float(_height)} * Place, rect).Cut(_clips.back()).Empty();
}

void Painter::PushClip(Rect rect) {
    Affine place = Affine{1, 0, 0, -1, 0, float(_height)} * Place;
    Vec2 one = place({rect.x, rect.y}), two = place({rect.Right(), rect.Top()});
    PixelRect box = BoxOf(place, rect);
    if (place.b == 0 && place.c == 0) {  // round to whole pixels, like sprites
        int left = int(std::lround(std::min(one.x, two.x))), top = int(std::lround(std::min(one.y, two.y)));
        box = {left, top, int(std::lround(std::max(one.x, two.x))) - left, int(std::lround(std::max(one.y, two.y))) - top};
    }
    _clips.push_back(_clips.back().Cut(box));
}

void Painter::PopClip() {
    Assert(_clips.size() > 1, "as many PopClip as PushClip");
    _clips.pop_back();
}

void Painter::Put(const SpriteData& sprite, Rect part, Rect to, Filled filled) {
    if (!(to.w > 0 && to.h > 0) || filled.amount <= 0 || Tint.a <= 0) return;
    DrawCommand command;
    command.amount = std::min(filled.amount, 1.0f);
    float rest = 1 - command.amount;
    switch (filled.way) {
        case Filled::FromRight: to.x += to.w * rest, part.x += part.w * rest; [[fallthrough]];
        case Filled::FromLeft: to.w -= to.w * rest, part.w -= part.w * rest; break;
        case Filled::FromTop: to.y += to.h * rest, part.y += part.h * rest; [[fallthrough]];
        case Filled::FromBottom: to.h -= to.h * rest, part.h -= part.h * rest; break;
        case Filled::Clockwise:
        case Filled::CounterClockwise: command.radial = rest > 0, command.counter = filled.way == Filled::CounterClockwise; break;
    }
    command.smooth = Smooth;
    command.what = &sprite;
    command.version = sprite.version;
    command.place = Affine{1, 0, 0, -1, 0, float(_height)} * Place * Affine{to.w, 0, 0, -to.h, to.x, to.Top()};
    command.part = {part.x, 1 - part.y - part.h, part.w, part.h};
    command.shade = Shade::Of(Tint, Grey);
    PixelRect box = BoxOf(command.place, {0, 0, 1, 1});
    command.clip = _clips.back().Cut({box.x - 1, box.y - 1, box.w + 2, box.h + 2});
    if (!command.clip.Empty()) _list.commands.push_back(command);
}

void Painter::Draw(Sprite sprite, Rect to) { DrawPart(sprite, {0, 0, 1, 1}, to); }
void Painter::DrawPart(Sprite sprite, Rect part, Rect to) {
    if (sprite) Put(*sprite.Data(), part, to, {});
}
void Painter::DrawFilled(Sprite sprite, Rect to, Filled filled) {
    if (!sprite) return;
    if (sprite.Border() == Sprite::Edges{} || filled.way >= Filled::Clockwise)
        return Put(*sprite.Data(), {0, 0, 1, 1}, to, filled);
    float share = std::clamp(filled.amount, 0.0f, 1.0f);
    Rect shown = to;
    if (filled.way == Filled::FromLeft || filled.way == Filled::FromRight) shown.w *= share;
    if (filled.way == Filled::FromBottom || filled.way == Filled::FromTop) shown.h *= share;
    if (filled.way == Filled::FromRight) shown.x = to.Right() - shown.w;
    if (filled.way == Filled::FromTop) shown.y = to.Top() - shown.h;
    PushClip(shown);
    DrawSliced(sprite, to);
    PopClip();
}

void Painter::DrawSliced(Sprite sprite, Rect to, float borderScale) {
    if (!sprite) return;
    Sprite::Edges border = sprite.Border();
    if (border == Sprite::Edges{}) return Draw(sprite, to);
    Vec2 size = sprite.Size();
    // Shrink the whole border if it is larger than the rectangle.
    float wide = (border.left + border.right) * borderScale, high = (border.top + border.bottom) * borderScale;
    float fit = std::min({1.0f, wide > 0 ? to.w / wide : 1, high > 0 ? to.h / high : 1}) * borderScale;
    const float fromX[] = {0, border.left / size.x, 1 - border.right / size.x, 1};
    const float fromY[] = {0, border.bottom / size.y, 1 - border.top / size.y, 1};
    // Put the inner edges on whole pixels. Otherwise each part would be rounded by itself, which could leave gaps.
    const bool level = Place.b == 0 && Place.c == 0;
    const auto whole = [level](float value, float scale, float from) {
        return level && scale != 0 ? (std::round(value * scale + from) - from) / scale : value;
    };
    const auto wholeX = [&](float x) { return whole(x, Place.a, Place.x); };
    const auto wholeY = [&](float y) { return whole(y, Place.d, Place.y); };
    const float toX[] = {to.x, wholeX(to.x + border.left * fit), wholeX(to.Right() - border.right * fit), to.Right()};
    const float toY[] = {to.y, wholeY(to.y + border.bottom * fit), wholeY(to.Top() - border.top * fit), to.Top()};
    for (int y = 0; y < 3; ++y)
        for (int x = 0; x < 3; ++x)
            Put(*sprite.Data(), {fromX[x], fromY[y], fromX[x + 1] - fromX[x], fromY[y + 1] - fromY[y]},
                {toX[x], toY[y], toX[x + 1] - toX[x], toY[y + 1] - toY[y]}, {});
}

void Painter::DrawTiled(Sprite sprite, Rect to) {
    if (!sprite) return;
    Vec2 size = sprite.Size();
    for (float y = to.y; y < to.Top(); y += size.y)
        for (float x = to.x; x < to.Right(); x += size.x) {
            float w = std::min(size.x, to.Right() - x), h = std::min(size.y, to.Top() - y);
            Put(*sprite.Data(), {0, 0, w / size.x, h / size.y}, {x, y, w, h}, {});
        }
}

void Painter::Fill(Rect rect, Color color) {
    DrawCommand command;
    command.kind = DrawCommand::Kind::Fill;
    command.pixel = PixelOf(color * Tint);
    PushClip(rect);
    command.clip = _clips.back();
    PopClip();
    if (!command.clip.Empty() && command.pixel) _list.commands.push_back(command);
}

void Painter::Draw(const TextLayout& text, Vec2 lowerLeft) {
    if (text.Text().empty() || Tint.a <= 0) return;
    DrawCommand command;
    command.kind = DrawCommand::Kind::Text;
    command.what = &text.LaidOut();
    command.version = TextVersion(text.LaidOut());
    command.place = Affine{1, 0, 0, -1, 0, float(_height)} * Place * Affine{1, 0, 0, 1, lowerLeft.x, lowerLeft.y};
    command.shade = Shade::Of(Tint, Grey);
    command.clip = _clips.back().Cut(BoxOf(command.place, TextBounds(text.LaidOut())));
    if (!command.clip.Empty()) _list.commands.push_back(command);
}

void Painter::Draw(const std::shared_ptr<KeptPicture>& picture, Rect to) {
    if (!picture || !(to.w > 0 && to.h > 0) || Tint.a <= 0) return;
    DrawCommand command;
    command.kind = DrawCommand::Kind::Kept;
    command.what = picture.get();
    command.version = picture->Version();
    command.place = Affine{1, 0, 0, -1, 0, float(_height)} * Place * Affine{to.w, 0, 0, -to.h, to.x, to.Top()};
    command.shade = Shade::Of(Tint, Grey);
    PixelRect box = BoxOf(command.place, {0, 0, 1, 1});
    command.clip = _clips.back().Cut({box.x - 1, box.y - 1, box.w + 2, box.h + 2});
    if (command.clip.Empty()) return;
    _list.commands.push_back(command);
    _list.kept.push_back(picture);
}

struct KeptPicture::Data {
    PixelCache::Block block;
    int width = 0, height = 0;
    DrawList shown, next;
    unsigned version = 0;
};

KeptPicture::KeptPicture() : _data(new Data) {}
KeptPicture::~KeptPicture() = default;
Pixels KeptPicture::Shown() const {
    const std::uint32_t* const pixels = _data->block.Pixels();
    return pixels ? Pixels{pixels, _data->width, _data->height, _data->width} : Pixels{};
}
unsigned KeptPicture::Version() const { return _data->version; }

void KeptPicture::Render(int width, int height, const std::function<void(Painter&)>& draw) {
    _data->next.Clear();
    Painter painter(_data->next, width, height);
    draw(painter);
    std::vector<PixelRect> changed;
    std::uint32_t* pixels = _data->block.Pixels();
    if (!pixels || _data->width != width || _data->height != height) {
        _data->width = width, _data->height = height;
        pixels = _data->block.Allocate(std::size_t(width) * std::size_t(height));
        changed.push_back({0, 0, width, height});
    } else {
        _data->next.Changes(_data->shown, changed);
    }
    Picture picture = Picture::ViewOf(pixels, width, height);
    PixelRect all;
    for (const PixelRect& rect : changed) all = all.Around(rect);
    all = all.Cut(picture.Area());
    if (!all.Empty()) {
        for (int y = all.y; y < all.Bottom(); ++y) std::fill_n(picture.Row(y) + all.x, all.w, 0u);
        _data->next.Paint(picture, all);
        _data->version = NewVersion();
    }
    std::swap(_data->shown, _data->next);
}

}  // namespace Engine
