#include "engine/ui/Templates.h"
#include "game/ui/WindowTable.h"

// The classes that templates name with class="...": cells of lists and small components. A feature puts its own here.
constexpr TemplateClass kClasses[] = {
    {"ActionPanelElement", AddNamed<class ActionPanelElement>},
    {"AnimationButton", AddNamed<class AnimationButton>},
    {"BuffDescriptionElement", AddNamed<class BuffDescriptionElement>},
    {"BuffGUI", AddNamed<class BuffGUI>},
    {"BuffGUIElement", AddNamed<class BuffGUIElement>},
    {"ButtonClose", AddNamed<class ButtonClose>},
    {"ButtonExit", AddNamed<class ButtonExit>},
    {"ClickEffect", AddNamed<class ClickEffect>},
    {"DefaultElement", AddNamed<class DefaultElement>},
    {"DialogMaxSize", AddNamed<class DialogMaxSize>},
    {"DialogScaleAnimation", AddNamed<class DialogScaleAnimation>},
    {"FadeBlack", AddNamed<class FadeBlack>},
    {"FadedContent", AddNamed<class FadedContent>},
    {"GameUI", AddNamed<class GameUI>},
    {"HorizontalScroller", AddNamed<class HorizontalScroller>},
    {"LastElement", AddNamed<class LastElement>},
    {"MainGUI", AddNamed<class MainGUI>},
    {"MainGUIExperience", AddNamed<class MainGUIExperience>},
    {"NeedElement", AddNamed<class NeedElement>},
    {"NeedRegionElement", AddNamed<class NeedRegionElement>},
    {"OrderElement", AddNamed<class OrderElement>},
    {"PreviewBgScale", AddNamed<class PreviewBgScale>},
    {"ScrollEvents", AddNamed<class ScrollEvents>},
    {"ShowHideBlinkElement", AddNamed<class ShowHideBlinkElement>},
    {"ShowHideElement", AddNamed<class ShowHideElement>},
    {"SliderDarkLight", AddNamed<class SliderDarkLight>},
    {"SlotElement", AddNamed<class SlotElement>},
    {"TextColorizer", AddNamed<class TextColorizer>},
    {"TestMovedElement", AddNamed<class TestMovedElement>},
    {"TestTapedElement", AddNamed<class TestTapedElement>},
    {"UIConsumIcon", AddNamed<class UIConsumIcon>},
    {"VerticalScroller", AddNamed<class VerticalScroller>},
    {"WidgetsScreen", AddNamed<class WidgetsScreen>},
};

std::span<const TemplateClass> CellClasses() { return kClasses; }
