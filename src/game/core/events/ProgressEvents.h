#pragma once

#include <memory>
#include <string>

namespace Net::AuthResponse {
struct ChainTask;
struct Order;
}  // namespace Net::AuthResponse

// Orders, tasks, ratings and seasons.
struct E_OrderSkip {
    std::shared_ptr<Net::AuthResponse::Order> Order;
};
struct E_AchievsUpdate {};
struct E_ChainTaskComplete {
    const Net::AuthResponse::ChainTask* ChainTask;
};
struct E_ChainTaskUpdate {
    const Net::AuthResponse::ChainTask* ChainTask;
};
struct E_ChainTaskGetReward {
    const Net::AuthResponse::ChainTask* ChainTask;
};
struct E_DailyRatingFinished {};
struct E_SeasonUpdate {};
struct E_SeasonStartComplete {};
struct E_SeasonStageComplete {};
struct E_SeasonTaskSkip {};
struct E_SeasonRewardGet {};
struct E_SeasonPassBuy {
    std::string ProductId;
};
struct E_SeasonTimerFinished {};
