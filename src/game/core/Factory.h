#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Names.h"
#include "engine/Routine.h"
#include "engine/draw/Sprite.h"

// The game's content by id: pictures, sounds, colours and templates. Most of it comes with the game, some is downloaded from
// the server.
namespace Objects {

struct ApplicationBuildData {
    std::string version, number, engine, postfix;
};

class Factory {
 public:
    struct AssetCatalogProgress {
        std::int64_t Size = 0, Downloaded = 0;  // bytes
        float Speed = 0;                        // bytes a second
    };
    struct AssetCatalogResult {
        bool Error = false;
        std::string ErrorMsg;
        std::int64_t Size = 0, Downloaded = 0;
        double DownloadTime = 0;      // seconds
        const char* Lacks = nullptr;  // the key of the text that says what is missing; null: nothing
    };

    static Factory& Instance();

    // Returns a new object of the interface, or null when there is no icon of that name.
    Object* GetSeasonGuiIcon(std::string_view id, Object* parent = nullptr) const;  // "gui_icon_winter"

    // These return an empty sprite when there is no such picture.
    Sprite GetIcon(std::string_view name) const;
    Sprite GetShopIcon(std::string_view kind) const;  // of a kind of building
    Sprite GetLanguageSprite(int language) const;     // by ELanguage
    Sprite GetCustomerBackSprite(std::string_view id) const;
    Sprite GetSeasonLogo(std::string_view id) const;
    Sprite GetCustomSprite(std::string_view id) const;
    Sprite GetVegetableIcon(std::string_view id) const;
    Sprite GetStiker(std::string_view id) const;
    // The ids of the stickers that players may send. GetStiker also finds withdrawn ones, for old messages.
    std::vector<std::string> GetStikers() const;

    std::string GetSound(std::string_view id) const;              // its id for Sound::Play; "" when there is none
    std::optional<Vec2> GetToolDelta(std::string_view id) const;  // from the finger to the dragged tool
    TextColorSet GetTextColorSet(std::string_view id) const;      // white on black when there is none

    // The server's description of its content (Offer::Text), from the connection check. Empty: there is nothing to download.
    std::string Offered;
    // Downloads the server's content that this game lacks, before the login. It replaces files that came with the game.
    Routine LoadAssetCatalog(std::function<void(const AssetCatalogProgress&)> progress,
                             std::function<void(const AssetCatalogResult&)> end) const;

    ApplicationBuildData AppData;

 private:
    Factory();
};

}  // namespace Objects
