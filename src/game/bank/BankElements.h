#pragma once

#include "engine/World.h"

namespace Net::Static {
struct BankData;
}

// A pack on the bank's counter: what it brings, as the lucky coin multiplies it, and its price.
class BankElement final : public Component {
 public:
    void Init(const Net::Static::BankData& pack);
    void OnEnable() override;

 private:
    void UpdateBlocks();
    const Net::Static::BankData* _pack = nullptr;
};

// Leads to the pass of the running season, as long as the player can still have more of it.
class BankSeasonElement final : public Component {
 public:
    bool Init();  // whether it shows
    void Start() override;
    void OnEnable() override;

 private:
    void UpdateBlocks();
};

// Leads to the offer that ends all adverts. Not there where there is none.
class BankNoAdsElement final : public Component {
 public:
    bool Init();  // whether it shows
    void Start() override;
};
