#pragma once

#include <microhttpd.h>

#include <string_view>

class Stock;

// Sends a file of the stock, or the part that the client asks for. A file never changes, so clients and proxies may cache it.
MHD_Result Deliver(MHD_Connection* connection, const Stock& stock, std::string_view name);
