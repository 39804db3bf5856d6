#pragma once

#include <string_view>

// Tickets, which the player can use instead of paying or waiting. Each is a product, and using one costs one unit of it.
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
