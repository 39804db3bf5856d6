#include "game/map/Celebration.h"

#include <algorithm>
#include <numeric>

#include "engine/Tween.h"
#include "game/core/Stage.h"
#include "game/map/BubbleParts.h"
#include "game/map/BuildingView.h"
#include "game/map/DustBuild.h"
#include "game/map/Game.h"
#include "game/map/MapKind.h"
#include "game/ui/UIUtils.h"

namespace {

using Celebration::Burst;

Object* Make(const char* name, Vec2 place) {
    const Ref<Game> game = Game::Here();
    if (!game || !game->MapContent) return nullptr;
    Object& object = Object::Make(name, game->MapContent.Get());
    object.SetWorldPosition({place.x, place.y, 0});
    return &object;
}

void Stars(Vec2 place, Vec2 area, int count, float size = 1) {
    Burst(place, count,
          {.Sprites = {"ui/spark", "ui/star"},
           .LifeFrom = 0.7f,
           .LifeTo = 1.4f,
           .Area = area,
           .Spread = 70,
           .SpeedFrom = 120,
           .SpeedTo = 380,
           .Pull = {0, -420},
           .SizeFrom = 0.45f * size,
           .SizeTo = 0.15f * size,
           .FadeIn = 0.05f,
           .FadeOut = 0.35f});
}

// Fire, smoke and stones.
void Blast(Vec2 place, int cells) {
    const float size = float(cells);
    const Vec2 area{30 * size, 20 * size};
    Burst(place, 10,
          {.Sprites = {"ui/glow"},
           .LifeFrom = 0.15f,
           .LifeTo = 0.45f,
           .Area = area,
           .SpeedFrom = 40,
           .SpeedTo = 220,
           .SizeFrom = 1.5f,
           .SizeTo = 0.8f * size,
           .FadeIn = 0.02f,
           .FadeOut = 0.7f,
           .Tint = {1, 0.72f, 0.2f, 1}});
    Burst(place, 26,
          {.Sprites = {"ui/glow"},
           .LifeFrom = 0.6f,
           .LifeTo = 1.5f,
           .Area = area,
           .Spread = 80,
           .SpeedFrom = 40,
           .SpeedTo = 260,
           .Pull = {0, 60},
           .SizeFrom = 0.8f,
           .SizeTo = 0.7f * size,
           .FadeIn = 0.05f,
           .FadeOut = 0.75f,
           .Tint = {0.62f, 0.58f, 0.54f, 0.85f}});
    Burst(place, 14,
          {.Sprites = {"map/small_stone_1.1", "map/small_stone_1.2", "map/small_stone_1.3"},
           .LifeFrom = 0.7f,
           .LifeTo = 1.2f,
           .Area = area,
           .Spread = 75,
           .SpeedFrom = 250,
           .SpeedTo = 620,
           .Pull = {0, -1100},
           .SizeFrom = 0.3f,
           .SizeTo = 0.2f,
           .FadeIn = 0.02f,
           .FadeOut = 0.2f});
    UIUtils::PlayOneShot("explosion");
}

}  // namespace

void Celebration::Burst(Vec2 place, int count, ParticleStyle style) {
    Object* burst = Make("burst", place);
    if (!burst) return;
    const float ends = style.LifeTo;
    auto& pieces = burst->Add<ParticleEmitter>();
    pieces.SetStyle(std::move(style));
    pieces.Run(false);
    pieces.Burst(count);
    pieces.Invoke("end", ends, [burst] { burst->Destroy(); });
}

void Celebration::Caption(Vec2 place, std::string_view words) {
    Object* caption = Make("caption", place);
    if (!caption) return;
    constexpr float kSize = 84, kStays = 2.2f, kFade = 0.5f;
    WorldText& text = *BubbleParts::Text(*caption, {}, kSize, 6);
    text.SetBox({1100, 240});
    text.SetText(words);
    place = place + BubbleParts::IntoView(place, text.Layout().UsedSize() / (2 * kSpritePixels));
    caption->SetWorldPosition({place.x, place.y, 0});
    caption->SetScale(0.2f);
    Tweens::NewSequence(*caption)
        .Append(ScaleTo(*caption, 1, 0.45f).SetEase(Ease::OutBack))
        .AppendInterval(kStays)
        .Append(ValueTo(*caption, 1, 0, kFade, [&text](float alpha) { text.SetAlpha(alpha); }))
        .OnComplete([caption] { caption->Destroy(); });
    Stars(place, {260, 30}, 18);
    Stage::Hold(kStays);
}

void Celebration::OfBuilding(BuildingView& view, std::string_view words) {
    const Vec2 at = view.Host().WorldPosition().xy();
    const Vec2 middle = at + (view.CenterObject.xy() + view.CenterTopObject.xy()) * 0.5f;
    Object& content = view.Content();
    Tweens::NewSequence(content)
        .Append(ScaleTo(content, {1.06f, 0.9f}, 0.12f))
        .Append(ScaleTo(content, {0.96f, 1.08f}, 0.16f))
        .Append(ScaleTo(content, 1, 0.35f).SetEase(Ease::OutBack));
    Stars(middle, {120, 80}, 26);
    Caption(at + view.CenterTopObject.xy() + Vec2{0, 0.4f}, words);
}

void Celebration::OfRepair(BuildingView& view, std::string_view before, std::string_view words, bool blasts) {
    constexpr int kBlows = 3;
    constexpr float kDown = 0.08f, kPause = 0.34f;
    const MapKind* broken = MapKind::Find(before);
    if (!broken || !broken->Picture) return OfBuilding(view, words);
    Object& ruin = Object::Make("ruin", &view.Host());
    ruin.SetPosition({broken->Front, view.Content().Position().z});
    ruin.Add<SpriteRenderer>().Show(broken->Picture);
    ruin.Get<SpriteRenderer>()->SetLayer(broken->Layer);
    view.Content().SetActive(false);

    const Vec3 middle = view.Host().WorldPosition() + view.CenterObject;
    const int cells = std::max(view.CellWidth, view.CellHeight);
    Sequence& work = Tweens::NewSequence(ruin);
    for (int blow = 0; blow < kBlows; ++blow) {
        work.InsertCallback(float(blow) * (kDown + kPause), [middle, cells] { DustBuild::Puff(middle, cells); });
        work.Append(ScaleTo(ruin, {1.03f, 0.93f}, kDown)).Append(ScaleTo(ruin, 1, kPause));
    }
    work.OnComplete([&view, &ruin, middle, blasts, words = std::string(words)] {
        ruin.Destroy();
        if (blasts) Blast(middle.xy(), std::max(view.CellWidth, view.CellHeight));
        view.Content().SetActive(true);
        OfBuilding(view, words);
    });
    Stage::Hold(float(kBlows) * (kDown + kPause));
}

void Celebration::BeforeOpening(const BuildingView& view, float seconds) {
    constexpr float kSwing = 0.11f;
    Object& content = view.Content();
    Sequence& swings = Tweens::NewSequence(content);
    float wide = 0.02f;
    for (float at = 0; at < seconds - kSwing; at += kSwing, wide *= -1.1f)
        swings.Append(ScaleTo(content, {1 + wide, 1 - wide}, kSwing));
    swings.Append(ScaleTo(content, 1, kSwing));
}

void Celebration::OfOpening(const BuildingView& view) {
    constexpr float kShines = 1.4f;  // seconds
    view.Content().SetScale({1.25f, 0.8f});
    ScaleTo(view.Content(), 1, 0.45f).SetEase(Ease::OutBack);
    const Vec2 middle = (view.Host().WorldPosition() + view.CenterObject).xy() + Vec2{0, 0.2f};
    Object* light = Make("light", middle);
    if (!light) return;
    SpriteRenderer* rays = BubbleParts::Sprite(*light, "ui/rays", {}, 0.2f, 0);
    ScaleTo(rays->Host(), 1.7f, 0.4f).SetEase(Ease::OutBack);
    TurnTo(rays->Host(), 70, kShines).SetEase(Ease::Linear);
    ValueTo(rays->Host(), 0.9f, 0, kShines, [rays](float alpha) {
        rays->SetTint({1, 0.93f, 0.6f, alpha});
    }).SetEase(Ease::InQuad);
    rays->Invoke("end", kShines, [light] { light->Destroy(); });

    const auto throwUp = [&](const char* sprite, int count, float size, float speed, float pull) {
        Burst(middle, count,
              {.Sprites = {sprite},
               .LifeFrom = 0.7f,
               .LifeTo = 1.2f,
               .Area = {40, 16},
               .Spread = 60,
               .SpeedFrom = speed * 0.5f,
               .SpeedTo = speed,
               .Pull = {0, pull},
               .SizeFrom = size,
               .SizeTo = size * 0.7f,
               .FadeIn = 0.02f,
               .FadeOut = 0.4f});
    };
    throwUp("ui/spark", 22, 0.6f, 420, -420);
    throwUp("ui/star", 7, 0.5f, 520, -700);
}

void Celebration::OfLand(const std::vector<Vec2>& places, std::string_view name) {
    constexpr std::size_t kBursts = 16;
    Caption(std::accumulate(places.begin(), places.end(), Vec2{}) / float(places.size()), name);
    for (std::size_t i = 0; i < places.size(); i += std::max<std::size_t>(1, places.size() / kBursts))
        Stars(places[i], {100, 50}, 6, 2.4f);
}

float Celebration::Mowing(Vec2 from, const std::vector<Vec2>& places) {
    constexpr float kUnitsASecond = 12, kAtLeast = 0.8f;
    float seconds = kAtLeast;
    for (std::size_t i = 0; i < places.size(); i += 3) {
        const float delay = (places[i] - from).Length() / kUnitsASecond;
        seconds = std::max(seconds, delay);
        Object* wave = Make("wave", places[i]);
        if (!wave) break;
        wave->Add<ParticleEmitter>().Invoke("mow", delay, [wave, place = places[i]] {
            Burst(place, 4,
                  {.Sprites = Sprites::List("map/wild_grass."),
                   .LifeFrom = 0.5f,
                   .LifeTo = 0.9f,
                   .Area = {120, 50},
                   .Spread = 50,
                   .SpeedFrom = 90,
                   .SpeedTo = 260,
                   .Pull = {60, -420},
                   .SizeFrom = 0.6f,
                   .SizeTo = 0.2f,
                   .FadeIn = 0.02f,
                   .FadeOut = 0.4f});
            wave->Destroy();
        });
    }
    return seconds;
}
