#pragma once

#include <cstddef>
#include <cstdint>
#include <list>

inline namespace Engine {

// A ring buffer for pixels that can be computed again at any time, such as unpacked and scaled sprites. When its end is
// reached, it starts over and drops the oldest pixels. So it never grows, and nothing has to be freed. Main thread only.
class Shelf {
 public:
    static constexpr std::size_t kPixels = 24 << 20;  // 96 MB

    // Makes the system provide all of the memory in advance. That may take long, so it happens on a thread of its own.
    static void Fetch();

    class Place {
     public:
        Place() = default;
        Place(const Place&) = delete;
        ~Place() { Leave(); }

        std::uint32_t* Pixels() const { return _pixels; }  // null when they have been dropped, or before Take
        std::uint32_t* Take(std::size_t count);            // gets room for so many; their colours are undefined
        void Leave();

     private:
        std::uint32_t* _pixels = nullptr;
        std::list<Place*>::iterator _listed;
    };
};

}  // namespace Engine
