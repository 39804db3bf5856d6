#pragma once

#include <cstdint>

// Error codes of the server's replies. The game uses the same codes when it refuses an action itself.
namespace ErrorConsts {

enum General : std::int32_t {
    NO_REPLY = 0,
    NETWORK_ERROR = 1,
    NOT_EXECUTED = 2,  // not done now, for example after an error in the same pack; the player sees no error
    REFUSED = 3,       // invalid, or not allowed for this account
    OTHER_KEY = 4,     // the game and the server have different values of SKey (content/ProjectData.json)
    MAINTENANCE = 7,
    OTHER_DEVICE = 11,      // the player has logged in on another device
    UNKNOWN_SESSION = 14,   // the session has ended or never existed
    STILL_LOGGED_IN = 18,   // the reply to the last login is still valid
    NOT_ENOUGH = 20,        // the player has too few goods or too little money
    NOT_BUILT_YET = 22,     // the server doesn't know the method
    TOO_MANY_GUESTS = 429,  // too many new players from this address; also used as the HTTP status
};

// Used only inside the game.
enum Guard : std::int32_t {
    ALREADY_WAITING = 90000,
    RESET_PENDING = 90001,
    ON_FRIEND_FARM = 90003,
    LEVEL_TOO_LOW = 90004,
    SLOT_WAITING = 90005,
};

namespace Player {
enum : std::int32_t {
    DAY_NOT_CHANGED = 23,
    DELETION_REFUSED = 80,
    NO_PLAYER_WITH_SEQ = 212,
    NO_GOLDEN_TREE = 910,
    INCORRECT_GOLDEN_TREE_INTERVAL = 911,
    ID_TAKEN = 956,
};
}  // namespace Player

namespace Builds {
enum : std::int32_t {
    NO_SUCH_BUILDING = 100,
    BUILDING_IS_NOT_MOVABLE = 101,
    NO_BUILDING_INFO = 107,
    NO_LEVEL_PRICE_FOR_BUILDING = 108,
    BUILDING_LIMIT_REACHED = 109,
    BUILDING_NOT_SALABLE = 112,
    NOT_COMPLETED = 114,
    GRASS_LIMIT_EXCEEDED = 115,
    GRASS_SPEED_EXCEEDED = 116,
    CHEST_IS_CLOSED = 117,
    NO_SPRINKLER_FOR_GRASS = 119,
    MISMATCHED_BID = 122,
    TREE_STILL_FRUITS = 145,
    NO_BUILDING_SLOT = 159,
    BUILDING_NOT_SALABLE_OUTSIDE_SEASON = 213,
    BUILDING_NOT_GIFTABLE = 214,
};
}  // namespace Builds

namespace Regions {
enum : std::int32_t {
    REGION_NOT_EXISTS = 102,
    REGION_IS_ALREADY_OPEN = 103,
    INSUFFICIENT_PLAYER_LEVEL = 104,
    NO_REQUIRED_REGION = 105,
    NO_REQUIRED_BUILDING = 106,
    REGION_IS_UNAVAILABLE = 110,
    AREA_IS_OCCUPIED = 111,
    ALREADY_PAID = 118,
};
}  // namespace Regions

namespace Slots {
enum : std::int32_t {
    BUILDING_HAS_MAXIMUM_SLOTS = 125,
    BUILDING_HAS_NO_SLOTS = 126,
    INCORRECT_SLOT_PRODUCT = 127,
    SLOT_NOT_EXISTS = 128,
    PRODUCTION_IS_UNAVAILABLE = 129,
    SLOT_IN_PROCESS = 130,
    SLOT_BELONGS_TO_ANOTHER_BUILDING = 132,
    SLOT_IS_EMPTY = 133,
    SLOT_STILL_PRODUCING = 134,
    OTHER_CHEST_IS_LOCK_PICKING = 135,
    NECTAR_IN_REQUEST_EXCEEDED = 136,
    NECTAR_IN_HIVE_EXCEEDED = 137,
    INSUFFICIENT_PLAYER_LEVEL_TO_CANCEL = 138,
    INCORRECT_SLOT_TO_FERTILIZE = 140,
    SLOT_IS_ALREADY_FERTILIZED = 141,
    SLOT_IS_PRODUCING = 142,
    CHEST_IS_ALREADY_OPEN = 143,
    UNABLE_TO_ACCELERATE_SLOT = 144,
    SLOT_CANT_BE_CANCELLED = 160,
    DROPPED_PRODUCT_NOT_SELECTED = 161,
    NO_OPTIONS_TO_SELECT = 162,
    NO_PRODUCT_IN_SELECTION_LIST = 163,
};
}  // namespace Slots

namespace Adv {
enum : std::int32_t {
    ADV_ACCELERATIONS_EXCEEDED_FOR_SLOT = 146,
    DAILY_ADV_ACCELERATIONS_EXCEEDED = 147,
    INCORRECT_ADV_ACCELERATION_INTERVAL = 148,
    INSUFFICIENT_LEVEL_FOR_ADV = 149,
};
}  // namespace Adv

namespace ChainTasks {
enum : std::int32_t {
    MECHANICS_DISABLED = 534,
    NO_CHAIN_TASK = 535,
    NOT_COMPLETED = 536,
    ALREADY_REWARDED = 537,
    NO_CHAIN_TASK_INFO = 538,
};
}  // namespace ChainTasks

namespace Daily {
enum : std::int32_t {
    NO_ACTIVE_DAILY = 921,
    DAY_NOT_AVAILABLE = 922,
    NO_DAILY_DATA = 923,
    ALREADY_REWARDED = 924,
};
}  // namespace Daily

namespace Seasons {
enum : std::int32_t {
    NO_ACTIVE_SEASON = 520,
    SP_ALREADY_PURCHASED = 533,
};
}  // namespace Seasons

namespace Sales {
enum : std::int32_t {
    NO_COIN_OF_LUCK = 600,
    COIN_OF_LUCK_EXPIRED = 601,
    NO_COIN_OF_LUCK_IN_CONFIG = 602,
    COIN_OF_LUCK_UNAVAILABLE = 603,
    COIN_OF_LUCK_BAD_CONFIG = 604,
};
}  // namespace Sales

namespace Trades {
enum : std::int32_t {
    NOT_ENOUGH_FOR_OFFER = 50,
    OFFER_CHANGED = 139,
    PRODUCT_IN_SLOT = 174,
    SLOT_MISSING = 175,
    NO_SUCH_SELLER = 176,
    INCORRECT_PRODUCT = 177,
    PRICE_HIGHER_THAN_POSSIBLE = 178,
    PRICE_LOWER_THAN_POSSIBLE = 179,
    NO_PRODUCT_IN_SLOT = 180,
    PRODUCT_NOT_SOLD = 181,
    PRODUCT_ALREADY_PURCHASED = 182,
    IMPOSSIBLE_RETURN_PURCHASED_PRODUCT = 183,
    BUYING_FROM_YOURSELF_IMPOSSIBLE = 186,
    MARKET_NOT_BUILT = 187,
    NO_SLOT_FOR_PURCHASE = 188,
    NOT_HIRED_YET = 558,
    DELIVERY_QUANTITY_UNKNOWN = 562,
    REFRESH_IN_PROGRESS = 999,
};
}  // namespace Trades

namespace Friends {
enum : std::int32_t {
    PLAYER_INCOMING_EXPIRE = 173,
    OTHER_FRIENDS_LIMIT = 189,
    PLAYER_ADD_REQUEST_ALREADY_SEND = 191,
    PLAYER_ADD_REQUEST_SELF = 192,
    PLAYER_ALREADY_IN_FRIENDS = 193,
    SELF_FRIENDS_LIMIT = 194,
    PLAYER_NOT_FRIEND = 195,
};
}  // namespace Friends

namespace Messages {
enum : std::int32_t {
    INTERVAL_FAILED = 196,
    MISSING_OR_EXPIRED = 197,
    IS_NOT_REQUEST = 198,
    OWN_REQUEST_NOT_ALLOWED = 199,
    MAIL_NOT_EXIST = 230,
};
}  // namespace Messages

namespace Lighthouse {
enum : std::int32_t {
    NO_ORDER = 220,
    ALL_FILLED = 221,
    OTHER_CARRIAGE = 222,
    BOX_FILLED = 223,
    NOT_IN_THE_WAY = 228,
    IN_THE_WAY = 229,
};
}  // namespace Lighthouse

namespace BoatStore {
enum : std::int32_t {
    ALREADY_UPDATED = 913,
};
}  // namespace BoatStore

namespace BoatRental {
enum : std::int32_t {
    HIRE_DELIVERY_NOT_AVAILABLE = 555,
    ALREADY_HIRE = 556,
    HIRE_NOT_AVAILABLE = 557,
    NOT_HIRED_YET = 558,
    NOT_READY = 559,
    ORDERED_PRODUCT_NOT_AVAILABLE = 560,
    DELIVERY_ITEM_UNKNOWN = 561,
    DELIVERY_QUANTITY_UNKNOWN = 562,
    FREE_DELIVERY_ENDED = 563,
};
}  // namespace BoatRental

namespace Vegetables {
enum : std::int32_t {
    GREENHOUSE_NOT_EXISTS = 10001,
    GREENHOUSE_IS_OCCUPIED = 10002,
    GREENHOUSE_IS_EMPTY = 10003,
    GREENHOUSE_AT_MAX_LEVEL = 10004,
    GROWING_IS_FINISHED = 10005,
    NO_SUCH_BOOSTER = 10006,
    BOOSTER_UNAVAILABLE = 10007,
    NOT_ENOUGH_ENERGY = 10008,
    WORKER_ALREADY_HIRED = 10009,
    WORKER_NOT_HIRED = 10010,
    WORKER_ALREADY_FED = 10011,
    FRIEND_HELP_ALREADY_DONE = 10012,
    NO_CURRENT_EVENT = 10013,
    INCORRECT_EVENT_OPTION = 10014,
    CURRENT_EVENT_SELECTED = 10015,
    NO_AVAILABLE_EVENTS = 10016,
    INCORRECT_EVENT_TIMING = 10017,
    GROWING_IS_NOT_FINISHED = 10018,
    WORKER_UNAVAILABLE = 10018,
    INCORRECT_GROW_STAGE = 10019,
    REWARDS_ALREADY_CALCULATED = 10020,
    REWARDS_NOT_AVAILABLE = 10021,
    REWARDS_ALREADY_GIVEN = 10022,
    WORKER_IS_NOT_AVAILABLE_YET = 10023,
    GREENHOUSE_UPGRADE_NOT_AVAILABLE_YET = 10024,
    NO_LOCAL_RATING = 10025,
    FRIEND_GREENHOUSE_IS_EMPTY = 10032,
    GREENHOUSE_BEH_NOT_EXISTS = 10098,
    VEGETABLE_NOT_EXISTS = 10099,
};
}  // namespace Vegetables

}  // namespace ErrorConsts
