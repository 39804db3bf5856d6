#include "game/core/ServerAddress.h"

#include <cctype>

#include "engine/Options.h"
#include "game/core/LocalServer.h"
#include "game/core/ProjectData.h"

namespace {
// Returns "host:port" of the server that the command line names, or "". Sets `scheme` to what stands before "://", or to
// "http".
std::string AskedServer(std::string& scheme) {
    std::string address = Options::Current().Server;
    scheme = "http";
    if (const auto end = address.find("://"); end != address.npos) {
        scheme = address.substr(0, end);
        address.erase(0, end + 3);
    }
    while (!address.empty() && address.back() == '/') address.pop_back();
    return address;
}
}  // namespace

std::string ServerAddress::ServerProtocol() const {
    std::string scheme;
    if (!AskedServer(scheme).empty()) return scheme;
    return Options::Current().Local || LocalServer::IsOpen ? "http" : Protocol;
}

std::string ServerAddress::AddressWithPort() const {
    std::string scheme;
    if (const std::string asked = AskedServer(scheme); !asked.empty()) return asked;
    const auto& project = ProjectData::Instance();
    if (Options::Current().Local)
        return "127.0.0.1:" + (Options::Current().Port.empty() ? project.ServerPort() : Options::Current().Port);
    if (LocalServer::IsOpen) return LocalServer::kAddress;
    if (!project.UseSubDomain()) return project.ServerAddress() + ":" + project.ServerPort();
    std::string host = project.SubDomain();
    for (char& letter : host) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    return host + "." + project.ServerAddress();
}

std::string ServerAddress::ServerAPIURL() const { return ServerProtocol() + "://" + AddressWithPort() + "/api"; }
std::string ServerAddress::StaticDataURL() const {
    return ServerProtocol() + "://" + AddressWithPort() + (ProjectData::Instance().UseSubDomain() ? "/static" : "/static.json");
}
