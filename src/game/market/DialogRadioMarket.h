#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "game/ui/Dialog.h"
#include "records/Social.h"

class RadioMarketElement;

// The radio's window with offers of other players. A battery buys new offers.
class DialogRadioMarket final : public Dialog {
 public:
    void Activate(SharedList<Net::Trade::Trade> trades);

    void Awake() override;
    void OnEnable() override;
    void Update() override;

 private:
    void Redraw();
    void OnBought();
    void UpdateTrades();
    void Refresh();
    void SetLoading(bool loading);  // while offers are being loaded, none can be bought

    SharedList<Net::Trade::Trade> _trades;  // sorted by id
    std::vector<RadioMarketElement*> _elements;
    bool _areCardsWaiting = false;  // they are grey, because loading takes long
    std::int64_t _shownTime = 0;
};
