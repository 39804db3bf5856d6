#pragma once

// Sets the hooks that open the shops. Once a run.
void StartShops();
