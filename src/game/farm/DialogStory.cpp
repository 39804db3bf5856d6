#include "game/farm/DialogStory.h"

#include <cmath>

#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/DataStoreManager.h"
#include "game/core/Global.h"
#include "game/core/LocalizeManager.h"
#include "game/farm/LoadingCanvas.h"

namespace {
constexpr int kPages = 5;
constexpr float kPageSeconds = 6, kGrowth = 0.2f;
constexpr float kDrift = 0.08f;  // a larger value would show the edge of the picture
}  // namespace

void DialogStory::Start() {
    CanvasGroup& group = *Get<CanvasGroup>();
    group.Alpha = 0;
    ValueTo(*this, 0, 1, 1, [&group](float alpha) { group.Alpha = alpha; }).SetEase(Ease::Linear).OnComplete([this] {
        _animFadeComplete = true;
    });
    Host().Need<Button>("ButtonPlay").OnClick.Listen(*this, [this] { ButtonPlay_Click(); });
    Host().Need<Button>("StoryPicture").OnClick.Listen(*this, [this] { _timer = float(_page) * kPageSeconds + 0.001f; });
    Host().Parent()->Need("Information").SetActive(false);  // hides the version while the story is told
    ShowPage(1);
}

void DialogStory::ShowPage(int page) {
    _page = page;
    Host().Need<Label>("StoryText").SetText(LocalizeManager::Get("story." + std::to_string(page)));
    Host().Need("ButtonPlay").Need<Label>("Text").SetKey(page < kPages ? "story.leave" : "story.skip");
    const std::string picture = "story/story_" + std::to_string(page);
    Host().Need("StoryPicture").SetActive(page < kPages);
    Host().Need("StoryBg").SetActive(page < kPages);  // behind the last page is the picture of the loading screen
    if (page == kPages) return;
    Image& image = Host().Need<Image>("StoryImage");
    LoadingCanvas::Cover(image, picture, 0);  // 0: the people are at the lower edge, right above the text
    image.Host().SetScale(1);
}

void DialogStory::Update() {
    if (_isPaused || !_animFadeComplete) return;
    _timer += Time::Delta();
    if (Global::Instance()->IsLoadingFinish) Host().Need("ButtonPlay").SetActive(true);
    const int page = std::max(1, int(std::ceil(_timer / kPageSeconds)));
    if (page > kPages) return ButtonPlay_Click();
    if (page != _page) ShowPage(page);
    if (page == kPages) return;

    // Every picture grows slowly, and the first two also move sideways.
    const float share = Time::Delta() / kPageSeconds, step = kGrowth * share, drift = kDrift * share;
    RectTransform& image = *Host().Need("StoryImage").Rect;
    image.Host().SetScale(image.Host().Scale() + Vec2{step, step});
    if (page <= 2) image.SetPivot(image.Pivot() + Vec2{page == 1 ? -drift : drift, 0});
}

void DialogStory::ButtonPlay_Click() {
    Global::Instance()->IsStoryFinish = true;
    auto& store = DataStoreManager::Instance();
    store.Options().IsStoryShowed = true;
    store.OptionsSave();
    Host().SetActive(false);
    Host().Parent()->Need("Information").SetActive(true);
    Host().Parent()->Get<LoadingCanvas>()->ShowLogoProgress();
}
