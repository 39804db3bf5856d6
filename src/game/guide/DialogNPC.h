#pragma once

#include "game/ui/Dialog.h"

namespace Net::Static {
struct DialogData;
struct DialogPhrase;
}  // namespace Net::Static

// Shows a conversation of two people, or the words of one. The one who isn't speaking is darkened.
class DialogNPC final : public Dialog {
 public:
    void Activate(const Net::Static::DialogData& talk, Callback<> ended);  // `ended` is called however the window closes

    void Awake() override;
    bool CanBackClose() override;
    void Hide(Callback<> hidden) override;

 private:
    void SilentlyHidden() override;
    bool IsShownFor(double seconds) const;
    void ButtonNext_Click();
    void ShowPhrase();
    Object& Side(bool right) const { return Need(right ? "Right" : "Left"); }
    void SetPerson(bool right, const Net::Static::DialogPhrase* phrase);

    const Net::Static::DialogData* _talk = nullptr;
    std::size_t _currentPhraseIndex = 0;  // despite its name, the index of the next phrase
    std::optional<bool> _speaksRight;     // the side of the last phrase
    double _opened = 0;
    Callback<> _ended;
};
