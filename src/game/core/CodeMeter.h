#pragma once

#include <cstdint>
#include <string>

#include "base/Clock.h"

class CMLogger {
 public:
    virtual ~CMLogger() = default;
    virtual void WriteLog(const std::string& label, std::int64_t milliseconds) = 0;
};

// Measures the time between its constructor and its destructor.
class CMTool {
 public:
    CMTool(std::string caption, CMLogger& logger) : _caption(std::move(caption)), _logger(logger) {}
    CMTool(const CMTool&) = delete;
    ~CMTool() { _logger.WriteLog(_caption, ClockMilliseconds() - _start); }

 private:
    std::string _caption;
    CMLogger& _logger;
    std::int64_t _start = ClockMilliseconds();
};

//     auto measured = Global::Instance()->CodeMeter.Measure("Deserialize Static data object");
class CodeMeter {
 public:
    explicit CodeMeter(CMLogger& logger) : _logger(logger) {}
    [[nodiscard]] CMTool Measure(std::string caption) { return {std::move(caption), _logger}; }

 private:
    CMLogger& _logger;
};
