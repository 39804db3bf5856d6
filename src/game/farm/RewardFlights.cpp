#include "game/farm/RewardFlights.h"

#include <algorithm>

#include "engine/draw/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Templates.h"
#include "game/core/EventManager.h"
#include "game/core/FlyingGoods.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/events/ResourceEvents.h"
#include "game/farm/FlyingItem.h"
#include "game/map/GameUI.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Seasons.h"

namespace {

constexpr float kNext = 0.1f, kGoodsDelay = 0.4f;  // seconds between coins; seconds before other goods

bool IsCurrency(const Consum& consum) { return consum.Type == "xp" || consum.Type == "coins"; }

std::int64_t PiecesOf(const Consum& gain) {
    if (IsCurrency(gain)) return std::min<std::int64_t>(gain.Amount, 10);
    return gain.Amount <= 5 ? gain.Amount : gain.Amount < 10 ? 5 : 7;
}

std::string LandingOf(const Net::Static::ProductData* product) {
    if (product && product->Storage == "lucky_coin") return "luckyCoin";
    if (Session::OnFriendFarm()) return "friend";
    if (!product) return "storable";
    return product->Id == "seasonExp" ? "season" : product->Storage;
}

// The season's experience has the icon of the season, or a butterfly between two seasons.
std::string IconOf(const Net::Static::ProductData& product) {
    if (product.Id != "seasonExp") return ProjectUtils::GetIcon(product);
    const auto* season = SeasonUtils::GetActiveSeasonData(MyFarm());
    return "seasons/" + (season ? season->DesignId : "butterfly") + "_shop";
}

// Gains from outside the screen start at its edge. Otherwise they would seem lost until they appear.
Vec2 NearestInSight(Vec2 place) {
    constexpr float kInside = 1.5f;  // world units
    const Camera* camera = Camera::Main();
    if (!camera) return place;
    const Rect seen = camera->View();
    const auto within = [](float at, float low, float high) { return low > high ? at : std::clamp(at, low, high); };
    return {within(place.x, seen.x + kInside, seen.Right() - kInside), within(place.y, seen.y + kInside, seen.Top() - kInside)};
}

Object* TopPanel() { return GameUI::Here() ? GameUI::Here()->TopPanel.Get() : nullptr; }

}  // namespace

RewardFlights::RewardFlights()
    : _items([] { return Templates::Make("DroppedItem"); }, 20), _loads([] { return Templates::Make("LoadingItem"); }) {}

void RewardFlights::Awake() {
    _behind = Canvas::Make("RewardsBehind", CanvasOrder::kDialogs - 1).Host();
    EventManager::AddListener<&RewardFlights::OnChangeMainConsum>(this);
    FlyingGoods::Reward = [this](Consums goods, Vec3 position, bool isUI, bool canDropLuckyCoin) {
        return Reward(std::move(goods), position, isUI, canDropLuckyCoin);
    };
    FlyingGoods::Load = [this](const Consums& goods, Object& into, const Callback<>& end) { Load(goods, into, end); };
}

// Items fly above the window that they come from, but behind a window that has opened since.
void RewardFlights::Update() {
    const DialogSystem* dialogs = DialogSystem::Here();
    double opened = 0;
    for (const auto& window : dialogs ? dialogs->Showed() : std::vector<Ref<BaseWindow>>())
        if (window) opened = std::max(opened, window->ShowTime);
    for (DroppedItem* item : Host().AllInChildren<DroppedItem>())
        if (item->Since() < opened) item->Host().SetParent(_behind.Get(), true);
}

void RewardFlights::OnDestroy() {
    FlyingGoods::Reward = nullptr;
    FlyingGoods::Load = nullptr;
}

// Coins and rubies leap out of their counter when the player spends them.
void RewardFlights::OnChangeMainConsum(const E_ChangeMainConsum& change) {
    const std::string& type = change.Consum.Type;
    const GameUI* screen = change.DeltaAmount < 0 && (type == "coins" || type == "ruby") ? GameUI::Here() : nullptr;
    if (screen)
        Remove({type, -change.DeltaAmount},
               screen->Host().Need(type == "coins" ? "CoinsIcon" : "RubyIcon").Rect->OnScreen().Center());
}

std::vector<std::int64_t> RewardFlights::SliceValue(std::int64_t value, std::int64_t parts) {
    if (parts < 1) return {};
    if (value % parts == 0) return std::vector<std::int64_t>(std::size_t(parts), value / parts);
    std::vector<std::int64_t> pieces(std::size_t(parts - 1), value / (parts - 1));
    pieces.push_back(value % (parts - 1));
    return pieces;
}

// Coins and experience fly at once, everything else one after the other, small amounts first.
float RewardFlights::Reward(Consums goods, Vec3 position, bool isUI, bool canDropLuckyCoin) {
    if (!isUI) position = Vec3(NearestInSight(position.xy()));
    std::stable_sort(goods.begin(), goods.end(), [](const Consum& a, const Consum& b) { return a.Amount < b.Amount; });
    float currencies = 0, others = 0;
    for (const Consum& gain : goods)
        if (IsCurrency(gain)) currencies = std::max(currencies, Reward(gain, position.xy(), isUI, 0));
    for (const Consum& gain : goods)
        if (!IsCurrency(gain)) others += Reward(gain, position.xy(), isUI, others);
    if (canDropLuckyCoin && FlyingGoods::LuckyCoinFalls && FlyingGoods::LuckyCoinFalls()) {
        const Camera* camera = isUI ? nullptr : Camera::Main();
        others += Reward({"lucky_coin", 1}, camera ? camera->ToScreen(position.xy()) : position.xy(), true, others);
    }
    return std::max(currencies, others);
}

float RewardFlights::Reward(const Consum& gain, Vec2 from, bool isUI, float mainDelay) {
    if (gain.Amount < 1) return 0;
    const auto& config = MyFarm().config;
    const auto* product = config.FindProduct(gain.Type);
    const auto* building = product ? nullptr : config.FindBuild(gain.Type);
    const auto pieces = SliceValue(gain.Amount, PiecesOf(gain));
    const bool currency = IsCurrency(gain);
    if (product || building) {
        DroppedItem::Gain piece{.Type = gain.Type, .Icon = product ? IconOf(*product) : ProjectUtils::GetIcon(*building)};
        piece.Landing = LandingOf(product);
        float delay = mainDelay + (currency ? 0 : kGoodsDelay);
        for (const std::int64_t count : pieces) {
            piece.Count = count;
            _items.Take(TopPanel()).Get<DroppedItem>()->RunDrop(_items, piece, from, isUI, delay);
            if (currency) delay += kNext;
        }
    } else {
        DebugX::LogWarning("DroppedItem error: unknown item (not product and not building)");
        ProjectUtils::AddConsum(gain);  // the server has added it to the record, too
    }
    return currency ? float(pieces.size()) * kNext : kGoodsDelay;
}

void RewardFlights::Remove(const Consum& price, Vec2 from) {
    const std::string icon = ProjectUtils::GetProductIconById(price.Type);
    const std::int64_t pieces = icon.empty() ? 0 : std::clamp<std::int64_t>(price.Amount, 0, 10);
    for (std::int64_t i = 0; i < pieces; ++i) _items.Take(TopPanel()).Get<DroppedItem>()->RunRemoveDrop(_items, icon, from);
}

void RewardFlights::Load(const Consums& goods, Object& into, const Callback<>& end) {
    constexpr std::int64_t kMost = 100;
    std::vector<std::string> icons;  // one for each unit
    for (const Consum& consum : goods)
        icons.insert(icons.end(), std::size_t(std::clamp<std::int64_t>(consum.Amount, 0, kMost)),
                     ProjectUtils::GetProductIconById(consum.Type));
    for (std::size_t i = 0; i < icons.size(); ++i) {
        const bool last = i + 1 == icons.size();
        _loads.Take(GameUI::Here()->Indicators.Get())
            .Get<LoadingItem>()
            ->RunDrop(_loads, icons[i], into, last ? end : Callback<>());
    }
}

template Component& AddNamed<RewardFlights>(Object&);
