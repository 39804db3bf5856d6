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

// Where something lies that has arrived from the server, by its sum, or what belongs to all of it.
std::string ArrivedPath(std::string_view name);

// A file on its way from the server's content, part after part. What came of it before the line broke or the game ended need not
// come again.
class Parcel {
 public:
    enum class Outcome { OnItsWay, Kept, Damaged, Missing, NoAnswer, NoRoom };
    static constexpr float kSilence = 10;  // seconds until a line counts as broken

    // How much is asked for at once: what a line brings in about a second, so that no more is lost when it breaks.
    struct Pace {
        std::size_t Bytes = 64 << 10;

        void Learn(double seconds);
    };

    Parcel(const Thing& thing, const std::string& address, Pace& pace);

    Outcome Step();  // in every frame, until it says something else than OnItsWay

    std::int64_t Size() const { return _thing.Size; }
    const std::string& Name() const { return _thing.Name; }
    std::int64_t Gained() const;  // bytes that had not come before
    std::int64_t Downloaded() const;

 private:
    void Ask();

    const Thing _thing;
    const std::string _url, _part;
    Pace& _pace;
    std::string _bytes;
    std::int64_t _before = 0;  // bytes that had come already
    std::size_t _asked = 0;
    double _askedAt = 0;
    std::shared_ptr<HttpCall> _call;
    std::shared_ptr<Background<Outcome>> _keeping;
    bool _isSecond = false;
    Owner _owner;
};

}  // namespace Objects
