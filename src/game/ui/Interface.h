#pragma once

// Makes the interface's classes and texts known. Once a run, before the first template is used.
void StartInterface();

// A screen with every widget, easing and text style.
void BuildWidgetsScene();
