#include <gtest/gtest.h>

#include "base/Json.h"
#include "records/Bounds.h"
#include "records/Buildings.h"
#include "records/Player.h"
#include "records/Sea.h"
#include "records/Shop.h"
#include "records/Slots.h"
#include "records/Social.h"

namespace {

using namespace Net::AuthResponse;

TEST(Player, LoginReplyWithMissingAndEmptyMembers) {
    AuthResponse reply;
    std::string error;
    ASSERT_TRUE(FromJson(R"({"time":5,"player":{"_id":"a","level":null,"oneoff":null,"custom":{"barnLevel":3,"deliveryId":"x"},
        "slots":[{"id":7,"bid":1,"pid":"wheat","axel":true}],"friends":{"list":{"1234":{"name":"Ann"}}},
        "piggybank":{"Current":{"lockedTo":9}},"expedition":{}}})",
                         reply, &error))
        << error;
    ASSERT_TRUE(reply.Player);
    EXPECT_EQ(reply.Player->Level, 0);
    EXPECT_EQ(reply.Player->Custom.at("barnLevel").Text, "3");
    EXPECT_TRUE(reply.Player->Slots.at(0)->Accelerate);
    EXPECT_EQ(reply.Player->Friends->List.at(1234)->Name, "Ann");
    EXPECT_EQ(reply.Player->PiggyBank->Current->LockedTo, 9);
    EXPECT_FALSE(reply.Player->Expedition->Timer);
    EXPECT_FALSE(reply.Player->Season);
}

TEST(Player, KeepsLargeIds) {
    AuthResponse reply;
    ASSERT_TRUE(FromJson(R"({"player":{"seq":9223372036854775807,"builds":[{"id":1798562153000123456}],
        "slots":[{"bid":1798562153000123456}],"service":{"indexId":1798562153000123457}}})",
                         reply));
    Bounds::Keep(reply);
    EXPECT_EQ(reply.Player->ShortUid, 9223372036854775807);
    EXPECT_EQ(reply.Player->Slots[0]->Bid, reply.Player->Builds[0]->Id) << "the slot still belongs to its building";
    EXPECT_EQ(reply.Player->Service.IndexId, 1798562153000123457);
}

}  // namespace
