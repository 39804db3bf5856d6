#pragma once

// Builds the farm of the player whose record is in Global::FullData: land, map, buildings, camera, controller.
void BuildFarmScene();
