#include "game/map/Bubbles.h"

#include <algorithm>
#include <cmath>

#include "base/StringUtils.h"
#include "engine/Tween.h"
#include "game/core/DebugX.h"
#include "game/core/Inventory.h"
#include "game/map/BubbleParts.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/map/SignPlace.h"
#include "game/ui/WindowClass.h"

SpriteRenderer* BubbleParts::Sprite(Object& parent, std::string_view id, Vec2 at, float scale, int order) {
    Object& object = Object::Make("sprite", &parent);
    object.SetPosition(at / kSpritePixels);
    object.SetScale(scale);
    auto& renderer = object.Add<SpriteRenderer>();
    renderer.SetLayer(SortingLayer::Signs);
    renderer.SetOrder(order);
    renderer.Show(id);
    return &renderer;
}

WorldText* BubbleParts::Text(Object& parent, Vec2 at, float size, int order) {
    Object& object = Object::Make("text", &parent);
    object.SetPosition(at / kSpritePixels);
    auto& text = object.Add<WorldText>();
    TextStyle style;
    style.Size = size;
    style.OutlineWidth = 0.12f;
    style.Colors.Outline = {0.25f, 0.14f, 0.05f, 1};
    text.SetStyle(style);
    text.SetBox({420, 120});
    text.SetOrder(order);
    return &text;
}

// ---- texts

Vec2 BubbleParts::IntoView(Vec2 at, Vec2 half, float rise) {
    const Ref<Game> game = Game::Here();
    if (!game || !game->CamController) return {};
    const Box& view = game->CamController->View();
    const auto inside = [](float place, float low, float high) { return low > high ? place : std::clamp(place, low, high); };
    half = half + Vec2{0.3f, 0.1f};
    const Vec2 low = view.Center.xy() - view.Extents.xy() + half, high = view.Center.xy() + view.Extents.xy() - half;
    const float x = inside(at.x, low.x, high.x);
    // Not under the counters along the upper edge, nor under the buttons in the lower corners.
    const Vec2 screen = view.Extents.xy() * 2;
    const float buttons = std::min(x - low.x, high.x - x) < 0.17f * screen.x ? 0.17f * screen.y : 0;
    return Vec2{x, inside(at.y, low.y + buttons, high.y - 0.13f * screen.y - rise)} - at;
}

namespace {
constexpr float kInfoSize = 34, kRise = 1.3f, kSecondsALetter = 0.04f;
}  // namespace

InfoText& InfoText::Make(BuildingView& view) {
    Object& object = Object::Make("info_text", &view.Host());
    object.SetPosition(view.CenterObject);
    object.SetActive(false);
    InfoText& info = object.Add<InfoText>();
    info._text = BubbleParts::Text(object, {}, kInfoSize, 5);
    info._shade = BubbleParts::Sprite(info._text->Host(), "ui/shadow", {}, 1, 4);
    return info;
}

void InfoText::Say(BuildingView& view, std::string_view text) {
    InfoText* info = view.Host().GetInChildren<InfoText>();
    (info ? *info : Make(view)).Init(text);
}

void InfoText::Hush() {
    if (_said) _said->Host().SetActive(false);
}

void InfoText::Init(std::string_view text) {
    Hush();
    _said = this;
    Object& label = _text->Host();
    Tweens::Kill(label);
    Host().SetActive(true);
    constexpr float kReadable = 27;  // the least height of the text in screen pixels, however far away the camera is
    const float shown = CoordUtils::WorldSizeToScreen(kInfoSize / kSpritePixels);
    const float scale = shown > 0 ? std::max(1.f, kReadable / shown) : 1;
    Host().SetScale(scale);
    _text->SetText(text);
    const Vec2 size = _text->Layout().UsedSize(), half = size / (2 * kSpritePixels) * scale;
    const Vec2 shade = size + Vec2{90, 60}, picture = _shade->Shown().Size();
    _shade->Host().SetScale(Vec2{shade.x / picture.x, shade.y / picture.y});
    const Vec2 place = BubbleParts::IntoView(Host().WorldPosition().xy(), half, kRise * scale) / scale;
    label.SetPosition(place);
    MoveYTo(label, place.y + kRise, 2).SetEase(Ease::OutCubic);

    const auto show = [this](float alpha) { _text->SetAlpha(alpha), _shade->SetAlpha(alpha); };
    show(1);
    Tweens::NewSequence(label)
        .AppendInterval(1.5f + kSecondsALetter * float(StringUtils::ReadingLength(text)))
        .Append(ValueTo(label, 1, 0, 0.4f, show))
        .OnComplete([this] { Host().SetActive(false); });
}

// ---- bubbles

InfoRemoveItem& InfoRemoveItem::Make(Object* parent, std::string_view tool) {
    Object& object = Object::Make("info_remove_item", parent);
    InfoRemoveItem& item = object.Add<InfoRemoveItem>();
    item._back = BubbleParts::Sprite(object, "ui/shadow", {}, 1, 0);
    item._icon = BubbleParts::Sprite(object, tool, {}, 0.6f, 1);
    item._daw = BubbleParts::Sprite(object, "ui/check", {26, -20}, 0.7f, 2);
    item.SetVisibility(false);
    return item;
}

void InfoRemoveItem::SetVisibility(bool state) {
    if (!_icon || !_back || !_daw) return;
    _icon->SetTint({1, 1, 1, state ? 1.0f : 0});
    _daw->SetTint({1, 1, 1, state ? 1.0f : 0});
    _back->SetTint({1, 1, 1, state ? 0.3f : 0});
}

ProduceAlert& ProduceAlert::Make(Object* parent, int count) {
    Object& object = Object::Make("produce_alert", parent);
    ProduceAlert& alert = object.Add<ProduceAlert>();
    alert._content = Object::Make("content", &object);
    for (int i = 0; i < count; ++i) alert._items.emplace_back(AlertItem::Make(alert._content.Get()));
    alert.Show(count);
    alert.OnEnable();
    object.Add<SignPlace>().Size = [&alert] {
        const auto used = std::ranges::count_if(alert._items, [](auto& item) { return item && item->Host().ActiveSelf(); });
        return Vec2{float(used), used > 0 ? 1.0f : 0.0f} * (100 / kSpritePixels);
    };
    return alert;
}
AlertItem* ProduceAlert::Get(int index) const {
    return index >= 0 && index < Count() ? _items[std::size_t(index)].Get() : nullptr;
}
void ProduceAlert::Show(int used) {
    for (int i = 0; i < Count(); ++i) {
        if (!_items[std::size_t(i)]) continue;
        AlertItem& item = *_items[std::size_t(i)];
        if (i < used)
            item.Host().SetPosition({(float(i) - float(std::min(used, Count()) - 1) / 2) * 100 / kSpritePixels, 0});
        else if (item.Host().ActiveSelf())
            item.Reset();
    }
    Host().SetActive(used > 0);
}
void ProduceAlert::Show(std::vector<Goods> ready) {
    if (std::ssize(ready) > Count()) DebugX::LogError("More goods are ready than there are bubbles!");
    std::vector<std::pair<std::string, Vec3>> before;
    for (const Ref<AlertItem>& item : _items)
        if (item && item->Host().ActiveSelf()) before.emplace_back(item->Pid, item->Host().Position());
    for (int at = 0; Goods & goods : ready) {
        AlertItem* bubble = Get(at++);
        if (!bubble) continue;
        if (bubble->Pid != goods.Product)
            bubble->SetIconSprite(Sprites::Get(ProjectUtils::GetProductIconById(goods.Product))).SetPID(goods.Product);
        bubble->SetCounter(goods.Count).SetOnClickHandler(std::move(goods.OnTap)).Enable();
    }
    Show(int(ready.size()));

    if (!SignPlace::IsGathering()) return;
    std::vector<Vec3> places;  // where the bubbles of the remaining goods were before
    for (const Goods& goods : ready) {
        const auto seen = std::ranges::find(before, goods.Product, &std::pair<std::string, Vec3>::first);
        if (seen == before.end()) return;
        places.push_back(seen->second);
        before.erase(seen);
    }
    for (int i = 0; i < std::min(Count(), int(places.size())); ++i)
        _items[std::size_t(i)]->Host().SetPosition(places[std::size_t(i)]);
}
void ProduceAlert::ResetAll() {
    for (const Ref<AlertItem>& item : _items)
        if (item) item->Reset();
}
void ProduceAlert::OnEnable() {
    if (!_content || Tweens::IsTweening(*_content)) return;
    _content->SetPosition({});
    JumpTo(*_content, {}, 0.25f, 1, 1).SetEase(Ease::Linear).SetLoops(-1).AtHalfRate();
}
void ProduceAlert::OnDisable() {
    if (_content) Tweens::Kill(*_content);
}

// ---- icons that turn

Spinner& Spinner::Make(Object* parent, std::string_view sprite, float speed) {
    SpriteRenderer* renderer = BubbleParts::Sprite(*parent, sprite, {}, 1, 4);
    Spinner& spinner = renderer->Host().Add<Spinner>();
    spinner.Speed = speed;
    if (spinner.Host().Active()) spinner.OnEnable();
    return spinner;
}
void Spinner::ShowWaiting(BuildingView& view, bool waits) {
    constexpr float kPatience = 1;  // seconds
    constexpr const char *kSign = "wait_response", *kShow = "show the spinner";
    view.CancelInvoke(kShow);
    if (Object* sign = view.Host().Find(kSign)) sign->SetActive(false);
    if (!waits) return;
    view.Invoke(kShow, kPatience, [&view] {
        if (Object* sign = view.Host().Find(kSign)) return sign->SetActive(true);
        Object& sign = Object::Make(kSign, &view.Host());
        sign.SetPosition({view.CenterObject.x, view.CenterObject.y - 1, 0});
        sign.SetScale(1.7f);
        Make(&sign, "icons/refresh", kWaitResponse);
    });
}
void Spinner::OnEnable() {
    OnDisable();  // Make calls this a second time, when it has set the speed
    TurnTo(Host(), std::copysign(360.0f, Speed), 360 / std::abs(Speed)).SetEase(Ease::Linear).SetLoops(-1);
}
void Spinner::OnDisable() {
    Tweens::Kill(Host());
    Host().SetTurn(0);
}

template Component& AddNamed<Spinner>(Object&);
