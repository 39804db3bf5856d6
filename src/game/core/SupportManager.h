#pragma once

#include <deque>
#include <mutex>
#include <string>
#include <string_view>

#include "base/Log.h"
#include "game/core/Singleton.h"
#include "game/core/TickTimer.h"

// The log that a player can send to the makers: "last.data" among the player's files. Everything logged ends up in it.
class SupportManager final : public Singleton<SupportManager> {
 public:
    void Init();  // call at every start: shortens the file; from the first call on, log lines are collected
    void Log(LogLevel level, std::string_view text);  // any thread
    void SaveLogs();                                  // every five seconds, at quit and after a crash

    void GZipLogs();            // writes "send.data": system info, local documents and the log
    std::string GetLogsPath();  // copies "send.data" to a file with the date in its name, and returns its path
    static std::string GetSystemInfo();
    void TrySendMail();
    static void SendMail(const std::string& address, const std::string& subject, const std::string& body);

    void Update() override { _timer.Tick(); }

 private:
    void AwakeSingleton() override;
    void ReleaseOnDestroy() override;
    void Queue(std::string entry);

    std::string _logFilePath;
    TickTimer _timer{5000};
    std::mutex _lock;  // guards the queue
    std::deque<std::string> _logsCache;
    int _dropped = 0;  // entries that were dropped because the queue was full
    int _sink = 0;
    bool _inited = false;
};
