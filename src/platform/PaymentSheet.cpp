#include "platform/PaymentSheet.h"

#include <optional>

#include "base/Json.h"
#include "engine/Files.h"
#include "engine/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Templates.h"

namespace {

constexpr int kAboveAll = 2100;  // of the canvases

struct Plan {
    std::optional<bool> Pays;

    friend void Describe(auto& f, Plan& r) { f("pays", r.Pays); }
};

}  // namespace

void AskToPay(const AppStore::Article& article, std::function<void(bool)> answer) {
    Plan plan;
    if (const auto text = Files::Read(Files::Data("store.json")); text && FromJson(*text, plan) && plan.Pays)
        return answer(*plan.Pays);
    Object& canvas = Canvas::Make("Store", kAboveAll).Host();
    Object* sheet = Templates::Make("PaymentSheet", &canvas);
    if (!sheet) return answer(false);
    sheet->Need<Label>("Article").SetKey(article.Title);
    sheet->Need<Label>("Price").SetText(article.PriceText);
    Object& card = sheet->Need("Card");
    const Vec2 place = card.Position().xy();
    card.SetPosition({place.x, place.y - 400, 0});
    MoveTo(card, place, 0.3f).SetEase(Ease::OutCubic);
    for (const bool pays : {true, false})
        sheet->Need<Button>(pays ? "ButtonPay" : "ButtonCancel").OnClick.Listen(*sheet, [&canvas, answer, pays] {
            const auto tell = answer;
            canvas.Destroy();
            tell(pays);
        });
}
