#pragma once

#include <memory>
#include <vector>

#include "game/ui/Dialog.h"
#include "records/Social.h"

class RadioMarketElement;

// What is told on the radio. A battery makes Tom ask for new offers.
class DialogRadioMarket final : public Dialog {
 public:
    void Activate(SharedList<Net::Trade::Trade> trades);

    void Awake() override;
    void OnEnable() override;

 private:
    void Redraw();
    void OnBought();
    void UpdateTrades();
    void Refresh();

    SharedList<Net::Trade::Trade> _trades;  // by their ids
    std::vector<RadioMarketElement*> _elements;
};
