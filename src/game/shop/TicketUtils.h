#pragma once

#include <string>
#include <vector>

#include "rules/Tickets.h"

namespace TicketUtils {

std::vector<std::string> GetAllTicketsId();  // in the order of the product table
bool ExistPlayerTickets();  // counts tickets that still fly to the icon, but not those that an unanswered request spends

}  // namespace TicketUtils
