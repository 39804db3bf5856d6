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

// For buttons that need a second tap as confirmation, after a pause in which the player can read the question. The first call
// sets `asked` and returns false, the next one returns true.
bool IsMeant(bool& asked);
void ShowReady(Object& button, bool ready);  // green; blue while something needed is missing

std::string AvatarOf(std::int64_t shortUid);  // the sprite id of a player's face

// Makes the label as wide as its text. A text wider than `widest` breaks into lines of about the same length.
void FitText(Label& label, float widest);

// Gives all labels the font size of the smallest one. Their layout has to be up to date.
void EvenOutFonts(const std::vector<Label*>& labels);

// Shows or hides the "Content" of a sign on the main screen. A hidden one leaves no gap between the others. The object of the
// sign stays active.
void ShowSign(Object& sign, bool shown);

// Call it every frame: fades the group in or out within a quarter of a second.
void FadeStep(CanvasGroup& group, bool shown);

// Whether a touch belongs to the interface, so that the map ignores it. An index below 0 means any pointer.
bool IsPointerOverUIObject(Vec2 screenPoint);
bool IsPointerOverUI(int index = -1);

// A ticket that the player owns and may use instead of the missing goods.
struct Ticket {
    std::string Id;
    Callback<> Use;
};
// Asks the player to buy what is missing for a price. `ok` gets what was missing. `cancel` is also called when the player uses
// the ticket. The window closes by itself when `useful` returns false.
void UseDialogBuyItem(const Consums& price, std::function<void(const Consums&)> ok, std::function<void()> cancel = {},
                      Ticket ticket = {}, std::function<bool()> useful = {});
// Opens the window in which the player buys what is missing. Set by the shop.
inline std::function<void(const Consums& missing, std::function<void(bool bought)> answer, Ticket ticket,
                          std::function<bool()> useful)>
    BuyItemWindow;

// Plays a sound of the interface or the map; silent while there is no main screen.
void PlayOneShot(std::string_view sound);
inline std::function<void(std::string_view)> MainScreenSound;

}  // namespace UIUtils
