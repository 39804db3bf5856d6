#include "game/net/SessionAuth.h"

#include "base/CryptoUtils.h"
#include "game/core/Global.h"
#include "game/core/ProjectData.h"
#include "game/net/Operation.h"
#include "platform/Attribution.h"

Requests::SessionAuth MakeSessionAuth(std::vector<std::string> friends) {
    const Global& global = *Global::Instance();
    const auto& project = ProjectData::Instance();
    Requests::SessionAuth request;
    request.Uid = global.UserID();
    if (request.Uid.starts_with("gen_")) request.Auth.Sig = CryptoUtils::GetMD5Hash(request.Uid + "_" + project.SKey());
    request.Ref = "mobile";
    request.Friends = std::move(friends);
    request.TargetOS = "android";
    request.BuildNumber = project.BuildNumber();
    request.Name = global.UserName();
    request.Adid = Attribution::DeviceId();
    request.Gaid = Attribution::AdvertisingId();
    return request;
}

std::string Requests::LogText(const SessionAuth& request) {
    SessionAuth copy = request;
    copy.Uid = DebugX::Masked(copy.Uid);
    copy.Auth = {};
    return ToJson(copy);
}

std::string Requests::LogText(const PlayerChangeID& request) { return ToJson(PlayerChangeID{DebugX::Masked(request.NewUid)}); }
