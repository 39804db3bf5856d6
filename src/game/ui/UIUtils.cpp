#include "game/ui/UIUtils.h"

#include <algorithm>

#include "base/StringUtils.h"
#include "engine/Input.h"
#include "engine/Time.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "game/core/DataStoreManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "records/Player.h"

namespace UIUtils {

std::string GetHierarchyPath(const Object& root, const Object& object) {
    std::string path;
    for (const Object* at = &object; at && at != &root; at = at->Parent()) path = " > " + at->Name + path;
    return path;
}

void UpdateLayout(Object* object) {
    if (object) ::UpdateLayout(*object);
}

void SetColor(Label& label, const TextColorSet& colors) {
    label.Tint = {1, 1, 1, 1};
    label.SetColors(colors);
}

void ShowConsum(Object& where, const Consum& consum) {
    if (where.Find("Icon")) where.Need<Image>("Icon").SetSprite(ProjectUtils::GetProductIconById(consum.Type));
    if (Label* label = where.GetInChildren<Label>()) label->SetText(StringUtils::PrettyBigNumber(consum.Amount));
}

bool IsMeant(bool& asked) {
    if (!asked) EventSystem::AwaitPause();
    return std::exchange(asked, true);
}

void ShowPrice(Object& where, const Consum& price) {
    ShowConsum(where, price);
    if (Label* label = where.GetInChildren<Label>())
        SetColor(*label,
                 Objects::Factory::Instance().GetTextColorSet(ProjectUtils::CheckIsCanBuy(price) ? "whiteDefault" : "priceBad"));
}
void ShowReady(Object& button, bool ready) { button.Need<Image>("Face").SetSprite(ready ? "ui/button_green" : "ui/button_blue"); }

// The player's own face is the sticker that they have chosen. All others get one by their number, the same on every device.
// Players with close numbers have different faces, because the server's neighbours have the first twenty numbers.
std::string AvatarOf(std::int64_t shortUid) {
    constexpr const char* kFaces[] = {"1", "2", "3",  "4", "5", "fb", "gp", "3", "4", "gp",
                                      "1", "2", "fb", "4", "2", "1",  "gp", "3", "4", "5"};
    const auto* data = shortUid == MyFarm().player.ShortUid ? DataStoreManager::Instance().Data() : nullptr;
    if (data) return "stickers/" + data->Avatar;
    return "stickers/" + std::string(kFaces[std::size_t(shortUid) % std::size(kFaces)]);
}

void EvenOutFonts(const std::vector<Label*>& labels) {
    float smallest = 1000;
    for (Label* label : labels) smallest = std::min(smallest, label->Layout().FontSize());
    for (Label* label : labels) {
        TextStyle style = label->Style();
        style.Size = smallest;
        style.MinSize = std::min(style.MinSize, smallest);
        label->SetStyle(style);
    }
}

void FitText(Label& label, float widest) {
    constexpr float kSpare = 2;  // pixels, against rounding errors
    const TextLayout& text = label.Layout();
    const Vec2 whole = text.PreferredSize(widest - kSpare);
    float width = whole.x + 1;
    for (Vec2 next = whole; next.y <= whole.y && next.x < width; next = text.PreferredSize(width - 1)) width = next.x;
    label.Host().GetOrAdd<LayoutElement>().Preferred.x = std::ceil(width) + kSpare;
    MarkLayout(label.Host());
}

void FadeStep(CanvasGroup& group, bool shown) {
    constexpr float kSeconds = 0.25f;
    const float step = Time::Delta() / kSeconds;
    group.Alpha = std::clamp(group.Alpha + (shown ? step : -step), 0.f, 1.f);
}

void ShowSign(Object& sign, bool shown) {
    sign.Need("Content").SetActive(shown);
    sign.GetOrAdd<LayoutElement>().Ignored = !shown;
    MarkLayout(sign);
}

bool IsPointerOverUIObject(Vec2 screenPoint) { return EventSystem::IsOverInterface(screenPoint); }

bool IsPointerOverUI(int index) {
    using Platform = Global::InputPlatform;
    Platform platform = Global::Instance() ? Global::Instance()->InpPlatform : Platform::Mouse;
    auto over = [](const Pointer& pointer) {
        return EventSystem::IsOverInterface(pointer.Id) || IsPointerOverUIObject(pointer.Position);
    };
    auto touches = Input::Touches();
    if (platform == Platform::WebMultitouch) return IsPointerOverUIObject(Input::MousePosition());
    if (index >= 0) return std::size_t(index) < touches.size() && over(touches[std::size_t(index)]);
    if (platform == Platform::Multitouch) return std::any_of(touches.begin(), touches.end(), over);
    return EventSystem::IsOverInterface(Pointer::kMouse) || IsPointerOverUIObject(Input::MousePosition());
}

void UseDialogBuyItem(const Consums& price, std::function<void(const Consums&)> ok, std::function<void()> cancel, Ticket ticket,
                      std::function<bool()> useful) {
    if (!BuyItemWindow) {
        if (cancel) cancel();
        return;
    }
    Consums missing;
    for (auto& [type, amount] : ProjectUtils::NeededConsumsArray(price)) missing.push_back({type, amount});
    const auto answer = [missing, ok = std::move(ok), cancel = std::move(cancel)](bool bought) {
        if (bought && ok) ok(missing);
        if (!bought && cancel) cancel();
    };
    BuyItemWindow(missing, answer, std::move(ticket), std::move(useful));
}

void PlayOneShot(std::string_view sound) {
    if (MainScreenSound) MainScreenSound(sound);
}

}  // namespace UIUtils
