#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Templates.h"
#include "game/greenhouse/GreenhouseTexts.h"
#include "game/ui/WindowClass.h"

// A picture or a text of the greenhouse windows that looks like the contest's season: look="BgBack" of the pictures in
// sprites/greenhouse/, look="HeaderMat" of the colours in themes.xml.
class SeasonLook final : public Component, public IFromTemplate {
 public:
    void Read(const Attributes& attributes) override { _look = attributes.Text("look"); }
    void OnEnable() override {
        const std::string season = GreenhouseUtils::SeasonHere();
        if (season.empty() || season == _season) return;  // then it keeps the look of its template
        _season = season;
        const std::string id = GreenhouseUtils::LookHere(_look);
        if (auto* label = Get<Label>()) label->SetColors(id);
        if (auto* image = Get<Image>()) image->SetSprite(id);
    }

 private:
    std::string _look, _season;
};

template Component& AddNamed<SeasonLook>(Object&);
