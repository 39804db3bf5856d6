#include "game/map/StorageGauge.h"

#include <algorithm>

#include "base/StringUtils.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/GameFarm.h"
#include "game/ui/WindowClass.h"
#include "rules/Constants.h"

void StorageGauge::Show(StorageType storage) {
    const Farm farm = MyFarm();
    const float factor = Inventory::CapacityFactor(farm, storage);
    const std::int64_t filled = ProjectUtils::GetPlayerCustomLong(farm.player, Inventory::FilledKey(storage));
    const std::int64_t capacity = Inventory::Capacity(farm.player, storage, factor);
    const float share = capacity > 0 ? float(filled) / float(capacity) : filled > 0 ? 2.f : 0.f;
    const bool buff = factor != 1, over = share > 1;
    const auto write = [&](const char* label, const std::string& text, const char* colors) {
        Host().Need<Label>(label).SetText(text);
        Host().Need<Label>(label).SetColors(colors);
    };
    write("Filled", StringUtils::PrettyBigNumber(filled), over ? "priceBad" : "whiteDefault");
    write("Border", "/", over ? "priceBad" : "whiteDefault");
    write("Capacity", StringUtils::PrettyBigNumber(capacity), over ? "priceBad" : buff ? "buffActive" : "whiteDefault");
    constexpr float kWithoutBuff = 0.8f;  // of the gauge; the rest is for the room that a bonus adds
    Host().Need<Image>("Fill").Fill.amount = std::clamp(share, 0.f, buff ? kWithoutBuff : 1);
    Host().Need("FillBuff").SetActive(buff);
    Host().Need<Image>("FillBuff").Fill.amount = std::clamp(share, 0.f, 1.f);
    if (Object* sign = Host().Find("Buff")) sign->SetActive(buff);
}

template Component& AddNamed<StorageGauge>(Object&);
