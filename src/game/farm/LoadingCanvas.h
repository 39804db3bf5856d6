#pragma once

#include <string>

#include "base/TypeName.h"
#include "engine/Component.h"
#include "engine/Names.h"
#include "engine/ui/Templates.h"

enum class ELanguage : int;

// What the player sees while the game starts: a progress bar with a text, popups, and at the first start the story.
class LoadingCanvas final : public Component {
 public:
    static LoadingCanvas& Make();  // from its template

    enum class Tone { Normal, Error };
    void SetText(const std::string& text, Tone tone = Tone::Normal);
    void SetProgress(float share);
    void ShowProgress(bool shown);
    void ShowLogoProgress();  // after the story

    // One of ui/StartPopups.h, above everything else; made when it is first needed.
    template <class T>
    T& Popup() {
        Object* made = Host().Find(TypeName<T>());
        return made ? *made->template Get<T>() : Templates::Make(TypeName<T>(), &Host())->template Add<T>();
    }

    // Shows a picture so large that it covers its parent, whatever the shape of the screen. `keep` is the height, 0 for its lower
    // edge and 1 for the upper one, from which nothing is cut on a wide screen.
    static void Cover(Image& image, const std::string& sprite, float keep = 0.5f);

    void Start() override;

 private:
    void FitMargins();
    void ShowLogo(ELanguage language);
};
