#include "platform/Adverts.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "base/Clock.h"
#include "base/Json.h"
#include "engine/Files.h"
#include "engine/Input.h"
#include "engine/Routine.h"
#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Templates.h"
#include "platform/EventFile.h"

namespace {

constexpr int kAboveAll = 2000;  // order of the canvas
const Adverts::Payment kPayment{"valley", 12000, "USD"};

struct Plan {
    std::string Plays = "film";
    double Seconds = 5;

    friend void Describe(auto& f, Plan& r) { f("plays", r.Plays)("seconds", r.Seconds); }
};

// The content of adverts.json. Reads the file at most once a second, because IsReady is called very often.
const Plan& ThePlan() {
    static Plan plan;
    static double readAt = -1;
    const double now = ClockSeconds();
    if (readAt >= 0 && std::abs(now - readAt) < 1) return plan;
    readAt = now;
    plan = {};
    if (const auto text = Files::Read(Files::Data("adverts.json")); text && !FromJson(*text, plan)) plan = {};
    return plan;
}

std::map<std::string, std::int64_t, std::less<>> preloaded;  // how many adverts are ready, by unit
int shown = 0;

// Shows one of the scenes in the template: in each, somebody from the valley has something to say.
class Film final : public Component {
 public:
    static inline Ref<Film> Running;

    Film(float seconds, float closesAfter, std::function<void(Adverts::End)> ended)
        : _seconds(seconds), _closesAfter(closesAfter), _ended(std::move(ended)) {}

    void Awake() override {
        Running = this;
        const auto& scenes = Host().Need("Scenes").Children();
        Object& scene = *scenes[std::size_t(shown++) % scenes.size()];
        scene.SetActive(true);
        float delay = 0.4f;
        for (Object* goods : scene.Need("Goods").Children())
            ScaleTo(*goods, 1, 0.5f).From(Vec2{}).SetEase(Ease::OutBack).SetDelay(std::exchange(delay, delay + 0.5f));
        Host().Need<Button>("CloseAdvert").OnClick.Listen(*this, [this] { End(Adverts::End::Closed); });
    }
    void Update() override {
        _time += Time::UnscaledDelta();
        const float left = std::max(_seconds - _time, 0.f);
        Host().Need<Image>("Left").Fill.amount = left / _seconds;
        Host().Need<Label>("Countdown").SetText(std::to_string(int(std::ceil(left))));
        if (Input::KeyDown(Key::Escape) || _time >= _closesAfter) return End(Adverts::End::Closed);
        if (left <= 0) End(Adverts::End::Watched);
    }

 private:
    void End(Adverts::End end) {
        if (!_ended) return;
        const auto ended = std::exchange(_ended, nullptr);
        Host().Parent()->Destroy();
        ended(end);
    }

    float _seconds, _closesAfter, _time = 0;
    std::function<void(Adverts::End)> _ended;
};

Routine Play(std::string unit, Plan plan, Adverts::Show show) {
    co_await NextFrame();
    const auto end = [unit, ended = show.Ended](Adverts::End end) {
        constexpr const char* kNames[] = {"watched ", "closed ", "failed "};
        WriteEvent("adverts", kNames[int(end)] + unit);
        ended(end);
    };
    Object* film = plan.Plays == "error" ? nullptr : Templates::Make("Advert", &Canvas::Make("Advert", kAboveAll).Host());
    if (!film) {
        end(Adverts::End::Failed);
        co_return;
    }
    film->Parent()->KeepAcrossScenes();
    show.Paid(kPayment);
    const float seconds = float(std::max(plan.Seconds, 0.1));
    film->Add<Film>(seconds, plan.Plays == "closed" ? std::min(1.f, seconds / 2) : seconds * 2, end);
}

}  // namespace

void Adverts::Preload(const std::string& unit, std::int64_t count) {
    preloaded[unit] = count;
    WriteEvent("adverts", "preload " + unit + " " + std::to_string(count));
}

bool Adverts::IsReady(const std::string& unit) { return preloaded.contains(unit) && ThePlan().Plays != "nothing"; }
bool Adverts::IsOnScreen() { return bool(Film::Running); }

bool Adverts::TryShow(Owner& owner, const std::string& unit, Show show) {
    if (!IsReady(unit) || IsOnScreen()) return false;
    WriteEvent("adverts", "show " + unit);
    StartRoutine(owner, Play(unit, ThePlan(), std::move(show)));
    return true;
}
