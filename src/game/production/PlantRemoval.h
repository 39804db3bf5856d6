#pragma once

class Building;

// Clears away a plant that bears no more. That takes a tool; players who have none are offered some.
void RemovePlant(Building& building);
