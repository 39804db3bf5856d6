#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "base/Vector.h"
#include "engine/Names.h"
#include "game/core/Callback.h"
#include "records/Consum.h"

namespace UIUtils {

// The names from below the root down to the object: " > Window > ButtonBuy".
std::string GetHierarchyPath(const Object& root, const Object& object);
void UpdateLayout(Object* object);
void SetColor(Label& label, const TextColorSet& colors);

// Shows an amount with its icon on an <Amount>, a <PriceButton> or a cell. A price that the player cannot pay is red.
void ShowConsum(Object& where, const Consum& consum);
void ShowPrice(Object& where, const Consum& price);

// For what asks at the first tap and is meant at the next one. The second half of a double tap has read no question.
bool IsMeant(bool& asked);
void ShowReady(Object& button, bool ready);  // blue while something that it takes is missing

std::string AvatarOf(std::int64_t shortUid);  // a player's face, as a picture

// As wide as its text, up to this width; then it breaks into lines of about the same length.
void FitText(Label& label, float widest);

// All of them as small as the longest has to be. Their places have to be laid out.
void EvenOutFonts(const std::vector<Label*>& labels);

// A sign of the main screen shows or hides its "Content" and leaves no gap between the others. The sign itself stays switched on.
void ShowSign(Object& sign, bool shown);

// To be called in every frame: lets it come or go within a quarter of a second.
void FadeStep(CanvasGroup& group, bool shown);

// The map leaves these touches to the interface. An index below 0 means any pointer.
bool IsPointerOverUIObject(Vec2 screenPoint);
bool IsPointerOverUI(int index = -1);

// One that the player owns and may use instead of goods.
struct Ticket {
    std::string Id;
    Callback<> Use;
};
// Asks the player to buy what is missing for a price. `ok` gets what was missing. Who uses the ticket has cancelled, too. The
// offer ends by itself when the goods are no longer `useful`.
void UseDialogBuyItem(const Consums& price, std::function<void(const Consums&)> ok, std::function<void()> cancel = {},
                      Ticket ticket = {}, std::function<bool()> useful = {});
// Set by the window.
inline std::function<void(const Consums& missing, std::function<void(bool bought)> answer, Ticket ticket,
                          std::function<bool()> useful)>
    BuyItemWindow;

// One sound of the interface or the map; silent while there is no main screen.
void PlayOneShot(std::string_view sound);
inline std::function<void(std::string_view)> MainScreenSound;

}  // namespace UIUtils
