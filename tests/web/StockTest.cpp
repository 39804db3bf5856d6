#include "content/Stock.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "TempFolder.h"

namespace fs = std::filesystem;

// Another machine may compress the same picture into other bytes. Caches keep a file for ever, so other bytes need another
// name.
TEST(Stock, GivesARepackedPictureANewFileName) {
    const TempFolder folder;
    const std::string sprites = folder.Path + "/sprites", published = folder.Path + "/published";
    fs::create_directories(sprites);
    for (const std::string strips : {"packed", "packed otherwise"}) {
        const PackedSprite picture{.Id = "map/carousel",
                                   .Size = std::ssize(strips),
                                   .Width = 1,
                                   .Height = 1,
                                   .Kept = {0, 0, 1, 1},
                                   .Front = {0, 0},
                                   .Sum = "its look"};
        std::ofstream(sprites + Pack::kName, std::ios::binary)
            << Pack::Head({.Version = PackIndex::kVersion, .Sprites = {picture}}) << strips;
        const Stock stock(folder.Path + "/content");
        stock.WriteTo(published);
        ASSERT_EQ(stock.List.Things.size(), 1u);
        EXPECT_EQ(fs::file_size(published + "/" + stock.List.Things[0].File()), std::uintmax_t(stock.List.Things[0].Size));
    }
}
