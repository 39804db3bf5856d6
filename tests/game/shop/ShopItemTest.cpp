#include "game/shop/ShopItem.h"

#include <gtest/gtest.h>

TEST(ShopItem, CutsLongWordsBetweenSyllables) {
    struct Case {
        const char *name, *caption;
    };
    const Case cases[] = {
        {"Hühnerstall", "Hühnerstall"},  // wide enough
        {"Flower bed with roses", "Flower bed with roses"},
        {"Marmeladenküche", "Marmela \n denküche"},
        {"Разбрызгиватель", "Разбрызги \n ватель"},
    };
    for (const Case& one : cases) EXPECT_EQ(ShopItem::BreakCaption(one.name), one.caption);
}
