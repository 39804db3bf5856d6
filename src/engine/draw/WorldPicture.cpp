#include "engine/draw/WorldPicture.h"

#include <cmath>
#include <cstring>

#include "engine/Object.h"
#include "engine/draw/Camera.h"

inline namespace Engine {

namespace {

constexpr int kPieceWidth = 128, kPieceHeight = 64;  // of the pieces in which the bare ground is kept
constexpr int kSmall = 256 * 256;                    // pixels; larger rectangles are drawn too seldom to keep their ground

int Round(float value) { return int(std::floor(value + 0.5f)); }

// The sorting key: by layer, then by order, then the farther ones first.
std::int64_t KeyOf(const Renderer& renderer) {
    std::int64_t depth =
        std::clamp<std::int64_t>(std::llround(double(renderer.Host().WorldZ()) * 4096), -(1ll << 35), (1ll << 35) - 1);
    return std::int64_t(renderer.Layer()) << 56 | (std::int64_t(std::clamp(renderer.Order(), -32768, 32767)) + 32768) << 38 |
           ((1ll << 35) - depth);
}

bool Below(const WorldItem& one, const WorldItem& other) {
    return one.key != other.key ? one.key < other.key : one.serial < other.serial;
}

PixelRect Moved(const PixelRect& rect, int x, int y) { return {rect.x + x, rect.y + y, rect.w, rect.h}; }

void CopyRect(const Picture& from, int fromX, int fromY, Picture& to, const PixelRect& rect) {
    for (int y = 0; y < rect.h; ++y)
        std::memcpy(to.Row(rect.y + y) + rect.x, from.Row(fromY + y) + fromX, std::size_t(rect.w) * 4);
}

int PieceAt(int pixel, int size) { return pixel >= 0 ? pixel / size : -((size - 1 - pixel) / size); }
PixelRect PieceArea(const std::pair<int, int>& place) {
    return {place.first * kPieceWidth, place.second * kPieceHeight, kPieceWidth, kPieceHeight};
}

// Moves the content of the picture by (x, y). The pixels at the edges that become free keep their old colours.
void Shift(Picture& picture, int x, int y) {
    int w = picture.Width() - std::abs(x), h = picture.Height() - std::abs(y);
    int fromX = std::max(0, -x), toX = std::max(0, x);
    for (int i = 0; i < h; ++i) {
        int row = y > 0 ? picture.Height() - 1 - i : i;  // the target's row, never one that is still to be read
        std::memmove(picture.Row(row) + toX, picture.Row(row - y) + fromX, std::size_t(w) * 4);
    }
}

// How far the picture has to move along one axis to contain the visible part, plus some more, in case the movement goes on.
int StepTo(float part, float length, int kept) {
    constexpr int kMore = 32;
    const int least = int(std::ceil(part + length)) - kept, most = std::max(least, int(std::floor(part)));
    return least > 0 ? std::min(least + kMore, most) : most < 0 ? std::max(most - kMore, least) : 0;
}

// Whether the command fills the whole rectangle with opaque pixels.
bool Covers(const DrawCommand& command, const PixelRect& rect) {
    return command.kind == DrawCommand::Kind::Sprite && static_cast<const SpriteData*>(command.what)->opaque &&
           command.shade.Plain() && command.place.b == 0 && command.place.c == 0 &&
           command.clip.Holds({rect.x - 1, rect.y - 1, rect.w + 2, rect.h + 2});
}

}  // namespace

DrawCommand PlaceSprite(const SpriteData& sprite, const Affine& toWorld, const Color& tint) {
    constexpr float kUnit = 1 / kSpritePixels;
    float w = float(sprite.width) * kUnit, h = float(sprite.height) * kUnit;
    DrawCommand command;
    command.what = &sprite;
    command.version = sprite.version;
    command.place =
        Affine{1, 0, 0, -1, 0, 0} * toWorld * Affine{w, 0, 0, -h, -sprite.front.x * kUnit, h - sprite.front.y * kUnit};
    command.shade = Shade::Of(tint, 0);
    return command;
}

WorldPicture& WorldPicture::The() {
    static WorldPicture* picture = new WorldPicture;  // never deleted: some renderers are destroyed at the very end
    return *picture;
}

void WorldPicture::Add(Renderer& renderer) {
    WorldItem& item = *renderer._item;
    item.shown = true;
    if (!item.serial) item.serial = ++_lastSerial;
    Change(renderer);
}

void WorldPicture::Change(Renderer& renderer) {
    WorldItem& item = *renderer._item;
    if (!item.shown || item.listed >= 0) return;
    item.listed = int(_changed.size());
    _changed.push_back(&renderer);
}

void WorldPicture::Remove(Renderer& renderer) {
    WorldItem& item = *renderer._item;
    if (!item.shown) return;
    item.shown = false;
    if (item.listed >= 0) {
        _changed[std::size_t(item.listed)] = _changed.back();
        _changed[std::size_t(item.listed)]->_item->listed = item.listed;
        _changed.pop_back();
        item.listed = -1;
    }
    if (item.scale == _scale) (item.cells.ground ? _groundRects : _rects).push_back(item.pixels);
    Link(renderer, false);
    item.commands.clear();
    item.pixels = {};
    item.scale = 0;
}

void WorldPicture::Link(Renderer& renderer, bool in) {
    WorldItem& item = *renderer._item;
    GridCells cells;
    if (in && renderer.Layer() == SortingLayer::Ground) {
        cells.ground = true;
    } else if (in) {
        constexpr float kMargin = 0.1f;  // the box is rounded to whole pixels, so it depends a little on the scale
        auto cell = [](float value, int count) { return std::clamp(int(std::floor(value / kCell)) + count / 2, 0, count - 1); };
        cells.left = cell(item.box.x - kMargin, kColumns), cells.right = cell(item.box.Right() + kMargin, kColumns);
        cells.low = cell(item.box.y - kMargin, kRows), cells.high = cell(item.box.Top() + kMargin, kRows);
    }
    if (cells == item.cells) return;
    auto each = [&](const GridCells& where, auto&& change) {
        if (where.ground) change(_grounds);
        for (int y = where.low; y <= where.high; ++y)
            for (int x = where.left; x <= where.right; ++x) change(_grid[y * kColumns + x]);
    };
    each(item.cells, [&](std::vector<Renderer*>& list) {
        auto at = std::find(list.begin(), list.end(), &renderer);
        *at = list.back();
        list.pop_back();
    });
    each(cells, [&](std::vector<Renderer*>& list) { list.push_back(&renderer); });
    item.cells = cells;
}

void WorldPicture::Compose(Renderer& renderer) {
    WorldItem& item = *renderer._item;
    item.commands.clear();
    item.scale = _scale;
    renderer.Compose(item.commands, _scale);
    item.pixels = {};
    // Put the object on a whole pixel, so that its parts don't jitter against each other while it moves.
    const bool ground = renderer.Layer() == SortingLayer::Ground;
    Vec3 at = renderer.Host().WorldPosition() * _scale;
    Vec2 snapped = ground ? Vec2{} : Vec2{float(Round(at.x)) - at.x, float(Round(-at.y)) + at.y};
    for (DrawCommand& command : item.commands) {
        command.rare = true;
        Affine& place = command.place;
        place = {place.a * _scale,
                 place.b * _scale,
                 place.c * _scale,
                 place.d * _scale,
                 place.x * _scale + snapped.x,
                 place.y * _scale + snapped.y};
        Rect unit{0, 0, 1, 1};
        if (command.kind == DrawCommand::Kind::Text) {
            auto& text = *static_cast<const TextLayout::Data*>(command.what);
            unit = TextBounds(text);
        } else if (command.kind == DrawCommand::Kind::Sprite && !ground && !command.smooth && place.b == 0 && place.c == 0) {
            // Round its place and its size separately, so that it is equally large everywhere and things keep their distances.
            auto& sprite = *static_cast<const SpriteData*>(command.what);
            auto snap = [](float& from, float& length, float share) {
                float front = from + length * share,
                      whole = std::copysign(std::max(1.0f, std::floor(std::abs(length) + 0.5f)), length);
                from = float(Round(front)) - float(Round(whole * share));
                length = whole;
            };
            snap(place.x, place.a, sprite.front.x / float(std::max(sprite.width, 1)));
            snap(place.y, place.d, 1 - sprite.front.y / float(std::max(sprite.height, 1)));
        }
        command.clip = BoxOf(place, unit);
        if (place.b != 0 || place.c != 0 || command.smooth)
            command.clip = {command.clip.x - 1, command.clip.y - 1, command.clip.w + 2, command.clip.h + 2};
        item.pixels = item.pixels.Around(command.clip);
    }
    item.box = {float(item.pixels.x) / _scale, -float(item.pixels.Bottom()) / _scale, float(item.pixels.w) / _scale,
                float(item.pixels.h) / _scale};
}

void WorldPicture::Paint(const PixelRect& rect) {
    const PixelRect target = Moved(rect, -_area.x, -_area.y);
    rect.w* rect.h > kSmall ? PaintGround(_picture, rect, _area.x, _area.y) : CopyGround(rect);
    ++_search;
    _found.clear();
    auto column = [&](float pixel) {
        return std::clamp(int(std::floor(pixel / _scale / kCell)) + kColumns / 2, 0, kColumns - 1);
    };
    auto row = [&](float pixel) { return std::clamp(int(std::floor(-pixel / _scale / kCell)) + kRows / 2, 0, kRows - 1); };
    for (int y = row(float(rect.Bottom() + 1)); y <= row(float(rect.y - 1)); ++y)
        for (int x = column(float(rect.x - 1)); x <= column(float(rect.Right() + 1)); ++x)
            for (Renderer* renderer : _grid[y * kColumns + x]) {
                WorldItem& item = *renderer->_item;
                if (item.seen == _search) continue;
                item.seen = _search;
                if (item.scale != _scale) Compose(*renderer);
                if (item.pixels.Touches(rect)) _found.push_back(renderer);
            }
    std::sort(_found.begin(), _found.end(),
              [](const Renderer* one, const Renderer* other) { return Below(*one->_item, *other->_item); });
    for (Renderer* renderer : _found)
        for (const DrawCommand& command : renderer->_item->commands) PaintCommand(command, _picture, target, _area.x, _area.y);
}

void WorldPicture::PaintGround(Picture& to, const PixelRect& rect, int originX, int originY) {
    const PixelRect target = Moved(rect, -originX, -originY);
    bool covered = false;
    for (Renderer* renderer : _grounds) {
        WorldItem& item = *renderer->_item;
        if (item.scale != _scale) Compose(*renderer);
        if (!item.pixels.Touches(rect)) continue;
        for (const DrawCommand& command : item.commands) {
            if (!std::exchange(covered, true) && !Covers(command, rect)) FillRect(to, target, _background);
            PaintCommand(command, to, target, originX, originY);
        }
    }
    if (!covered) FillRect(to, target, _background);
}

void WorldPicture::CopyGround(const PixelRect& rect) {
    for (int y = PieceAt(rect.y, kPieceHeight); y * kPieceHeight < rect.Bottom(); ++y)
        for (int x = PieceAt(rect.x, kPieceWidth); x * kPieceWidth < rect.Right(); ++x) {
            const PixelRect area = PieceArea({x, y}), part = area.Cut(rect);
            Picture& piece = _ground[{x, y}];
            if (piece.Width() == 0) piece.Resize(area.w, area.h), PaintGround(piece, area, area.x, area.y);
            CopyRect(piece, part.x - area.x, part.y - area.y, _picture, Moved(part, -_area.x, -_area.y));
        }
}

void WorldPicture::Restart(float scale, const PixelRect& area) {
    _scale = scale;
    _area = area;
    _picture.Resize(area.w, area.h);
    _ground.clear();
    _groundRects.clear();
    _rects.assign(1, area);
}

void WorldPicture::MoveTo(const PixelRect& area) {
    int x = _area.x - area.x, y = _area.y - area.y;
    if (std::abs(x) >= area.w || std::abs(y) >= area.h) return Restart(_scale, area);
    Shift(_picture, x, y);
    _area = area;
    std::erase_if(_ground, [&](const auto& piece) { return !PieceArea(piece.first).Touches(area); });
    if (x != 0) _rects.push_back({x > 0 ? area.x : area.Right() + x, area.y, std::abs(x), area.h});
    if (y != 0)
        _rects.push_back({std::max(area.x, area.x + x), y > 0 ? area.y : area.Bottom() + y, area.w - std::abs(x), std::abs(y)});
}

void WorldPicture::Update(Renderer& renderer) {
    WorldItem& item = *renderer._item;
    _before.swap(item.commands);
    const std::int64_t key = item.key;
    const PixelRect pixels = item.pixels;
    const bool wasThere = item.scale == _scale;
    item.key = KeyOf(renderer);
    Compose(renderer);
    Link(renderer, true);
    std::vector<PixelRect>& rects = renderer.Layer() == SortingLayer::Ground ? _groundRects : _rects;
    if (!wasThere) {
        rects.push_back(item.pixels);
    } else if (key != item.key || _before.size() != item.commands.size()) {
        rects.push_back(pixels);
        rects.push_back(item.pixels);
        if (key >> 56 == std::int64_t(SortingLayer::Ground)) _groundRects.push_back(pixels);
    } else {
        for (std::size_t i = 0; i < _before.size(); ++i) {
            if (item.commands[i] == _before[i]) continue;
            rects.push_back(_before[i].clip);
            rects.push_back(item.commands[i].clip);
        }
    }
}

void WorldPicture::Draw(const Camera& camera, const Picture& to, std::vector<PixelRect>& changed) {
    const float scale = camera.PixelsPerUnit();
    const PixelRect seen = camera.PixelsSeen();
    _restFrames = scale == _lastScale ? _restFrames + 1 : 0;
    _lastScale = scale;
    if (std::uint32_t background = PixelOf(camera.Background) | 0xff000000; background != _background)
        _background = background, _scale = 0;

    const bool wasStretched = _stretched;
    if (_area.w != seen.w || _area.h != seen.h || _scale <= 0 || (scale != _scale && _restFrames >= 2)) {
        Restart(scale, seen);
    } else if (scale == _scale) {
        if (seen != _area) MoveTo(seen);
    } else {
        _part = PartFor(seen, scale);
        if (_part.w > float(_area.w) || _part.h > float(_area.h) || scale > 4 * _scale) {
            // Zooming out shows more of the map: draw it at the final scale or, if unknown, at one that lasts for some frames.
            const float ahead =
                camera.SizeToCome > 0 ? std::clamp(float(seen.h) / (2 * camera.SizeToCome), scale * 0.4f, scale) : scale * 0.75f;
            Vec2 middle{(float(seen.x) + float(seen.w) / 2) * ahead / scale, (float(seen.y) + float(seen.h) / 2) * ahead / scale};
            Restart(ahead, {Round(middle.x) - seen.w / 2, Round(middle.y) - seen.h / 2, seen.w, seen.h});
        } else if (const int x = StepTo(_part.x, _part.w, _area.w), y = StepTo(_part.y, _part.h, _area.h); x != 0 || y != 0) {
            MoveTo(Moved(_area, x, y));  // the camera moves and zooms at the same time
        }
        _part = PartFor(seen, scale);
    }
    _stretched = scale != _scale;

    for (std::size_t i = 0; i < _changed.size(); ++i) {
        _changed[i]->_item->listed = -1;
        Update(*_changed[i]);
    }
    _changed.clear();

    if (!_groundRects.empty() || !_rects.empty())
        std::sort(_grounds.begin(), _grounds.end(),
                  [](const Renderer* one, const Renderer* other) { return Below(*one->_item, *other->_item); });
    for (const PixelRect& rect : _groundRects)
        std::erase_if(_ground, [&](const auto& piece) { return PieceArea(piece.first).Touches(rect); });
    _rects.insert(_rects.end(), _groundRects.begin(), _groundRects.end());
    for (PixelRect& rect : _rects) rect = rect.Cut(_area);
    std::erase_if(_rects, [](const PixelRect& rect) { return rect.Empty(); });
    JoinRects(_rects);
    for (const PixelRect& rect : _rects) Paint(rect);

    if (_stretched || wasStretched || seen != _shown) {
        changed.assign(1, to.Area());
    } else {
        for (const PixelRect& rect : _rects) changed.push_back(Moved(rect, -_area.x, -_area.y));
    }
    _shown = seen;
    _groundRects.clear();
    _rects.clear();
}

Rect WorldPicture::PartFor(const PixelRect& seen, float scale) const {
    float factor = _scale / scale;
    return {float(seen.x) * factor - float(_area.x), float(seen.y) * factor - float(_area.y), float(seen.w) * factor,
            float(seen.h) * factor};
}

void WorldPicture::Copy(Picture& to, const PixelRect& rect) const {
    _stretched ? Resample(Pixels(_picture), _part, to, to.Area(), rect) : CopyRect(_picture, rect.x, rect.y, to, rect);
}

void WorldPicture::Forget() { _scale = 0; }

void JoinRects(std::vector<PixelRect>& rects) {
    auto size = [](const PixelRect& rect) { return std::int64_t(rect.w) * rect.h; };
    for (std::size_t i = 0; i < rects.size(); ++i)
        for (std::size_t k = i + 1; k < rects.size();) {
            PixelRect both = rects[i].Around(rects[k]);
            if (size(both) > size(rects[i]) + size(rects[k]) + 256) {
                ++k;
                continue;
            }
            rects[i] = both;
            rects[k] = rects.back();
            rects.pop_back();
            k = i + 1;  // the larger one may now be near others
        }
}

}  // namespace Engine
