#pragma once

// The way to a friend's farm and home again: a scene with a loading bar, in which the farm changes that the whole game reads.
void BuildTransit();
