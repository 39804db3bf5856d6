#pragma once

#include "engine/World.h"

namespace Net::Static {
struct BankData;
}

// The bank's card for one pack: its goods, with the bonus of an active lucky coin, and its price.
class BankElement final : public Component {
 public:
    void Init(const Net::Static::BankData& pack);
    void OnEnable() override;

 private:
    void UpdateBlocks();
    const Net::Static::BankData* _pack = nullptr;
};

// The bank's card for the season pass. Hidden when the player can't buy any more of it.
class BankSeasonElement final : public Component {
 public:
    bool Init();  // returns whether it is visible
    void Start() override;
    void OnEnable() override;

 private:
    void UpdateBlocks();
};

// The bank's card for the offer that removes all adverts. Hidden when there is no such offer or the player has bought it.
class BankNoAdsElement final : public Component {
 public:
    bool Init();  // returns whether it is visible
    void Start() override;
};
