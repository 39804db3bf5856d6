#pragma once

#include <memory>
#include <string>

namespace Net::AuthResponse {
struct Order;
}  // namespace Net::AuthResponse

// Orders, tasks, ratings and seasons.
struct E_OrderSkip {
    std::shared_ptr<Net::AuthResponse::Order> Order;
};
struct E_AchievsUpdate {};
struct E_ChainTaskUpdate {};
struct E_ChainTaskGetReward {};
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
