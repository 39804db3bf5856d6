#include "game/farm/LogoPreview.h"

#include "engine/Input.h"
#include "engine/Tween.h"
#include "engine/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/farm/LoadingCanvas.h"
#include "game/net/Heartbeat.h"

LogoPreview& LogoPreview::Make() {
    Canvas& canvas = Canvas::Make("LogoCanvas");
    RectTransform& background = RectTransform::Make("Background", &canvas.Host());
    background.Fill();
    background.Host().Add<Image>();
    RectTransform::Make("Next", &canvas.Host()).Host().Add<Image>().SetAlpha(0);
    RectTransform& logo = RectTransform::Make("Logo", &canvas.Host());
    logo.Host().Add<Image>().SetSprite("logos/tarnwick");
    logo.Host().Get<Image>()->SetNativeSize();
    return canvas.Host().Add<LogoPreview>();
}

void LogoPreview::Awake() {
    WasTouched = false;
    Heartbeat::BeginSession();
}

void LogoPreview::Start() {
    Image& logo = Host().Need<Image>("Logo");
    logo.SetAlpha(0);
    auto fade = [&](float from, float to, float seconds) -> Tween& {
        return ValueTo(logo, from, to, seconds, [&logo](float alpha) { logo.SetAlpha(alpha); }).SetEase(Ease::Linear);
    };
    auto grow = [&](float to, float seconds) -> Tween& { return ScaleTo(logo.Host(), to, seconds).SetEase(Ease::Linear); };
    Sequence& sequence = Tweens::NewSequence(*this);
    sequence.Insert(0, fade(0, 1, 0.5f)).Insert(0, grow(1.05f, 0.5f));
    sequence.Insert(0.5f, grow(1.2f, 1.5f));
    sequence.Insert(2.5f, fade(1, 0, 0.5f));
    sequence.InsertCallback(3.7f, [] {});
    sequence.SetDelay(1).OnComplete([this] { StartRoutine(*this, SwitchToLoading()); });
}

void LogoPreview::Update() {
    if (!Input::MouseDown()) return;
    WasTouched = true;
    if (_leaves) return Tweens::Kill(Host().Need<Image>("Next"), true);
    Tweens::Kill(*this);
    StartRoutine(*this, SwitchToLoading());
}

Routine LogoPreview::SwitchToLoading() {
    _leaves = true;
    auto load = Scenes::LoadInBackground("Loading", false);
    Image &next = Host().Need<Image>("Next"), &logo = Host().Need<Image>("Logo");
    const float seconds = WasTouched ? 0.3f : 1.5f;
    ValueTo(logo, logo.Tint.a, 0, seconds, [&logo](float alpha) { logo.SetAlpha(alpha); });
    bool faded = false;
    // Fades from white to the picture with which the loading screen begins.
    LoadingCanvas::Cover(next, "story/loading");
    ValueTo(next, 0, 1, seconds, [&next](float alpha) { next.SetAlpha(alpha); }).OnComplete([&faded] { faded = true; });
    co_await Until([&] { return faded && load->Progress >= 0.9f; });
    load->AllowActivation = true;
}
