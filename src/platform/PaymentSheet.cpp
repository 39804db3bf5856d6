#include "platform/PaymentSheet.h"

#include <optional>

#include "base/Json.h"
#include "engine/Files.h"
#include "engine/Input.h"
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

class Sheet final : public Component {
 public:
    static inline Ref<Sheet> Shown;

    explicit Sheet(std::function<void(bool)> answer) : _answer(std::move(answer)) {}

    void Awake() override {
        Shown = this;
        Host().Need<Button>("ButtonPay").OnClick.Listen(*this, [this] { Answer(true); });
        Host().Need<Button>("ButtonCancel").OnClick.Listen(*this, [this] { Answer(false); });
        Object& card = Host().Need("Card");
        const Vec2 place = card.Position().xy();
        card.SetPosition({place.x, place.y - 400, 0});
        MoveTo(card, place, 0.3f).SetEase(Ease::OutCubic);
    }
    void Update() override {
        if (Input::KeyDown(Key::Escape)) Answer(false);
    }

 private:
    void Answer(bool pays) {
        if (!_answer) return;
        const auto answer = std::exchange(_answer, nullptr);
        Host().Parent()->Destroy();
        answer(pays);
    }
    std::function<void(bool)> _answer;
};

}  // namespace

void AskToPay(const AppStore::Article& article, std::function<void(bool)> answer) {
    Plan plan;
    if (const auto text = Files::Read(Files::Data("store.json")); text && FromJson(*text, plan) && plan.Pays)
        return answer(*plan.Pays);
    Object* sheet = Templates::Make("PaymentSheet", &Canvas::Make("Store", kAboveAll).Host());
    if (!sheet) return answer(false);
    sheet->Need<Label>("Article").SetKey(article.Title);
    sheet->Need<Label>("Price").SetText(article.PriceText);
    sheet->Add<Sheet>(std::move(answer));
}

bool IsAskedToPay() { return bool(Sheet::Shown); }
