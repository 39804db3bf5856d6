#include "game/map/AttentionSign.h"

#include "game/map/Bubbles.h"
#include "game/map/Building.h"
#include "game/map/GameUI.h"
#include "game/map/ViewAddons.h"

AttentionSign::AttentionSign(Building& building, std::string_view icon, std::function<void()> onTap)
    : _building(building), _bubble(ProduceAlert::Make(AlertsView::Of(building.View).AlertsContent.Get(), 1)) {
    _bubble->Get(0)->SetIconSprite(Sprites::Get(icon)).SetOnClickHandler(std::move(onTap));
    _bubble->Host().SetActive(false);
}

void AttentionSign::SetIcon(std::string_view icon, bool ticked) {
    if (_bubble) _bubble->Get(0)->SetIconSprite(Sprites::Get(icon)).SetCompletionMark(ticked);
}

void AttentionSign::Show(bool waits, bool arrow) {
    if (!_building || !_bubble) return;
    AlertItem& item = *_bubble->Get(0);
    if (_bubble->Host().ActiveSelf() != waits || item.Host().ActiveSelf() != waits) {
        _bubble->Host().SetActive(waits);
        waits ? item.Enable() : item.Disable();
    }
    GameUI::ShowUiIndicator(_arrow, *_building, arrow && waits, &_bubble->Host());
}
