#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "base/Owner.h"
#include "content/Stock.h"
#include "game/core/Background.h"

inline namespace Engine {
struct HttpCall;
}

namespace Objects {

// The path of a downloaded file, by its checksum. Also of files about the whole download, such as "list.json".
std::string ArrivedPath(std::string_view name);

// Downloads a file of the server's content in parts. After a lost connection or a restart of the game it continues with the
// next part.
class Parcel {
 public:
    enum class Outcome { OnItsWay, Kept, Damaged, Missing, NoAnswer, NoRoom };
    static constexpr float kSilence = 10;  // seconds without data until the connection counts as lost

    // The size of a part: about what the connection transfers in a second, so that no more is lost when it breaks.
    struct Pace {
        std::size_t Bytes = 64 << 10;

        void Learn(double seconds);
    };

    Parcel(const Thing& thing, const std::string& address, Pace& pace);

    Outcome Step();  // call every frame until it returns something other than OnItsWay

    std::int64_t Size() const { return _thing.Size; }
    const std::string& Name() const { return _thing.Name; }
    std::int64_t Gained() const;  // bytes that this object has downloaded
    std::int64_t Downloaded() const;

 private:
    void Ask();

    const Thing _thing;
    const std::string _url, _part;
    Pace& _pace;
    std::string _bytes;
    std::int64_t _before = 0;  // bytes that were already on the disk
    std::size_t _asked = 0;
    double _askedAt = 0;
    std::shared_ptr<HttpCall> _call;
    std::shared_ptr<Background<Outcome>> _keeping;
    bool _isRetry = false;
    Owner _owner;
};

}  // namespace Objects
