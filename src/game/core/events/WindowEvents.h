#pragma once

#include <string>

// Windows, panels and the main screen. A window is known by its name: "DialogShop".

// The window has finished opening.
struct E_DialogOpen {
    std::string DialogType;
};
struct E_DialogClose {
    std::string DialogType;
};
struct E_PanelOpen {
    std::string PanelType;
};
struct E_PanelClose {
    std::string PanelType;
};
struct E_MainGUISideMenuToggle {};
struct E_PanelBuildingMoveClose {};
struct E_MainGUIPanelButtonsUpdate {};
