#pragma once

#include <limits>
#include <memory>
#include <string>

#include "game/core/Background.h"

// Measures, on a thread of its own, how long a connection to a port takes.
class PortPing {
 public:
    enum class PPStatus { Ok = 0, Timeout, Error };

    PortPing(std::string host, int port, int timeoutMilliseconds = 800);
    explicit PortPing(const std::string& address, int timeoutMilliseconds = 800);  // "host:port"; otherwise IsDone stays false

    bool IsDone() const { return _probe && _probe->IsDone; }
    PPStatus State() const { return IsDone() ? _probe->Value.status : PPStatus::Ok; }
    double PingMS() const { return IsDone() ? _probe->Value.milliseconds : std::numeric_limits<double>::max(); }

 private:
    struct Result {
        PPStatus status = PPStatus::Error;
        double milliseconds = std::numeric_limits<double>::max();
    };
    static Result Probe(const std::string& host, int port, int timeoutMilliseconds);

    std::shared_ptr<Background<Result>> _probe;
};
