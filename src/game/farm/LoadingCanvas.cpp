#include "game/farm/LoadingCanvas.h"

#include <algorithm>
#include <cmath>

#include "base/Fault.h"
#include "engine/App.h"
#include "engine/Routine.h"
#include "engine/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Templates.h"
#include "game/core/DataStoreManager.h"
#include "game/core/Global.h"
#include "game/core/LocalizeManager.h"
#include "game/farm/DialogStory.h"

LoadingCanvas& LoadingCanvas::Make() {
    Canvas& canvas = Canvas::Make("LoadingCanvas");
    Object* screen = Templates::Make("Loading", &canvas.Host());
    Assert(screen, "the loading screen has a template");
    return screen->Add<LoadingCanvas>();
}

void LoadingCanvas::Start() {
    FitMargins();
    App::Resized.Listen(*this, [this] { FitMargins(); });
    LocalizeManager::Instance().OnLanguageChange.Listen(*this, [this](ELanguage language) { ShowLogo(language); });
    ShowLogo(LocalizeManager::Instance().CurrentLanguage());
    ShowProgress(Global::Instance()->IsLoggedIn);
    SetProgress(0);
    Cover(Host().Need<Image>("Background"), "story/loading");
    auto& panel = Host().Need<CanvasGroup>("PanelLogoProgress");
    panel.Alpha = 0;
    panel.Together = false;  // the title and the bar stand so far apart that one picture of both would fill the screen
    if (DataStoreManager::Instance().Options().IsStoryShowed) return ShowLogoProgress();
    Host().Need("Story").SetActive(true);
    Host().Need("Story").Add<DialogStory>();
}

void LoadingCanvas::Cover(Image& image, const std::string& sprite, float keep) {
    image.SetSprite(sprite);
    image.Host().SetActive(true);
    const auto fit = [&image, keep] {
        const Vec2 screen = image.Host().Parent()->Rect->Size(), size = image.Sprite().Size();
        const float scale = std::max(screen.x / size.x, screen.y / size.y);
        image.Rect().Set({0.5f, keep}, {0.5f, keep}, {0.5f, keep}, {0, 0}, size * scale);
    };
    fit();
    App::Resized.Forget(image);  // forgets the picture before
    App::Resized.Listen(image, fit);
}

void LoadingCanvas::FitMargins() {
    const Vec2 screen = Host().Rect->Size();
    const float margin = 50 + 200 * std::clamp(screen.x / std::max(1.f, screen.y) - 0.6f, 0.f, 1.f);
    RectTransform& panel = *Host().Need("PanelProgress").Rect;
    panel.SetOffsets({margin, panel.OffsetMin().y}, {-margin, panel.OffsetMax().y});
}

void LoadingCanvas::ShowLogo(ELanguage language) {
    const bool russian = language == ELanguage::RU;
    for (const auto& [name, shown] : {std::pair("LogoRU", russian), std::pair("LogoEN", !russian)}) {
        Image& logo = Host().Need<Image>(name);
        Object& object = logo.Host();
        Tweens::Kill(logo);
        if (!shown && !object.ActiveSelf()) continue;
        const float before = object.ActiveSelf() ? 1 : 0;
        object.SetActive(true);
        ValueTo(logo, before, shown ? 1 : 0, 0.3f, [&logo](float alpha) { logo.SetAlpha(alpha); }).OnComplete([&object, shown] {
            object.SetActive(shown);
        });
    }
}

void LoadingCanvas::SetText(const std::string& text, Tone tone) {
    Label& label = Host().Need<Label>("LoadingText");
    label.SetText(text);
    label.SetColors(tone == Tone::Error ? "priceBad" : "whiteDefault");
}

void LoadingCanvas::SetProgress(float share) {
    RectTransform& fill = *Host().Need("Fill").Rect;
    fill.Set({0, 0}, {share, 1}, {0, 0.5f}, {0, 0}, {0, 0});
    fill.Host().SetActive(share > 0.02f);  // if it were narrower than its round ends, it would look broken
}

void LoadingCanvas::ShowLogoProgress() {
    CanvasGroup& group = Host().Need<CanvasGroup>("PanelLogoProgress");
    ValueTo(group, 0, 1, 0.3f, [&group](float alpha) { group.Alpha = alpha; });
}

void LoadingCanvas::ShowProgress(bool shown) { Host().Need("PanelProgress").SetActive(shown); }
