#include "game/core/Parcel.h"

#include <pugixml.hpp>

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <utility>

#include "base/CryptoUtils.h"
#include "base/Format.h"
#include "content/Pack.h"
#include "engine/Files.h"
#include "engine/Http.h"
#include "engine/Time.h"

namespace Objects {

namespace {

using Outcome = Parcel::Outcome;

// Refuses deeply nested templates: the functions that read them are recursive. Those of the game are flat.
bool IsTemplate(const std::string& text) {
    struct Walk : pugi::xml_tree_walker {
        bool for_each(pugi::xml_node&) override { return depth() < 50; }
    } walk;
    pugi::xml_document document;
    return document.load_buffer(text.data(), text.size(), pugi::parse_default | pugi::parse_fragment) && document.traverse(walk);
}

// A sprite is sent as a pack with only this sprite. Its checksum is that of the pixels, not of the file.
bool IsSprite(const std::string& file, const Thing& thing) {
    const auto pack = Pack::Open(file);
    if (!pack || pack->Index.Sprites.size() != 1) return false;
    const PackedSprite& sprite = pack->Index.Sprites[0];
    return "sprites/" + sprite.Id == thing.Name && pack->SumOf(sprite) == thing.Sum;
}

// Checks the bytes and saves them. Slow, so it runs on another thread.
Outcome Keep(const Thing& thing, const std::string& bytes) {
    const std::string path = ArrivedPath(thing.Sum), fresh = path + ".new";
    if (std::int64_t(bytes.size()) != thing.Size) return Outcome::Damaged;
    if (!thing.Name.starts_with("sprites/")) {
        if (CryptoUtils::GetSHA256Hash(bytes) != thing.Sum) return Outcome::Damaged;
        if (thing.Name.starts_with("templates/") && !IsTemplate(bytes)) return Outcome::Damaged;
        return Files::Write(path, bytes) ? Outcome::Kept : Outcome::NoRoom;
    }
    if (!Files::Write(fresh, bytes)) return Outcome::NoRoom;
    if (IsSprite(fresh, thing) && std::rename(fresh.c_str(), path.c_str()) == 0) return Outcome::Kept;
    Files::Remove(fresh);
    return Outcome::Damaged;
}

}  // namespace

std::string ArrivedPath(std::string_view name) { return Files::Data("arrived/" + std::string(name)); }

void Parcel::Pace::Learn(double seconds) {
    if (seconds < 0.5) Bytes = std::min<std::size_t>(Bytes * 2, 1 << 20);
    if (seconds > 2) Bytes = std::max<std::size_t>(Bytes / 2, 16 << 10);
}

Parcel::Parcel(const Thing& thing, const std::string& address, Pace& pace)
    : _thing(thing), _url(address + thing.File()), _part(ArrivedPath(thing.Sum) + ".part"), _pace(pace) {
    _bytes = Files::Read(_part).value_or("");
    if (std::int64_t(_bytes.size()) >= thing.Size) _bytes.clear();
    _before = std::int64_t(_bytes.size());
    Ask();
}

Parcel::Outcome Parcel::Step() {
    if (_keeping) {
        if (!_keeping->IsDone) return Outcome::OnItsWay;
        const bool threw = !_keeping->Error.empty();  // the file's format is invalid
        const Outcome outcome = threw ? Outcome::Damaged : _keeping->Value;
        if (outcome != Outcome::Damaged || _isRetry) return outcome;
        _isRetry = true;
        _keeping.reset();
        Ask();
        return Outcome::OnItsWay;
    }
    if (!_call->IsDone) return Outcome::OnItsWay;
    const HttpAnswer& answer = _call->Answer;
    if (answer.Status == 404) return Outcome::Missing;
    if ((answer.Status != 200 && answer.Status != 206) || answer.Body.empty()) return Outcome::NoAnswer;
    if (answer.Status == 200) _bytes.clear();  // the server has sent the whole file, not the part
    if (answer.Body.size() == _asked) _pace.Learn(Time::RealNow() - _askedAt);
    _bytes += answer.Body;
    if (answer.Status == 206 && std::int64_t(_bytes.size()) < _thing.Size) {
        std::ofstream(_part, std::ios::binary | std::ios::app) << answer.Body;
        Ask();
        return Outcome::OnItsWay;
    }
    Files::Remove(_part);
    _keeping = InBackground([thing = _thing, bytes = std::exchange(_bytes, {})] { return Keep(thing, bytes); });
    return Outcome::OnItsWay;
}

std::int64_t Parcel::Gained() const { return (_keeping ? _thing.Size : std::int64_t(_bytes.size())) - _before; }

std::int64_t Parcel::Downloaded() const {
    if (_keeping) return _thing.Size;
    return std::int64_t(_bytes.size()) + std::int64_t(double(_asked) * double(_call->Progress));
}

void Parcel::Ask() {
    const std::size_t size = std::size_t(_thing.Size), from = _bytes.size();
    _asked = std::min(_pace.Bytes, size - from);
    _askedAt = Time::RealNow();
    HttpRequest request{.Url = _url, .IdleTimeout = kSilence, .Most = size};
    if (_asked < size) request.Headers = {{"Range", Format("bytes={0}-{1}", from, from + _asked - 1)}};
    _call = Http::Send(_owner, std::move(request));
}

}  // namespace Objects
