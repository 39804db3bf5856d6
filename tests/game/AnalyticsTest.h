#pragma once

#include "FarmTest.h"
#include "engine/Files.h"
#include "game/core/EventManager.h"
#include "game/core/Global.h"
#include "game/core/events/AppEvents.h"
#include "game/services/AnalyticsManager.h"
#include "platform/EventFile.h"

// Reads the analytics events from the files that the stand-ins for the services write.
struct AnalyticsTest : FarmTest {
    AnalyticsTest() {
        Files::Write(Files::Data("ProjectData.json"),
                     R"({"CurrencyService": "https://money.test", "CurrencyServiceKey": "s&cret"})");
        AnalyticsManager::Instance()->Init(false);
    }
    static void LogIn() {
        Global::Instance()->IsLoggedIn = Global::Instance()->IsAuth = true;
        EventManager::TriggerEvent(E_ServerAuthOK{});
    }

    // The events since the last call, one per line, without their times and the parameters that all of them have.
    static std::string Told(std::initializer_list<const char*> services = {"analytics", "attribution"}) {
        std::string told;
        for (const char* service : services) {
            const std::string all = Files::Read(EventFileOf(service)).value_or("");
            for (std::size_t from = 0; (from = all.find(" event ", from)) != all.npos; ++from) {
                const std::size_t end = std::min(all.find(" [Customer ID", from), all.find('\n', from));
                told += all.substr(from + 7, end - from - 7) + "\n";
            }
            Files::Remove(EventFileOf(service));
        }
        return told;
    }
};
