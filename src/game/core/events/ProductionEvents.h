#pragma once

#include <cstdint>
#include <string>

#include "base/Owner.h"
#include "records/Buildings.h"

class Building;
class FeedAPElement;
class FieldAPElement;
class FuturedAPElement;
class PanelSlotProcess;
class ProductAPElement;
class RemoverAPElement;
class SlotElement;
class ToolAPElement;
class UnlockerAPElement;
class YardSlotAPElement;
namespace Net::Static {
struct ProductData;
}

// Fields, yards and workshops. A "Redraw" event names an element that a panel has just drawn, and the data that it shows.
struct E_BuySlot {
    Ref<::Building> Building;
};
struct E_ProduceSlot {
    Ref<::Building> Building;
    const Net::Static::ProductData* Product;
    std::shared_ptr<Net::AuthResponse::PlayerSlot> Slot;
};
struct E_StartStopProduce {
    Ref<::Building> Building;
    std::shared_ptr<Net::AuthResponse::PlayerSlot> Slot;
};
struct E_ProduceComplete {
    Ref<::Building> Building;
    const Net::Static::ProductData* Product;
};
struct E_ResetSlot {
    std::int64_t id;
};
struct E_SlotAccelerate {
    Ref<::Building> Building;
};
struct E_SlotCancel {
    Ref<::Building> Building;
};
struct E_SeedField {
    std::string product;
};
struct E_HarvestField {
    std::string product;
};
struct E_HoneybushIsDry {
    std::int64_t DynamicBuildID;
};
struct E_CatalystUpdate {};
struct E_CatalistElementExpire {};
struct E_BuffActivate {
    std::shared_ptr<Net::AuthResponse::Buff> Buff;
};
struct E_BuffUpdate {
    std::shared_ptr<Net::AuthResponse::Buff> Buff;
};
struct E_PanelSlotProcessRedraw {
    Ref<PanelSlotProcess> Panel;
    std::shared_ptr<Net::AuthResponse::PlayerSlot> PlayerSlot;
};
struct E_SlotElementRedraw {
    Ref<SlotElement> Element;
    std::shared_ptr<Net::AuthResponse::PlayerSlot> PlayerSlot;
    bool IsComplete;
};
struct E_FeedAPElementRedraw {
    Ref<FeedAPElement> Element;
    const Net::Static::ProductData* ProductData;
};
struct E_FieldAPElementRedraw {
    Ref<FieldAPElement> Element;
    const Net::Static::ProductData* ProductData;
};
struct E_FuturedAPElementRedraw {
    Ref<FuturedAPElement> Element;
};
struct E_ProductAPElementRedraw {
    Ref<ProductAPElement> Element;
    const Net::Static::ProductData* ProductData;
};
struct E_RemoverAPElementRedraw {
    Ref<RemoverAPElement> Element;
    Ref<::Building> Building;
};
struct E_ToolAPElementRedraw {
    Ref<ToolAPElement> Element;
    std::string Tool;
};
struct E_UnlockerAPElementRedraw {
    Ref<UnlockerAPElement> Element;
    std::int64_t Amount;
};
struct E_YardSlotAPElementRedraw {
    Ref<YardSlotAPElement> Element;
    Ref<::Building> Building;
};
