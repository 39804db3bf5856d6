#include "game/farm/DialogStory.h"

#include <cmath>

#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/Global.h"
#include "game/core/LocalizeManager.h"
#include "game/data/DataStoreManager.h"

namespace {
constexpr int kPages = 5;
constexpr float kPageSeconds = 6, kGrowth = 0.2f;
}  // namespace

void DialogStory::Start() {
    CanvasGroup& group = *Get<CanvasGroup>();
    ValueTo(*this, 0, 1, 1, [&group](float alpha) { group.Alpha = alpha; }).SetEase(Ease::Linear).OnComplete([this] { _animFadeComplete = true; });
    Host().Need<Button>("ButtonPlay").OnClick.Listen(*this, [this] { ButtonPlay_Click(); });
    ShowPage(1);
}

void DialogStory::ShowPage(int page) {
    _page = page;
    Host().Need<Label>("StoryText").SetText(LocalizeManager::Get("story." + std::to_string(page)));
    const std::string picture = "story/story_" + std::to_string(page);
    const bool shown = page < kPages && Sprites::Has(picture);
    Host().Need("StoryPicture").SetActive(shown);
    if (!shown) return;
    Image& image = Host().Need<Image>("StoryImage");
    image.SetSprite(picture);
    image.Host().SetScale(1);
    image.Rect().SetPivot({0.5f, 0.5f});
}

void DialogStory::Update() {
    if (_isLoginProcess || !_animFadeComplete) return;
    _timer += Time::Delta();
    if (Global::Instance()->IsLoadingFinish) Host().Need("ButtonPlay").SetActive(true);
    const int page = std::max(1, int(std::ceil(_timer / kPageSeconds)));
    if (page > kPages) return ButtonPlay_Click();
    if (page != _page) ShowPage(page);
    if (page == kPages) return;

    // The picture comes nearer, and the first two also drift.
    const float step = kGrowth * Time::Delta() / kPageSeconds;
    RectTransform& image = *Host().Need("StoryImage").Rect;
    image.Host().SetScale(image.Host().Scale() + Vec2{step, step});
    if (page <= 2) image.SetPivot(image.Pivot() + Vec2{page == 1 ? -step : step, 0});
}

void DialogStory::ButtonPlay_Click() {
    Global::Instance()->IsStoryFinish = true;
    auto& store = DataStoreManager::Instance();
    store.Options().IsStoryShowed = true;
    store.OptionsSave();
    Host().SetActive(false);
    Host().Parent()->Need<CanvasGroup>("PanelLogoProgress").Alpha = 1;
}
