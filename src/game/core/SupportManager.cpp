#include "game/core/SupportManager.h"

#include <algorithm>
#include <ctime>

#include "base/Format.h"
#include "base/Json.h"
#include "base/StringUtils.h"
#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Presenter.h"
#include "game/core/DataStoreManager.h"
#include "game/core/Global.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectData.h"
#include "game/core/ProjectUtils.h"
#include "platform/Gzip.h"
#include "records/Player.h"

namespace {

constexpr std::size_t kMaxFileSize = 512000;
constexpr std::size_t kMaxLogLineSize = 3500;
constexpr std::size_t kMaxQueue = 5000;

std::string LocalTime(const char* format) {
    const std::time_t now = std::time(nullptr);
    std::tm parts{};
    localtime_r(&now, &parts);
    char text[64];
    std::strftime(text, sizeof text, format, &parts);
    std::string result = text;
    const auto offset = result.find_last_of("+-");
    if (offset != result.npos) result.insert(offset + 3, ":");  // as +03:00
    return result;
}

std::string EncodePart(std::string_view text) { return StringUtils::PercentEncoded(text, "-_.~@"); }

std::string OneLine(std::string text) {
    std::erase_if(text, [](char letter) { return letter == '\r' || letter == '\n'; });
    return text;
}

std::string MachineLines() {
    return Format("Device: {0} ({1})  Type: Desktop\r\nBattery: {2}\r\nOperating system: {3} (Linux)\r\n", Device::Name(),
                  Device::Model(), Device::Battery(), Device::System());
}
std::string DiskSpace() {
    const Device::Disk disk = Device::DataDisk();
    return Format("{0} of {1}", disk.FreeBytes >> 20, disk.Bytes >> 20);
}

}  // namespace

void SupportManager::AwakeSingleton() {
    _logFilePath = Files::Data("last.data");
    _timer.Add<&SupportManager::SaveLogs>(this);
    _timer.Start();
}

void SupportManager::Init() {
    Files::KeepEnd(_logFilePath, kMaxFileSize);
    if (_inited) return;
    _inited = true;
    _sink = AddLogSink([this](LogLevel level, std::string_view text) { Log(level, text); });
    Queue("\r\n==========================  START GAME " + LocalTime("[%d.%m.%Y - (%H: %M:%S) %z]") +
          "  ======================\r\n" + MachineLines() + "Disk free: " + DiskSpace() + " Mb\r\n" + std::string(96, '=') +
          "\r\n");
}

void SupportManager::Log(LogLevel level, std::string_view text) {
    constexpr const char* kNames[] = {"[LOG]\t\t\t", "[WARNING]\t\t", "[ERROR]\t\t\t"};
    std::string entry = LocalTime("[%d.%m.%Y - (%H:%M:%S) %z]") + "\t" + kNames[int(level)];
    std::size_t room = kMaxLogLineSize - entry.size();
    if (text.size() > room) {
        while ((text[room] & 0xc0) == 0x80) --room;  // a letter of several bytes is not cut
        entry.append(text.substr(0, room)).append(" ... [TRUNCATED] ...");
    } else {
        entry += text;
    }
    Queue(std::move(entry));
}

void SupportManager::Queue(std::string entry) {
    std::lock_guard guard(_lock);
    _logsCache.push_back(std::move(entry));
    if (_logsCache.size() > kMaxQueue) _logsCache.pop_front(), ++_dropped;
}

void SupportManager::SaveLogs() {
    std::string text;
    std::size_t count = 0;
    {
        std::lock_guard guard(_lock);
        if (_logsCache.empty()) return;
        if (_dropped > 0) text = Format("... {0} entries were lost\n", _dropped);
        for (const std::string& entry : _logsCache) text += entry + "\n";
        count = _logsCache.size();
    }
    if (!Files::Append(_logFilePath, text, kMaxFileSize)) return;  // the entries stay in the queue for the next time
    std::lock_guard guard(_lock);
    _logsCache.erase(_logsCache.begin(), _logsCache.begin() + std::ptrdiff_t(std::min(count, _logsCache.size())));
    _dropped = 0;
}

void SupportManager::ReleaseOnDestroy() {
    RemoveLogSink(_sink);
    SaveLogs();
    Singleton::ReleaseOnDestroy();
}

std::string SupportManager::GetSystemInfo() {
    const auto& card = Presenter::Card();
    return MachineLines() +
           Format("Processor: {0}\r\nMemory size: {1}\r\nVibration: {2}\r\n", Device::Processor(), Device::MemoryMegabytes(),
                  Device::CanVibrate() ? "True" : "False") +
           Format("Graphics: {0} ({1})  Version: {2}  Type: {3}\r\nGraphics memory size: {4}\r\n", card.Name, card.Vendor,
                  card.Version, card.Type, Device::GraphicsMegabytes()) +
           Format("Graphics other: npot = Full, maxTextureSize = {0}\r\nDisk: {1} Mb", card.LargestTexture, DiskSpace());
}

void SupportManager::GZipLogs() {
    SaveLogs();
    constexpr int kWidth = 109;
    const std::string rule(kWidth, '=');
    std::string text;
    auto begin = [&](std::size_t left, std::string_view title) {
        text += rule + "\n" + std::string(left, '=') + std::string(title) + std::string(kWidth - title.size() - left, '=') +
                "\n" + rule + "\r\n\n";
    };
    auto& store = DataStoreManager::Instance();
    auto options = store.Options();
    options.GuestID = options.GuestIDBeforeSignIn = options.DeviceGuestID = "";
    options.OtherServers.clear();
    begin(47, "  SYSTEM INFO  ");
    text += GetSystemInfo() + "\n\r\n\n";
    begin(48, "  LOCAL DATA  ");
    text += (store.Data() ? ToJson(*store.Data()) : "") + "\n\r\n\n";
    begin(47, "  LOCAL OPTIONS  ");
    text += ToJson(options) + "\n\r\n\n";
    if (const auto log = Files::Read(_logFilePath)) {
        begin(49, " LAST LOGS ");
        text += *log;
    }
    Files::Write(Files::Data("send.data"), Gzip(text));
}

std::string SupportManager::GetLogsPath() {
    std::string path = Files::Data("logs_" + LocalTime("%d%m%Y_%H%M%S") + ".gz");
    Files::Write(path, Files::Read(Files::Data("send.data")).value_or(""));
    return path;
}

void SupportManager::TrySendMail() {
    const Global& global = *Global::Instance();
    const auto* player = global.FullData ? global.FullData->Player.get() : nullptr;
    const std::string info = Format("=====\r\nProject: Plowmere ({0}.{1})\r\nID: {2}\r\nLevel: {3}\r\n{4}\r\n=====\r\n",
                                    ProjectData::Instance().Version(), ProjectData::Instance().BuildNumber(),
                                    player ? player->ShortUid : 0, player ? player->Level : 0, GetSystemInfo());
    const std::string address = LocalizeManager::Get("options.contacts.mailto"),
                      subject = LocalizeManager::Get("options.contacts.mailto.subject");
    const std::string body = LocalizeManager::Get("options.contacts.mailto.body", {{"info", info}});
    DebugX::Log("TrySendMail: e-mail: " + address + ", subject: " + subject + ",  body: " + body);
    SendMail(address, subject, body);
}

void SupportManager::SendMail(const std::string& address, const std::string& subject, const std::string& body) {
    ProjectUtils::OpenURL("mailto:" + EncodePart(OneLine(address)) + "?subject=" + EncodePart(OneLine(subject)) +
                          "&body=" + EncodePart(body));
}
