#pragma once

// Registers the interface's classes and texts. Call it before the first template is used.
void StartInterface();

// A screen with every widget, easing and text style.
void BuildWidgetsScene();
