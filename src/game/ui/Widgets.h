#pragma once

#include "engine/Names.h"
#include "engine/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Templates.h"

class Dialog;
class Panel;

// Small components that templates put on their objects.

// Makes a button shrink while it is pressed, and grow under the mouse. It scales the first child.
class AnimationButton final : public Component,
                              public IPointerDown,
                              public IPointerUp,
                              public IPointerEnter,
                              public IPointerExit {
 public:
    void Awake() override;
    void OnDisable() override;
    void OnPointerDown(PointerEvent&) override;
    void OnPointerUp(PointerEvent&) override;
    void OnPointerEnter(PointerEvent&) override;
    void OnPointerExit(PointerEvent&) override;

 private:
    bool IsActive() const;  // not grey
    void ScaleTo(float scale);
    Ref<UIEffect> _controllingEffect;
    Ref<Object> _content;
    bool _pushed = false;
};

// Closes the window it belongs to.
class ButtonClose final : public Component, public IPointerClick {
 public:
    void Start() override;
    void Update() override;  // grey while the dialog has to stay
    void OnPointerClick(PointerEvent&) override { Close(); }
    void Close();

 private:
    Ref<Dialog> _dialog;
    Ref<Panel> _panel;
};

// Ends the program. It appears only after a while, for players whose start takes too long.
class ButtonExit final : public Component, public IPointerClick, public IFromTemplate {
 public:
    void Read(const Attributes& attributes) override { _showDelay = attributes.Number("showDelay", 120); }
    void Start() override;
    void OnPointerClick(PointerEvent&) override;

 private:
    Ref<Object> _content;
    float _showDelay = 120;
};

// Fades in, blinks for a while and fades out.
class ShowHideBlinkElement final : public Component {
 public:
    void Init(float hideTime);  // seconds, at least 1
    void Show();
    void Hide();
    void Close();  // at once
    void Awake() override;

 private:
    Ref<Image> BlinkImage;
    Ref<CanvasGroup> _canvasGroup;
    Ref<Tween> _tweenBlink;
    float _hideTime = 1;
};

// Fades in for a moment each time it is activated.
class ShowHideElement final : public Component {
 public:
    void Show();
    void Hide();
    void Awake() override;
    void OnEnable() override;

 private:
    Ref<CanvasGroup> _canvasGroup;
};

// Plays the sound of a button when it is pressed.
class ClickSound final : public Component, public IPointerDown {
 public:
    void OnPointerDown(PointerEvent&) override;
};

// Grows while it is pressed.
class ClickEffect final : public Component, public IPointerDown, public IPointerUp {
 public:
    void OnPointerDown(PointerEvent&) override { Body().SetScale(1.2f); }
    void OnPointerUp(PointerEvent&) override { Body().SetScale(1); }

 private:
    Object& Body() const;
};

// Fades its picture out when it starts.
class FadeBlack final : public Component {
 public:
    void Start() override;
};

// Fades its content in when it starts.
class FadedContent final : public Component {
 public:
    void Start() override;
};

// Covers the whole screen with its picture, whatever the screen's shape, without distorting it.
class PreviewBgScale final : public Component {
 public:
    void Start() override { Update(); }
    void Update() override;

 private:
    int _screenWidth = 0, _screenHeight = 0;
};

// The image "Dark" covers the part of a slider up to its value, "Light" the rest.
class SliderDarkLight final : public Component {
 public:
    void Awake() override;
};

// A sprite of the map that glows and dims.
class SpriteBlink final : public Component {
 public:
    void OnEnable() override;
    void OnDisable() override;

 private:
    Ref<Tween> _tween;
};

// The glow behind something that is ready: it turns, and fades in and out.
class SlotBlink final : public Component {
 public:
    void OnEnable() override;
    void OnDisable() override;
};

// Sets the colours of its label: face="#..." underline="#..." shadow="#...".
class TextColorizer final : public Component, public IFromTemplate {
 public:
    void Read(const Attributes& attributes) override;
    void Start() override;

 private:
    Color _face, _underline, _shadow;
};

// Shows the icon of a resource: id="ruby".
class UIConsumIcon final : public Component, public IFromTemplate {
 public:
    std::string Id;

    void Read(const Attributes& attributes) override { Id = attributes.Text("id"); }
    void Awake() override;
    void OnEnable() override;
};

// Keeps the content of a window from growing too wide on a wide screen.
class DialogMaxSize final : public Component, public IFromTemplate {
 public:
    void SetMaxPixelWidth(int width) { _maxPixelWidth = width; }
    void Read(const Attributes& attributes) override;
    void Awake() override;
    void OnEnable() override { RefreshSize(); }
    void OnDisable() override { RefreshSize(); }
    void Update() override;

 private:
    void RefreshSize();
    Ref<RectTransform> _content;
    bool _byRatio = true;
    float _maxRatio = 1.5f;
    int _maxPixelWidth = 1000;
    Vec2 _screen;
    float _lastMaxRatio = 0;
    int _lastMaxPixelWidth = 0;
};
