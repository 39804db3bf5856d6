#pragma once

class Building;

// Clears away a plant that gives no more. That costs a tool; who has none is offered some.
void RemovePlant(Building& building);
