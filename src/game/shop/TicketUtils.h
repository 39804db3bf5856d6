#pragma once

#include <string>
#include <vector>

#include "rules/Tickets.h"

namespace TicketUtils {

std::vector<std::string> GetAllTicketsId();  // in the order of the product table
bool ExistPlayerTickets();                   // those that still fly count, those that a request waits for don't

}  // namespace TicketUtils
