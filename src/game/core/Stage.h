#pragma once

// One thing at a time. While something is to be seen to its end, such as goods on their way to their counters, a boat that comes
// in or a building that is whole again, nobody speaks, no window opens and the view does not move off by itself.
//
// Whatever begins by itself waits for IsFree(), and what covers the farm for IsQuiet(); windows do so by DialogSystem::ToQueue.
// What the player does never waits.
namespace Stage {

void Hold(float seconds);  // from now on; again and again by what does not know how long it takes
bool IsFree();             // also when one thing has followed the other for so long that nobody should wait any more
bool IsQuiet();  // and the player's hands rest: what opens now does not open under a finger on its way to something else

}  // namespace Stage
