#pragma once

// Hangs the windows of barn and silo in where the ground floor asks for them. Once a run.
void StartBuildings();
