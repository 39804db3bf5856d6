#pragma once

#include <memory>
#include <string>

#include "engine/Component.h"

class Image;

// What the player sees while the game starts: a progress bar with a text, questions, and at the first start the story.
class LoadingCanvas final : public Component {
 public:
    static LoadingCanvas& Make();  // from its template

    enum class Tone { Normal, Error };
    void SetText(const std::string& text, Tone tone = Tone::Normal);
    void SetProgress(float share);
    void ShowProgress(bool shown);

    // A window with one or two buttons, of which the first may be used only after some seconds.
    struct Question {
        std::string Text, First, Second;
        std::int64_t Wait = 0;
    };
    struct Choice {
        bool IsDone = false, Second = false;
    };
    std::shared_ptr<Choice> Ask(Question question);

    // Shows a picture so large that it covers its parent, whatever the shape of the screen.
    static void Cover(Image& image, const std::string& sprite);

    void Start() override;

 private:
    void FitMargins();

    std::shared_ptr<Choice> _choice;
};
