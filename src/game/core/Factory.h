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

// The catalogue of the game's content: pictures, sounds, colours and templates by id. Most of it comes with the game, some from
// its server.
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
        const char* Lacks = nullptr;  // the key of the text that says why the game starts without some of it
    };

    static Factory& Instance();

    // A new object of the interface; null when there is none of that name.
    Object* GetSeasonGuiIcon(std::string_view id, Object* parent = nullptr) const;  // "gui_icon_winter"

    // Each is empty when there is no such picture.
    Sprite GetIcon(std::string_view name) const;
    Sprite GetShopIcon(std::string_view kind) const;  // of a kind of building
    Sprite GetLanguageSprite(int language) const;     // by ELanguage
    Sprite GetCustomerBackSprite(std::string_view id) const;
    Sprite GetSeasonLogo(std::string_view id) const;
    Sprite GetCustomSprite(std::string_view id) const;
    Sprite GetVegetableIcon(std::string_view id) const;
    Sprite GetStiker(std::string_view id) const;
    // Ids of those that may be sent. Old messages also show those in stickers/withdrawn/.
    std::vector<std::string> GetStikers() const;

    std::string GetSound(std::string_view id) const;              // its id for Sound::Play; "" when there is none
    std::optional<Vec2> GetToolDelta(std::string_view id) const;  // from the finger to the dragged tool
    TextColorSet GetTextColorSet(std::string_view id) const;      // white on black when there is none

    // What the server told of its content when it was asked whether it is there; empty: there is nothing to get.
    std::string Offered;
    // Fetches what of it this game lacks, before the login. What has arrived stands over what the game brought.
    Routine LoadAssetCatalog(std::function<void(const AssetCatalogProgress&)> progress,
                             std::function<void(const AssetCatalogResult&)> end) const;

    ApplicationBuildData AppData;

 private:
    Factory();
};

}  // namespace Objects
