/*
 * Measures the processor time of a 600-byte form post through Http against a bare request; an
 * answer that is not Ok throws and fails the figure.
 */
#include "engine/Http.h"

#include "Figure.h"
#include "OtherServer.h"

namespace {
double HttpRatio() {
    OtherServer server;
    std::string message(600, 'x');
    Owner owner;
    return PostRatio(server.url, message, [&] {
        Http::Send(owner, {.Url = server.url, .Fields = {{"msg", message}}, .Timeout = 30}, [](const HttpAnswer& answer) {
            if (!answer.Ok()) throw std::runtime_error(answer.Error);
        });
        Http::Flush(5);
    });
}

Figure post{"a POST, processor time / bare library request", 1.25, HttpRatio};
}  // namespace
