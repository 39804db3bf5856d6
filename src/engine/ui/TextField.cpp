#include "engine/ui/TextField.h"

#include "engine/Time.h"

inline namespace Engine {

namespace {
Ref<TextField> current;

std::u32string Letters(std::string_view text) {
    std::u32string letters;
    for (std::size_t i = 0; i < text.size();) {
        auto first = static_cast<unsigned char>(text[i]);
        int length = first < 0x80 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
        char32_t letter = length == 1 ? first : first & (0xFF >> (length + 1));
        for (int k = 1; k < length && i + std::size_t(k) < text.size(); ++k)
            letter = letter << 6 | (static_cast<unsigned char>(text[i + std::size_t(k)]) & 0x3F);
        letters += letter;
        i += std::size_t(length);
    }
    return letters;
}

std::string Utf8(const std::u32string& letters) {
    std::string text;
    for (char32_t c : letters) {
        if (c < 0x80)
            text += char(c);
        else if (c < 0x800)
            text += {char(0xC0 | c >> 6), char(0x80 | (c & 0x3F))};
        else if (c < 0x10000)
            text += {char(0xE0 | c >> 12), char(0x80 | (c >> 6 & 0x3F)), char(0x80 | (c & 0x3F))};
        else
            text += {char(0xF0 | c >> 18), char(0x80 | (c >> 12 & 0x3F)), char(0x80 | (c >> 6 & 0x3F)), char(0x80 | (c & 0x3F))};
    }
    return text;
}
}  // namespace

TextField* TextField::Current() { return current.Get(); }

void TextField::Awake() {
    _label = Host().Need<Label>("Text");
    TextStyle style = _label->Style();
    style.Tags = false;  // what a player types is never markup
    style.Wrap = false;
    _label->SetStyle(style);
    _placeholder = Host().Find("Placeholder");
    _caretLine = Host().Find("Caret");
}

void TextField::SetText(std::string_view text, bool notify) {
    if (text == _text) return;
    _letters = Letters(text);
    if (Limit > 0 && int(_letters.size()) > Limit) _letters.resize(std::size_t(Limit));
    _text = Utf8(_letters);
    _caret = int(_letters.size());
    Show();
    if (notify) OnValueChanged(_text);
}

void TextField::Focus() {
    if (Focused() || !MayUse()) return;
    if (current) current->Unfocus();
    current = this;
    Input::WantText(true);
    Show();
}

void TextField::Unfocus() {
    if (!Focused()) return;
    current = nullptr;
    Input::WantText(false);
    Show();
}

void TextField::Put(std::u32string letters, int caret) {
    _letters = std::move(letters);
    _caret = caret;
    _text = Utf8(_letters);
    Show();
    OnValueChanged(_text);
}

void TextField::Type(std::string_view text) {
    std::u32string letters = _letters;
    int caret = _caret;
    for (char32_t letter : Letters(text)) {
        if (letter < 32 || (Accepts && !Accepts(letter)) || (Limit > 0 && int(letters.size()) >= Limit)) continue;
        letters.insert(letters.begin() + caret++, letter);
    }
    if (letters.size() != _letters.size()) Put(std::move(letters), caret);
}

void TextField::PressKey(Key key) {
    auto letters = _letters;
    int caret = _caret, end = int(letters.size());
    switch (key) {
        case Key::Enter: {
            Unfocus();
            std::string text = _text;
            OnSubmit(text);
            return;
        }
        case Key::Escape: Unfocus(); return;
        case Key::Left: _caret = std::max(0, caret - 1); break;
        case Key::Right: _caret = std::min(end, caret + 1); break;
        case Key::Home: _caret = 0; break;
        case Key::End: _caret = end; break;
        case Key::Backspace:
            if (caret > 0) letters.erase(letters.begin() + caret - 1), Put(std::move(letters), caret - 1);
            break;
        case Key::Delete:
            if (caret < end) letters.erase(letters.begin() + caret), Put(std::move(letters), caret);
            break;
        default: return;
    }
    Show();
}

void TextField::Update() {
    if (!Focused()) return;
    for (Key key : Input::TypedKeys())
        if (Focused()) PressKey(key);
    if (Focused() && !Input::Text().empty()) Type(Input::Text());
    _blink += Time::UnscaledDelta();
    if (_caretLine) _caretLine->SetActive(Focused() && std::fmod(_blink, 1.f) < 0.5f);
    for (const Pointer& pointer : Input::Pointers())
        if (pointer.Pressed && !Host().Rect->Covers(pointer.Position)) Unfocus();
}

void TextField::OnPointerClick(PointerEvent& event) {
    Focus();
    if (!Focused() || !_label) return;
    ::Rect own = _label->Rect().Local();
    _caret =
        std::min(int(_letters.size()), _label->Layout().LetterAt(_label->Rect().ToLocal(event.Position) - Vec2{own.x, own.y}));
    Show();
}

void TextField::Show() {
    if (!_label) return;
    _label->SetText(_text);
    if (_placeholder) _placeholder->SetActive(_text.empty() && !Focused());
    if (!_caretLine) return;
    _blink = 0;
    _caretLine->SetActive(Focused());
    if (!Focused()) return;
    // Scroll a text that is longer than the field, so that the caret stays visible.
    RectTransform& rect = _label->Rect();
    Vec2 at = _label->Layout().CaretAt(_caret);
    Vec2 place = rect.AnchoredPosition();
    float room = rect.Parent()->Width() - 24, shown = rect.OffsetMin().x + at.x;
    if (shown > room)
        place.x -= shown - room;
    else if (shown < 12)
        place.x += std::min(12 - shown, std::max(0.f, 12 - rect.OffsetMin().x));
    rect.SetAnchoredPosition(place);
    _caretLine->SetPosition(rect.Host().Position() + Vec2{rect.Local().x + at.x, 0});
}

}  // namespace Engine
