#include "engine/ui/Label.h"

#include "base/StringUtils.h"
#include "engine/ui/Templates.h"

inline namespace Engine {

std::function<std::string(const std::string&, const Texts::Values&)> Texts::Find;
Signal<> Texts::Changed;

void Label::SetText(std::string_view text) {
    if (_localized) _localized->key.clear(), _localized->compose = nullptr;
    Show(text);
}

void Label::SetText(std::int64_t number) { SetText(std::string_view(StringUtils::PrettyBigNumber(number))); }

void Label::SetKey(std::string_view key, Texts::Values values) {
    if (!_localized) _localized = &Host().Add<LocalizedText>();
    _localized->key = key;
    _localized->values = std::move(values);
    _localized->compose = nullptr;
    _localized->Refresh();
}

void Label::SetText(std::function<std::string()> compose) {
    if (!_localized) _localized = &Host().Add<LocalizedText>();
    _localized->compose = std::move(compose);
    _localized->Refresh();
}

void Label::Show(std::string_view text) {
    if (text == _layout.Text()) return;
    _layout.SetText(text);
    MarkLayout(Host());
}

void Label::SetStyle(const TextStyle& style) {
    if (style == _layout.Style()) return;
    _layout.SetStyle(style);
    MarkLayout(Host());
}

void Label::SetColors(std::string_view set) {
    if (const TextColorSet* colors = Templates::Colors(set)) SetColors(*colors);
}

TextLayout& Label::Layout() {
    _layout.SetBox(Rect().Size());
    return _layout;
}

void Label::Draw(Painter& painter) {
    if (_layout.Text().empty()) return;
    ::Rect own = Rect().Local();
    painter.Draw(Layout(), {own.x, own.y});
}

SizeHint Label::GetSizeHint(int axis) const {
    Vec2 size = _layout.PreferredSize(axis && _layout.Style().Wrap ? Rect().Width() : 1e9f);
    return {-1, std::ceil(Along(size, axis)), -1};
}

void LocalizedText::Awake() {
    if (Label* label = Get<Label>()) label->_localized = this;
    Texts::Changed.Listen(*this, [this] { Refresh(); });
}

void LocalizedText::Refresh() {
    Label* label = Get<Label>();
    if (label && compose)
        label->Show(compose());
    else if (label && !key.empty())
        label->Show(Texts::Find ? Texts::Find(key, values) : key);
}

}  // namespace Engine
