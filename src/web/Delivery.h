#pragma once

#include <microhttpd.h>

#include <string_view>

class Stock;

// Sends a file of the stock, or the part of it that is asked for. It stays the same for ever, and whoever passes it on may keep
// it.
MHD_Result Deliver(MHD_Connection* connection, const Stock& stock, std::string_view name);
