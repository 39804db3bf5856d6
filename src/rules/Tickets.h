#pragma once

#include <string_view>

// Tickets stand in for a price or a wait. Each kind is a product that is kept among the tickets; a feature that takes one spends
// one of it like any price.
namespace TicketUtils {

inline constexpr std::string_view TicketStorage = "tickets";
inline constexpr std::string_view TicketProduceAccelerate = "produce_speedup_ticket";
inline constexpr std::string_view TicketLighthouse = "lighthouse_box_ticket";
inline constexpr std::string_view TicketSubmarine = "submarine_box_ticket";
inline constexpr std::string_view TicketBoatRental = "delivery_boat_ticket";
inline constexpr std::string_view TicketChat = "chat_request_ticket";
inline constexpr std::string_view TicketSeasonTask = "season_task_ticket";
inline constexpr std::string_view TicketSeasonPass = "season_pass_gift_ticket";
inline constexpr std::string_view TicketNyMarket = "gustav_shop_ticket";

}  // namespace TicketUtils
