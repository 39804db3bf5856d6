#include "web/Delivery.h"

#include <algorithm>
#include <charconv>
#include <string>
#include <vector>

#include "content/Stock.h"

namespace {

struct Part {
    std::size_t first = 0, end = 0;
};

// The part that a Range header asks for: "bytes=100-199" or "bytes=100-". For anything else it is the whole file, as HTTP
// allows.
Part AskedFor(const char* range, std::size_t size) {
    const std::string_view text = range ? range : "";
    const Part whole{0, size};
    if (!text.starts_with("bytes=")) return whole;
    std::size_t first = 0, last = size - 1;
    const char *const end = text.data() + text.size(), *at = text.data() + 6;
    const auto begin = std::from_chars(at, end, first);
    if (begin.ec != std::errc() || begin.ptr == end || *begin.ptr != '-') return whole;
    if (begin.ptr + 1 != end && std::from_chars(begin.ptr + 1, end, last).ptr != end) return whole;
    return first < size && first <= last ? Part{first, std::min(last, size - 1) + 1} : whole;
}

}  // namespace

MHD_Result Deliver(MHD_Connection* connection, const Stock& stock, std::string_view name) {
    const std::vector<std::string_view> pieces = stock.Find(name);
    std::size_t size = 0;
    for (const std::string_view piece : pieces) size += piece.size();
    const Part part = AskedFor(MHD_lookup_connection_value(connection, MHD_HEADER_KIND, "Range"), size);
    std::vector<MHD_IoVec> sent;
    std::size_t at = 0;
    for (const std::string_view piece : pieces) {
        const std::size_t from = std::max(part.first, at), to = std::min(part.end, at + piece.size());
        if (from < to) sent.push_back({piece.data() + (from - at), to - from});
        at += piece.size();
    }
    const unsigned status = pieces.empty() ? 404 : part.end - part.first < size ? 206 : 200;
    MHD_Response* const response = MHD_create_response_from_iovec(sent.data(), unsigned(sent.size()), nullptr, nullptr);
    if (status != 404) {
        MHD_add_response_header(response, "Content-Type", "application/octet-stream");
        MHD_add_response_header(response, "Cache-Control", "public, max-age=31536000, immutable");
        MHD_add_response_header(response, "Accept-Ranges", "bytes");
    }
    if (status == 206)
        MHD_add_response_header(
            response, "Content-Range",
            ("bytes " + std::to_string(part.first) + "-" + std::to_string(part.end - 1) + "/" + std::to_string(size)).c_str());
    const MHD_Result queued = MHD_queue_response(connection, status, response);
    MHD_destroy_response(response);
    return queued;
}
