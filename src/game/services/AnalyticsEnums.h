#pragma once

// The words of the statistics. Their names are what is sent: "___" and "_" become a space, "__" a dash.

enum class ActionType { get, spent, upgrade, buy, remove, add_slot, advertising };

enum class ActionGroup {
    achievement, ad___theater, area_unlock, area, bank, barn, boat, building, buildings_build_finish, buildings_build, buildings_produce,
    buildings_repair, chat, chest, daily_raiting, daily_task, daily_bonus, decor, diamonds_mining, event_quest, event_season, fields, flags,
    friend_chat, gift_map, gift, gh_grow, gh_raiting, gh_build, gh_upgrade, gustav_shop, in__app, level_up, lighthouse, lucas_catalyst,
    mail_reward, market__on__the__radio, mining, money_tree, my_market_friends, my_market, objects_repair, pier, pig_bank, plant, plants_delete,
    plants_produce, plants, produce, season_mission, slot, social, speed_up, sprinkle, storage_upgrade, submarine, toy_boat, trigger, tunnel,
    warehouse, by_water_pack, by_water, by_time, gh_event, booster,
};

enum class ActionName {
    achievement_reward, ad___theater, ad_free, add_res, add_res_rw, add_slot, add_try, animals, area_clean, area_expansion, battlepass,
    boat_reward, boat_sell, build_add_slot, build, buildings_build_finish, buildings_repair, chest_balance, chest_get, chest_key, chest_open,
    close_window, coin_of_luck, coin_store, daily_raiting, decor, delivery, diamond_store, diamonds_mining_hire, diamonds_mining_reward,
    discount_store, download_res, event_season, extra_rewards, fill_order, flags_buy, free, friend_chat, gift_map, gift, gh_build,
    gustav_shop_buy, gustav_shop_update, hire, irma, levelup_reward, login, lucas_catalyst_boost, mail_reward, market__on__the__radio_add_res,
    market__on__the__radio_buy, market__on__the__radio_friend_buy, mining_reward, mining, money_tree, my_market_own_get, my_market_own_sell,
    objects_repair, order_reward, pier_gift, pier_reward, pier_sell, pig_bank, plants_buy, plants_delete, produce_add_res, produce_cancel,
    produce_double_harvest, produce, purchase_of_coins, purchase_of_diamonds, res_return, reward, rewards, sale_store, sale, sell, simple,
    skip_task, special, speed_up, sprinkle, storage_upgrade, submarine_fill_res, submarine_reward, toy_boat_buy, toy_boat_hire, tunnel_reward,
    tunnel_sell, stages_reward, personal_best, friends, gh_grow, local, global, by_water_pack, by_water, by_time, gh_event, gh_upgrade, booster,
};

enum class LoadingStage {
    init_global, activate_login_os, auth_login_os, auth_login_server, get_user_data, upload_update_info, game_screen_opened,
};

enum class ChestActionType { get, open, balance };
enum class ChestType { area, underwater };
enum class ChestSource { tree, stone, area, submarine };
enum class OrderTraders { irma, lucas, pier, tunnel, submarine, lighthouse };
enum class OrderStatus {
    reject, generate, complete, time_is_over, start, drifting, submarine_back, finish, generated, opened, completed_send, completed_arrived,
    completed_collected,
};
enum class AdvertisingStatus { started, finished };
enum class AnalyticSaleType { sales_regular, sales_situational, sales_launched };
enum class AnalyticSaleStatus { started, watched, bought };
enum class AnalyticEventSeasonStatus { unlock, collect, collect_premium };
enum class AnalyticEventGreenhouseStatus { start, size_N, finish };
