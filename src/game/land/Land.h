#pragma once

// Sets the hook that offers land. Once a run.
void StartLand();
