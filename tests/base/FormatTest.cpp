#include "base/Format.h"

#include <gtest/gtest.h>

TEST(Format, WritesNumbersAsPeopleDo) {
    EXPECT_EQ(Format("{0} {1} {2} {3}", 0.1f, 1e9, 0.00001, -2.5), "0.1 1000000000 0.00001 -2.5");
}
