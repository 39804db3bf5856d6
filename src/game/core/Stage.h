#pragma once

// Makes sure that players see one thing at a time. Something that they should see to its end holds the stage: goods that fly to
// their counters, a boat that arrives, a building that has just been repaired. Meanwhile no character speaks, no window opens by
// itself, and the camera doesn't move by itself.
//
// Whatever starts by itself waits for IsFree(). Whatever covers the farm waits for IsQuiet(); windows do so with
// DialogSystem::ToQueue. Actions of the player never wait.
namespace Stage {

void Hold(float seconds);  // from now on; call it again and again when the end isn't known
bool IsFree();             // also true after 12 seconds without a pause, so that nothing waits for ever
bool IsQuiet();  // IsFree(), and the player has touched nothing for a second, so that no window opens under their finger

}  // namespace Stage
