#include "game/ui/WindowTable.h"

// Every window of the game. A feature puts its windows here, by name; without a remark a window lies in group 20, takes its turn
// in the queue as its caller says, and closes with all others.
constexpr WindowRow kWindows[] = {
    Window<class DialogAboutGame>({.Group = 0}),
    Window<class DialogAccountDeleteConfirm>({.Group = 245}),
    Window<class DialogAccountDeleteInfo>({.Group = 245}),
    Window<class DialogAddFriends>(),
    Window<class DialogAlfredError>({.Group = 250, .Spared = true}),
    Window<class DialogAvatars>({.Group = 245}),
    Window<class DialogBuyItem>({.Group = 225}),
    Window<class DialogBuyRegion>(),
    Window<class DialogChestUnlockWarning>({.Group = 225, .Spared = true}),
    Window<class DialogConfirm>({.Group = 251}),
    Window<class DialogError>({.Group = 250}),
    Window<class DialogFBAuth>({.Group = 225}),
    Window<class DialogInfo>({.Group = 251}),
    Window<class DialogNames>({.Group = 245}),
    Window<class DialogNetworkError>({.Group = 247, .Spared = true}),
    Window<class DialogNewLevel>({.Group = 225, .Spared = true}),
    Window<class DialogOptions>({.Group = 0}),
    Window<class DialogRating>({.Group = 0, .Spared = true}),
    Window<class DialogRepair>(),
    Window<class DialogShop>(),
    Window<class DialogShopFriend>(),
    Window<class DialogShopFriendConfirm>({.Group = 251}),
    Window<class DialogSiteRepair>(),
    Window<class DialogStorage>(),
    Window<class DialogStorageExtend>({.Group = 225}),
    Window<class DialogStorageIsFull>({.Group = 225, .Spared = true, .Notifies = true}),
    Window<class DialogWarning>(),
    Window<class PanelActions>(),
    Window<class PanelBuffDescription>({.Group = 255}),
    Window<class PanelBuildingMove>(),
    Window<class PanelDragProcess>(),
    Window<class PanelProductDescription>({.Group = 255}),
    Window<class PanelSlotProcess>(),
    Window<class PanelSlots>(),
    Window<class PanelTicketDescription>({.Group = 255}),
    Window<class StatManager>({.Group = 250}),
};

std::span<const WindowRow> WindowRows() { return kWindows; }
