#include "game/seasons/ThemePart.h"

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Templates.h"
#include "game/core/Factory.h"
#include "game/ui/WindowClass.h"

class ThemePart final : public Component, public IFromTemplate {
 public:
    void Read(const Attributes& attributes) override { _part = attributes.Text("theme"); }
    void Wear(const std::string& design) {
        const std::string id = "seasons/" + design + "_" + _part;
        if (auto* label = Get<Label>()) label->SetColors(id);
        if (auto* image = Get<Image>()) image->SetSprite(id);
    }

 private:
    std::string _part;
};

void Dress(Object& root, const std::string& design) {
    for (ThemePart* part : root.AllInChildren<ThemePart>()) part->Wear(design);
}

bool HasTheme(const std::string& design) { return bool(Objects::Factory::Instance().GetSeasonLogo(design + "_back")); }

template Component& AddNamed<ThemePart>(Object&);
