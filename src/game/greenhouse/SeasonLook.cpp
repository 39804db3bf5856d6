#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Templates.h"
#include "game/greenhouse/GreenhouseTexts.h"
#include "game/ui/WindowClass.h"

// Gives a picture or a text in the greenhouse windows the look of the contest's season. look="BgBack" names a picture in
// sprites/greenhouse/, look="HeaderMat" a colour in themes.xml.
class SeasonLook final : public Component, public IFromTemplate {
 public:
    void Read(const Attributes& attributes) override { _look = attributes.Text("look"); }
    void OnEnable() override {
        const std::string season = GreenhouseUtils::SeasonHere();
        if (season.empty() || season == _season) return;  // without a season it keeps the look of its template
        _season = season;
        const std::string id = GreenhouseUtils::LookHere(_look);
        if (auto* label = Get<Label>()) label->SetColors(id);
        if (auto* image = Get<Image>()) image->SetSprite(id);
    }

 private:
    std::string _look, _season;
};

template Component& AddNamed<SeasonLook>(Object&);
