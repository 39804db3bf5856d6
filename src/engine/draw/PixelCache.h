#pragma once

#include <cstddef>
#include <cstdint>
#include <list>

inline namespace Engine {

// A ring buffer for pixels that can be computed again at any time, such as unpacked and scaled sprites. When its end is
// reached, it starts over and drops the oldest pixels. So it never grows, and nothing has to be freed. Main thread only.
class PixelCache {
 public:
    static constexpr std::size_t kPixels = 24 << 20;  // 96 MB

    // Makes the system provide all of the memory in advance. That may take long, so it happens on a thread of its own.
    static void Prefetch();

    class Block {
     public:
        Block() = default;
        Block(const Block&) = delete;
        ~Block() { Free(); }

        std::uint32_t* Pixels() const { return _pixels; }  // null when they have been dropped, or before Allocate
        std::uint32_t* Allocate(std::size_t count);        // makes room for `count` pixels; their colours are undefined
        void Free();

     private:
        std::uint32_t* _pixels = nullptr;
        std::list<Block*>::iterator _listed;
    };
};

}  // namespace Engine
