#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace Net::Static {
struct Static;
}

// The configuration as the device keeps it between two starts: for each group of players the document and its tag.
namespace StaticData {

// The name under which a player's configuration is downloaded, kept and looked up.
std::string GroupName(const std::string& playerGroup);
// Where it is downloaded; new at every call, so that nothing on the way answers from memory.
std::string Address(const std::string& group);

// Null, with a reason for the log, when the document holds no configuration. May run on any thread, like those below.
std::shared_ptr<const Net::Static::Static> Read(std::string document, std::string& error);

std::string CacheTag(const std::string& group);  // empty when there is none
void SaveToDisk(const std::string& group, std::string_view document, const std::string& tag);
// Null when it is not there or not as it was kept.
std::shared_ptr<const Net::Static::Static> LoadFromDisk(const std::string& group, std::string& error);
// The one that was kept last, whoever it was for; null when there is no good one.
std::shared_ptr<const Net::Static::Static> LoadLast();

}  // namespace StaticData
