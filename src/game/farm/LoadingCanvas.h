#pragma once

#include <string>

#include "base/TypeName.h"
#include "engine/Component.h"
#include "engine/Names.h"
#include "engine/ui/Templates.h"

enum class ELanguage : int;

// The screen that the player sees while the game starts: a progress bar with a text, popups, and at the first start the story.
class LoadingCanvas final : public Component {
 public:
    static LoadingCanvas& Make();  // from its template

    enum class Tone { Normal, Error };
    void SetText(const std::string& text, Tone tone = Tone::Normal);
    void SetProgress(float share);
    void ShowProgress(bool shown);
    void ShowLogoProgress();  // after the story

    // Returns a popup of ui/StartPopups.h, and creates it if needed. It is above everything else.
    template <class T>
    T& Popup() {
        Object* made = Host().Find(TypeName<T>());
        return made ? *made->template Get<T>() : Templates::Make(TypeName<T>(), &Host())->template Add<T>();
    }

    // Makes a picture so large that it covers its parent. On a wide screen its height is cut: `keep` is the part that stays,
    // from 0 for the lower edge to 1 for the upper one.
    static void Cover(Image& image, const std::string& sprite, float keep = 0.5f);

    void Start() override;

 private:
    void FitMargins();
    void ShowLogo(ELanguage language);
};
