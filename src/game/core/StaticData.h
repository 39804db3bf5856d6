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
// The URL of the configuration. The time is part of it, so that no cache on the way answers.
std::string Address(const std::string& group);

// Reads the document that the server has sent for this group. Returns null, and sets `error` for the log, when it is no
// configuration. Any thread may call this and the functions below.
std::shared_ptr<const Net::Static::Static> Read(std::string document, const std::string& group, std::string& error);

std::string CacheTag(const std::string& group);  // empty when there is none
void SaveToDisk(const std::string& group, std::string_view document, const std::string& tag);
// Returns null when the document is missing, or has changed since it was saved.
std::shared_ptr<const Net::Static::Static> LoadFromDisk(const std::string& group, std::string& error);
// The configuration that was saved last, for whichever group; null when there is no valid one.
std::shared_ptr<const Net::Static::Static> LoadLast();

}  // namespace StaticData
