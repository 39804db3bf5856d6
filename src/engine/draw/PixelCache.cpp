#include "engine/draw/PixelCache.h"

#include <sys/mman.h>

#include <new>
#include <thread>

#include "base/Fault.h"

inline namespace Engine {

namespace {

constexpr std::size_t kPage = 2 << 20;

struct Memory {
    std::uint32_t* const begin = [] {
        constexpr std::size_t kBytes = PixelCache::kPixels * sizeof(std::uint32_t);
        void* const memory = mmap(nullptr, kBytes, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
        if (memory == MAP_FAILED) throw std::bad_alloc();
        madvise(memory, kBytes, MADV_HUGEPAGE);  // the system provides one large page much faster than 512 small ones
        return static_cast<std::uint32_t*>(memory);
    }();
    std::size_t next = 0;
    std::list<PixelCache::Block*> taken;  // the oldest first; these will be dropped next

    void Clear(std::size_t count) {
        while (!taken.empty() && taken.front()->Pixels() >= begin + next && taken.front()->Pixels() < begin + next + count)
            taken.front()->Free();
    }
};
Memory& The() {
    static Memory& memory = *new Memory;
    return memory;
}

}  // namespace

std::uint32_t* PixelCache::Block::Allocate(std::size_t count) {
    Assert(count <= kPixels, "the picture fits into the cache");
    Free();
    Memory& memory = The();
    if (count > kPixels - memory.next) memory.Clear(kPixels), memory.next = 0;
    memory.Clear(count);
    _pixels = memory.begin + memory.next;
    _listed = memory.taken.insert(memory.taken.end(), this);
    memory.next += count;
    return _pixels;
}

void PixelCache::Prefetch() {
    std::thread([begin = reinterpret_cast<char*>(The().begin)] {
        for (std::size_t at = 0; at < kPixels * sizeof(std::uint32_t); at += kPage)
            madvise(begin + at, kPage, MADV_POPULATE_WRITE);
    }).detach();
}

void PixelCache::Block::Free() {
    if (!_pixels) return;
    The().taken.erase(_listed);
    _pixels = nullptr;
}

}  // namespace Engine
