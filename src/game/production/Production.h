#pragma once

// Hangs the windows of production in where the ground floor asks for them. Once a run.
void StartProduction();
