#pragma once

#include <memory>
#include <string>
#include <vector>

struct Session;
namespace Net::Static {
struct Static;
}

// The ids of all kinds of buildings, by their shelf in the shop, in the order of the configuration. Part of Global.
class KindLists {
 public:
    explicit KindLists(const Session& session) : _session(session) {}

    const std::vector<std::string>& AllFlagsBuildIDs() { return BuildIDs().Flags; }
    const std::vector<std::string>& AllDecorBuildIDs() { return BuildIDs().Decor; }
    const std::vector<std::string>& AllSeasonDecorBuildIDs() { return BuildIDs().SeasonDecor; }
    const std::vector<std::string>& AllVegetableBuildIDs() { return BuildIDs().Vegetables; }
    const std::vector<std::string>& AllBuildingBuildIDs() { return BuildIDs().Buildings; }
    const std::vector<std::string>& AllPlantsBuildIDs() { return BuildIDs().Plants; }
    std::vector<std::string> CurrentDecorBuildIDs();            // of the running season
    static const std::vector<std::string> AllUpcomingBuildIDs;  // kinds that are not in the game yet

 private:
    struct BuildIDLists {
        std::vector<std::string> Flags, Decor, SeasonDecor, Vegetables, Buildings, Plants;
    };
    const BuildIDLists& BuildIDs();

    const Session& _session;
    BuildIDLists _buildIDs;
    std::shared_ptr<const Net::Static::Static> _buildIDsOf;  // the configuration they were read from
};
