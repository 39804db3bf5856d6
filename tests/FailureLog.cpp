// Shows what was logged during a test, also by the processes that it forked, but only if the test fails. With LOG=1 everything
// is printed at once; use that for a test that crashes, because its log would be lost.
#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <memory>

#include "base/Log.h"

namespace {

class FailureLog : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        _log.reset(std::tmpfile());
        _sink = AddLogSink([this](LogLevel level, std::string_view text) { WriteLogLine(_log.get(), level, text); });
    }
    void OnTestEnd(const testing::TestInfo& test) override {
        RemoveLogSink(_sink);
        if (!test.result()->Failed()) return;
        std::rewind(_log.get());
        for (int letter; (letter = std::getc(_log.get())) != EOF;) std::putc(letter, stderr);
    }

    struct Closer {
        void operator()(std::FILE* file) const { std::fclose(file); }
    };
    std::unique_ptr<std::FILE, Closer> _log;
    int _sink = 0;
};

const bool kListens = [] {
    if (!std::getenv("LOG")) testing::UnitTest::GetInstance()->listeners().Append(new FailureLog);
    return true;
}();

}  // namespace
