#pragma once

#include "base/Owner.h"

class Building;
enum class ExpeditionState : int;
namespace Net::Static {
struct BuildData;
struct OrderData;
}  // namespace Net::Static

// The pier, the paddlers, the submarine and the lighthouse.
struct E_OrdersUpdate {};
struct E_CompletePierOrder {};
struct E_RecreatePierOrder {};
struct E_PaddlerBehaviourStart {
    Ref<::Building> Building;
};
struct E_PaddlerIsCome {
    const Net::Static::BuildData* Building;
};
struct E_PaddlerIsReady {
    const Net::Static::BuildData* Building;
};
struct E_CompleteOrder {
    const Net::Static::OrderData* Order;
};
struct E_SubmarinePierStart {};
struct E_SubmarinePier_UpdateState {};
struct E_ExpeditionChangeState {
    ExpeditionState State;
};
struct E_BoxesUpdate {};
struct E_NotesUpdate {};
struct E_LighthouseStart {};
struct E_LighthouseNextTruck {};
struct E_LighthouseBoxesUpdate {};
struct E_LighthouseExpire {};
