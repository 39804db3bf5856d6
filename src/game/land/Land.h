#pragma once

// Hangs the window that sells land in where the map asks for it. Once a run.
void StartLand();
