#pragma once

// Sets the callbacks by which other code opens the shops. Call it once.
void StartShops();
