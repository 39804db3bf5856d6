#pragma once

#include <cstddef>
#include <cstdint>
#include <list>

inline namespace Engine {

// Memory for pixels that can be made again at any time, such as unpacked and scaled sprites. It is given out from one end to the
// other and then from the beginning again: what lies there goes. So it never grows, and nobody has to tidy it up. Main thread
// only.
class Shelf {
 public:
    static constexpr std::size_t kPixels = 24 << 20;  // 96 MB

    // Gets all of it from the system, which may take long, on a thread of its own.
    static void Fetch();

    class Place {
     public:
        Place() = default;
        Place(const Place&) = delete;
        ~Place() { Leave(); }

        std::uint32_t* Pixels() const { return _pixels; }  // null when they are gone, or never were
        std::uint32_t* Take(std::size_t count);            // room for so many, without any colour yet
        void Leave();

     private:
        std::uint32_t* _pixels = nullptr;
        std::list<Place*>::iterator _listed;
    };
};

}  // namespace Engine
