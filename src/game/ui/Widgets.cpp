#include "game/ui/Widgets.h"

#include "base/Log.h"
#include "engine/App.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "game/core/Factory.h"
#include "game/core/Inventory.h"
#include "game/ui/Dialog.h"
#include "game/ui/Panel.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"

namespace {
constexpr float kMinScale = 0.85f, kHoverScale = 1.1f, kScaleTime = 0.1f;

TweenOf<float>& FadeTo(Component& owner, CanvasGroup& group, float from, float to, float seconds) {
    return ValueTo(owner, from, to, seconds, [group = Ref(group)](float alpha) {
        if (group) group->Alpha = std::clamp(alpha, 0.f, 1.f);
    });
}
}  // namespace

// ---- buttons -------------------------------------------------------------------------------------

void AnimationButton::Awake() {
    if (!Host().Children().empty()) _content = Host().Children().front();
    _controllingEffect = Get<UIEffect>();
    if (!Get<Graphic>())
        LogLine(LogLevel::Warning, "Can't find EmptyGraphic [" + UIUtils::GetHierarchyPath(Host(), Host()) + "]");
}

bool AnimationButton::IsActive() const { return !_controllingEffect || _controllingEffect->Factor == 0; }

void AnimationButton::ScaleTo(float scale) {
    Tweens::Kill(*this);
    if (!_content || _content->Scale().x == scale) return;
    ValueTo(*this, _content->Scale().x, scale, kScaleTime, [this](float now) {
        if (_content) _content->SetScale(now);
    });
}

void AnimationButton::OnDisable() {
    _pushed = false;
    Tweens::Kill(*this);
    if (_content) _content->SetScale(1);
}

void AnimationButton::OnPointerDown(PointerEvent&) {
    if (!IsActive() || _pushed) return;
    _pushed = true;
    ScaleTo(kMinScale);
    UIUtils::PlayOneShot("ui_click");
}

// OnPointerUp and OnPointerExit also reset a button that has been disabled during the press.
void AnimationButton::OnPointerUp(PointerEvent&) {
    _pushed = false;
    ScaleTo(1);
}

void AnimationButton::OnPointerExit(PointerEvent&) { ScaleTo(1); }

void AnimationButton::OnPointerEnter(PointerEvent&) {
    if (IsActive()) ScaleTo(_pushed ? kMinScale : kHoverScale);
}

void ClickSound::OnPointerDown(PointerEvent&) { UIUtils::PlayOneShot("ui_click"); }

void ButtonClose::Start() {
    _dialog = GetInParents<Dialog>();
    _panel = GetInParents<Panel>();
}

void ButtonClose::Update() {
    if (_dialog) Host().Get<UIEffect>()->Factor = _dialog->MayClose() ? 0 : 1;
}

void ButtonClose::Close() {
    if (_dialog) _dialog->Leave();
    if (_panel) _panel->Close();
}

void ButtonExit::Start() {
    _content = Host().Children().empty() ? nullptr : Host().Children().front();
    if (!_content) return;
    _content->SetActive(false);
    Invoke("Show", _showDelay, [this] {
        if (_content) _content->SetActive(true);
    });
}

void ButtonExit::OnPointerClick(PointerEvent&) {
    if (_content && _content->ActiveSelf()) App::Quit();
}

Object& ClickEffect::Body() const {
    Object* body = Host().Find("Body");
    return body ? *body : Host();
}

// ---- elements that appear for a while ------------------------------------------------------------------

void ShowHideBlinkElement::Awake() {
    _canvasGroup = &Host().GetOrAdd<CanvasGroup>();
    if (Object* image = Host().Find("BlinkImage")) BlinkImage = image->Get<Image>();
    if (!BlinkImage) return;
    BlinkImage->Tint = {1, 1, 1, 0};
    _tweenBlink = &ValueTo(*this, 0, 0.7f, 0.5f,
                           [this](float alpha) {
                               if (BlinkImage) BlinkImage->SetAlpha(std::clamp(alpha, 0.f, 1.f));
                           })
                       .SetEase(Ease::InOutBack)
                       .SetLoops(-1, LoopType::Yoyo)
                       .Keep();
    _tweenBlink->Pause();
}

void ShowHideBlinkElement::Init(float hideTime) {
    Host().SetActive(true);
    _hideTime = std::max(hideTime, 1.f);
    if (_tweenBlink) _tweenBlink->Restart();
    Show();
}

void ShowHideBlinkElement::Show() {
    CancelInvokes();
    FadeTo(*this, *_canvasGroup, 0, 1, 0.5f).SetEase(Ease::OutBack);
    Invoke("Hide", _hideTime - 1, [this] { Hide(); });
}

void ShowHideBlinkElement::Hide() {
    CancelInvokes();
    FadeTo(*this, *_canvasGroup, 1, 0, 0.5f).SetEase(Ease::InBack).OnComplete([this] {
        if (_tweenBlink) _tweenBlink->Rewind();
        Host().SetActive(false);
    });
}

void ShowHideBlinkElement::Close() {
    CancelInvokes();
    Host().SetActive(false);
}

void ShowHideElement::Awake() { _canvasGroup = &Host().GetOrAdd<CanvasGroup>(); }

void ShowHideElement::OnEnable() {
    Invoke("Show", 0.35f, [this] { Show(); });
}

void ShowHideElement::Show() {
    CancelInvokes();
    FadeTo(*this, *_canvasGroup, 0, 1, 0.5f).SetEase(Ease::OutBack);
    Invoke("Hide", 1.5f, [this] { Hide(); });
}

void ShowHideElement::Hide() { FadeTo(*this, *_canvasGroup, 1, 0, 0.5f).SetEase(Ease::InBack); }

void FadeBlack::Start() {
    if (Image* image = Get<Image>())
        ValueTo(*this, image->Tint.a, 0, 2, [image = Ref(image)](float alpha) {
            if (image) image->SetAlpha(alpha);
        });
}

void FadedContent::Start() {
    CanvasGroup& group = Host().GetOrAdd<CanvasGroup>();
    group.Alpha = 0;
    FadeTo(*this, group, 0, 1, 1.5f);
}

// ---- pictures, sliders, texts -------------------------------------------------------------------------

void PreviewBgScale::Update() {
    if (Screen::Width() == _screenWidth && Screen::Height() == _screenHeight) return;
    _screenWidth = Screen::Width();
    _screenHeight = Screen::Height();
    Image* image = Get<Image>();
    RectTransform* rect = Host().Rect;
    if (!image || !image->Sprite() || !rect->Parent() || _screenHeight == 0) return;
    Vec2 size = image->Sprite().Size(), screen = rect->Parent()->Size();
    float scale = std::max(screen.x / size.x, screen.y / size.y);
    rect->Set({0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {0, 0}, size * scale);
}

void SliderDarkLight::Awake() {
    auto* slider = Get<Slider>();
    Object *dark = Host().Find("Dark"), *light = Host().Find("Light");
    if (!slider || !dark || !light) return;
    slider->OnValueChanged.Listen(*this, [dark = Ref(dark->Get<Image>()), light = Ref(light->Get<Image>())](float value) {
        if (dark) dark->Fill.amount = value;
        if (light) light->Fill.amount = 1 - value;
    });
}

void SpriteBlink::OnEnable() {
    auto* renderer = Get<SpriteRenderer>();
    if (!renderer) return;
    _tween = &ValueTo(*this, renderer->Tint().a, 0.7f, 1,
                      [renderer = Ref(renderer)](float alpha) {
                          if (renderer) renderer->SetAlpha(alpha);
                      })
                  .SetEase(Ease::Linear)
                  .SetLoops(-1, LoopType::Yoyo);
}

void SpriteBlink::OnDisable() {
    if (!_tween) return;
    _tween->Rewind();
    _tween->Kill();
}

void SlotBlink::OnEnable() {
    constexpr float kDegreesASecond = 10, kFade = 2;
    for (Object* glow : Host().Children()) TurnTo(*glow, 360, 360 / kDegreesASecond).SetEase(Ease::Linear).SetLoops(-1);
    FadeTo(*this, Host().GetOrAdd<CanvasGroup>(), 0, 1, kFade).SetEase(Ease::InOutQuint).SetLoops(-1, LoopType::Yoyo);
}

void SlotBlink::OnDisable() {
    for (Object* glow : Host().Children()) {
        Tweens::Kill(*glow);
        glow->SetTurn(0);
    }
    Tweens::Kill(*this);
}

void TextColorizer::Read(const Attributes& attributes) {
    _face = attributes.Colour("face");
    _underline = attributes.Colour("underline", {0, 0, 0, 1});
    _shadow = attributes.Colour("shadow", {0, 0, 0, 0.4f});
}

void TextColorizer::Start() {
    if (Label* label = Get<Label>()) UIUtils::SetColor(*label, {"", _face, _underline, _shadow});
}

void UIConsumIcon::Awake() {
    if (Image* image = Get<Image>()) image->KeepAspect = true;
}

void UIConsumIcon::OnEnable() {
    Image* image = Get<Image>();
    if (image && !image->Sprite())
        if (Sprite icon = Objects::Factory::Instance().GetIcon(Id)) image->SetSprite(icon);
}

void DialogMaxSize::Read(const Attributes& attributes) {
    _maxRatio = attributes.Number("maxRatio", _maxRatio);
    _byRatio = !attributes.Find("maxWidth");
    _maxPixelWidth = int(attributes.Number("maxWidth", 1000));
}

void DialogMaxSize::Awake() {
    if (Object* content = Host().Find("Content")) _content = content->Rect;
}

void DialogMaxSize::Update() {
    Vec2 screen{float(Screen::Width()), float(Screen::Height())};
    if (screen == _screen && _maxRatio == _lastMaxRatio && _maxPixelWidth == _lastMaxPixelWidth) return;
    _screen = screen;
    _lastMaxRatio = _maxRatio;
    _lastMaxPixelWidth = _maxPixelWidth;
    RefreshSize();
}

void DialogMaxSize::RefreshSize() {
    Canvas* canvas = GetInParents<Canvas>();
    if (!_content || !canvas) return;
    float width = _byRatio ? _maxRatio * Canvas::kReference.y : float(_maxPixelWidth);
    float aspect = _screen.y > 0 ? _screen.x / _screen.y : 0;
    bool limits = _byRatio ? aspect > _maxRatio : canvas->Host().Rect->Width() > width;
    Vec2 low = _content->OffsetMin(), high = _content->OffsetMax();
    if (limits) {
        _content->SetAnchors({0.5f, 0}, {0.5f, 1});
        _content->SetOffsets({-width / 2, low.y}, {width / 2, high.y});
    } else {
        _content->SetAnchors({0, 0}, {1, 1});
        _content->SetOffsets({0, low.y}, {0, high.y});
    }
}

template Component& AddNamed<AnimationButton>(Object&);
template Component& AddNamed<ButtonClose>(Object&);
template Component& AddNamed<ButtonExit>(Object&);
template Component& AddNamed<ClickEffect>(Object&);
template Component& AddNamed<ClickSound>(Object&);
template Component& AddNamed<DialogMaxSize>(Object&);
template Component& AddNamed<FadeBlack>(Object&);
template Component& AddNamed<FadedContent>(Object&);
template Component& AddNamed<PreviewBgScale>(Object&);
template Component& AddNamed<ShowHideBlinkElement>(Object&);
template Component& AddNamed<ShowHideElement>(Object&);
template Component& AddNamed<SliderDarkLight>(Object&);
template Component& AddNamed<SlotBlink>(Object&);
template Component& AddNamed<TextColorizer>(Object&);
template Component& AddNamed<UIConsumIcon>(Object&);
