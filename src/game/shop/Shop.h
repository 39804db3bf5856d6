#pragma once

// Hangs the shops in where the ground floor asks for them. Once a run.
void StartShops();
