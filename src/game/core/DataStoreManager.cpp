#include "game/core/DataStoreManager.h"

#include <algorithm>
#include <utility>

#include "base/Clock.h"
#include "base/Json.h"
#include "engine/Files.h"
#include "game/core/Global.h"

namespace {

constexpr const char* kOptionsKey = "SaveOptions";
constexpr double kDataSaveSeconds = 5;

std::string KeyOf(const std::string& user) { return "SaveData [" + user + "]"; }
// The key of a farm's document while the player is on another farm. It has no player's id, as the player may return with
// another account.
std::string AwayKeyOf(const std::string& farm) { return "SaveData of " + farm; }
void PutAway(const DataStoreManager::SaveData& data) {
    if (!data.Farm.empty()) Preferences::Set(AwayKeyOf(data.Farm), ToJson(data));
}

// Reads a stored document. If it can't be parsed, its text is kept as `key`.broken and the default is returned.
template <class Document>
Document Load(const std::string& key, const char* name, std::string* broken = nullptr) {
    Document document;
    const std::string text = Preferences::Get(key);
    if (!Preferences::Has(key)) {
        DebugX::Log("Key \"" + std::string(name) + "\" not found in prefs!");
    } else if (text.empty()) {
        DebugX::Log("Key \"" + std::string(name) + "\" data is null! Created new object.");
    } else if (std::string error; !FromJson(text, document, &error)) {
        LogLine(LogLevel::Error, "Deserialize " + std::string(name) + " Error: " + error);
        Preferences::Set(key + ".broken", text);
        if (broken) *broken = text;
        document = {};
    }
    return document;
}

// Returns the text of the field `name` from a document that can't be parsed.
std::string Salvage(const std::string& text, const std::string& name) {
    const std::string start = "\"" + name + "\":\"";
    const auto at = text.find(start);
    if (at == text.npos) return "";
    const auto end = text.find('"', at + start.size());
    return end == text.npos ? "" : text.substr(at + start.size(), end - at - start.size());
}

}  // namespace

// ---- the player's document

DataStoreManager::SaveData* DataStoreManager::Data() {
    const Global* global = Global::Existing();
    const std::string& user = global ? global->UserID() : _owner;
    if (user.empty()) return nullptr;
    if (_data && _owner == user) return &*_data;
    if (_data && !DataCleared) Write();  // the previous player's document
    DataLoad(user);
    return &*_data;
}

void DataStoreManager::DataLoad(const std::string& user) {
    _data = Load<SaveData>(KeyOf(user), "Data");
    _owner = user;
    if (auto& chosen = Options().Avatar; chosen != "default") {
        _data->Avatar = std::exchange(chosen, "default");
        OptionsSave();
    }
    DataSave();
}

void DataStoreManager::Write() {
    Preferences::Set(KeyOf(_owner), ToJson(*_data));
    Preferences::Flush();
    _needSaveData = false;
}

void DataStoreManager::DataSave(bool saveNow) {
    if (!_data) return;
    if (DataCleared) return DebugX::LogWarning("Data cleared by user. Save data not work now. Restart game!");
    const Global* global = Global::Existing();
    if (saveNow && global && global->IsLoggedIn) return Write();
    _dataChanged = ClockSeconds();
    _needSaveData = true;
}

void DataStoreManager::Tick() {
    if (!_data || !_needSaveData || ClockSeconds() - _dataChanged < kDataSaveSeconds) return;
    DataSave(true);
    _needSaveData = false;  // also when nothing was written, before a login: the next change sets it again
}

void DataStoreManager::ClearData() {
    _data = SaveData{.Farm = _data ? _data->Farm : ""};
    DataSave(true);
    DebugX::Log("<b>DataStoreManager -> ClearData</b>");
}

void DataStoreManager::SwitchToFarm(const std::string& farm) {
    SaveData* data = Data();
    if (!data || data->Farm == farm) return;
    PutAway(*data);
    if (Preferences::Has(AwayKeyOf(farm)))
        *data = Load<SaveData>(AwayKeyOf(farm), "Data");
    else if (!data->Farm.empty())  // a new farm of the same player
        *data = SaveData{.Language = data->Language,
                         .ApplicationRating = data->ApplicationRating,
                         .CameraDefaultSize = data->CameraDefaultSize,
                         .Avatar = data->Avatar};
    Preferences::Remove(AwayKeyOf(farm));
    data->Farm = farm;
    DataSave(true);
}

void DataStoreManager::MoveDocument(const std::string& fromUser, const std::string& toUser) {
    if (_owner != fromUser) DataLoad(fromUser);
    // The account's own document belongs to its farm on another server, so it is kept for that farm.
    if (Preferences::Has(KeyOf(toUser))) PutAway(Load<SaveData>(KeyOf(toUser), "Data"));
    _owner = toUser;
    Write();
    Preferences::Remove(KeyOf(fromUser));
    Preferences::Flush();
}

// ---- the device's options

DataStoreManager::SaveOptions& DataStoreManager::Options() {
    if (!_options) OptionsLoad();
    return *_options;
}

bool DataStoreManager::IsNewOptions() {
    Options();
    return !_optionsExisted;
}

void DataStoreManager::OptionsLoad() {
    _optionsExisted = Preferences::Has(kOptionsKey);
    std::string broken;
    _options = Load<SaveOptions>(kOptionsKey, "Options", &broken);
    if (!broken.empty()) {  // without the guest's id the farm would be lost
        _options->GuestID = Salvage(broken, "GuestID");
        _options->GuestIDBeforeSignIn = Salvage(broken, "LeftGuestID");
        _options->DeviceGuestID = Salvage(broken, "AwayGuestID");
        _options->LastStoreID = Salvage(broken, "LastStoreID");
    }
    if (!_optionsExisted || !broken.empty()) OptionsSave();
}

void DataStoreManager::OptionsSave() {
    if (!_options) return;
    if (DataCleared) return DebugX::LogWarning("Options cleared by user. Save options not work now. Restart game!");
    Preferences::Set(kOptionsKey, ToJson(*_options));
    Preferences::Flush();
}

std::string DataStoreManager::GuestFile() { return Files::Data("guest.txt"); }

void DataStoreManager::SwitchToServer(const std::string& address) {
    SaveOptions& options = Options();
    if (options.Server == address) return;
    Identity& here = options;
    options.OtherServers[options.Server] = here;
    const auto known = options.OtherServers.extract(address);
    here = known ? known.mapped() : options.OtherServers[""];
    options.Server = address;
    OptionsSave();
}

DataStoreManager::SaveOptions DataStoreManager::NewOptions() {
    const SaveOptions& old = Options();
    SaveOptions options;
    static_cast<Identity&>(options) = old;
    options.Server = old.Server;
    options.OtherServers = old.OtherServers;
    options.DeviceGuestID = old.DeviceGuestID;
    return options;
}

void DataStoreManager::ClearOptions() {
    _options = NewOptions();
    if (_owner == _options->LastStoreID)
        _options->LastStoreID = _options->LastStoreUsername = "";
    else
        _options->GuestID = "";
    const auto isKnown = [](const auto& server) { return !(server.second.GuestID + server.second.LastStoreID).empty(); };
    if (std::ranges::none_of(_options->OtherServers, isKnown)) {
        _options->DeviceGuestID = "";
        Files::Remove(GuestFile());
    }
    OptionsSave();
    DebugX::Log("<b>DataStoreManager -> ClearOptions</b>");
}

void DataStoreManager::ClearOnInit() {
    ClearData();
    const bool isStoryShowed = Options().IsStoryShowed;
    _options = NewOptions();
    _options->IsStoryShowed = isStoryShowed;
    OptionsSave();
    DebugX::Log("<b>DataStoreManager -> ClearOptionsOnInit</b>");
}
