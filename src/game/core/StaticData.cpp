#include "game/core/StaticData.h"

#include "base/Clock.h"
#include "base/Fields.h"
#include "base/StringUtils.h"
#include "engine/Files.h"
#include "game/core/Global.h"
#include "game/core/ProjectData.h"
#include "records/static/Static.h"

namespace StaticData {

namespace {

// The group comes from a reply. It is encoded so that it can't lead to another file or address.
std::string Encoded(std::string_view group) { return StringUtils::PercentEncoded(group, "_-"); }

constexpr const char* kLast = "static.last";  // the file that names the group whose document was saved last

std::string FileOf(const std::string& group, const char* ending) { return Files::Data("static" + Encoded(group) + ending); }

// The contents of the ".cache" file: the document's tag, and on the next line the document's hash.
std::string About(const std::string& tag, std::string_view document) {
    return tag + "\n" + std::to_string(std::hash<std::string_view>()(document));
}

}  // namespace

std::string GroupName(const std::string& playerGroup) {
    return playerGroup.empty() && ProjectData::Instance().UseSubDomain() ? "Baseline" : playerGroup;
}

std::string Address(const std::string& group) {
    const std::string seconds = "v=" + std::to_string(std::int64_t(UtcSeconds()));
    const std::string base = Global::Instance()->StaticDataURL();
    if (ProjectData::Instance().UseSubDomain()) return base + "/" + Encoded(group) + ".json?" + seconds;
    return base + "?" + (group.empty() ? "" : "group=" + Encoded(group) + "&") + seconds;
}

std::string CacheTag(const std::string& group) {
    const std::string about = Files::Read(FileOf(group, ".cache")).value_or(""), tag = about.substr(0, about.find('\n'));
    return Shapes::KeyNumber(tag) ? tag : "";
}

void SaveToDisk(const std::string& group, std::string_view document, const std::string& tag) {
    // The document first: with the tag alone the game would not ask for the document again.
    if (Files::Write(FileOf(group, ".data"), document)) Files::Write(FileOf(group, ".cache"), About(tag, document));
    Files::Write(Files::Data(kLast), group);
}

std::shared_ptr<const Net::Static::Static> Read(std::string document, const std::string& group, std::string& error) {
    const auto configuration = std::const_pointer_cast<Net::Static::Static>(Net::Static::Load(std::move(document), &error));
    if (!configuration) return nullptr;
    if (configuration->BuildDatas.empty()) return error = "it holds no buildings", nullptr;
    configuration->Group = group;  // a server may send a document without the group's name, or the same one to several groups
    return configuration;
}

std::shared_ptr<const Net::Static::Static> LoadFromDisk(const std::string& group, std::string& error) {
    auto document = Files::Read(FileOf(group, ".data"));
    if (!document || document->empty()) return error = "there is no document", nullptr;
    if (Files::Read(FileOf(group, ".cache")) != About(CacheTag(group), *document))
        return error = "it has changed since it was saved", nullptr;
    return Read(std::move(*document), group, error);
}

std::shared_ptr<const Net::Static::Static> LoadLast() {
    const auto group = Files::Read(Files::Data(kLast));
    std::string error;
    return group ? LoadFromDisk(*group, error) : nullptr;
}

}  // namespace StaticData
