/*
 * Plays a harvest on a PlayedFarm with a simulated finger and reports the slowest frame as a
 * multiple of 20 ms. The sickle must be pressed before the sweep and stay pressed throughout.
 */
#include "Figure.h"
#include "PlayedFarm.h"
#include "game/map/BuildingUtils.h"

namespace {

Figure sweep{"slowest frame while a sickle sweeps 50 of 300 fields / 20 ms", 1, [] {
                 PlayedFarm play;
                 play.Tap("cell 50,-18");
                 play.Wait(1);
                 play.Press(play.PointOf("sickle"));
                 // Row by row, as a finger does it.
                 App::SlowestFrame();
                 int ripe = 300;
                 for (int row = 0; ripe > 250; ++row) {
                     const Vec2 from{200, 250 + 60 * float(row)}, to{1240, 250 + 60 * float(row)};
                     for (int frame = 0; frame <= 40; ++frame) {
                         // Odd rows run backwards, so the finger never jumps: row 0 ends at x =
                         // 1240 and row 1 starts there, 60 lower.
                         const float share = row % 2 ? 1 - float(frame) / 40 : float(frame) / 40;
                         play.MoveTo(from + (to - from) * share, 0);
                     }
                     ripe = 0;
                     // A field no longer counts once its slot waits for the server or is empty.
                     // The sweep stops after the row in which 50 are gone.
                     for (Building* field : BuildingUtils::GetBuildingsByType("field"))
                         ripe += !field->FirstSlot()->NetworkWait && !field->FirstSlot()->Pid.empty();
                 }
                 // Read before the release, whose own work is not part of the sweep.
                 const double slowest = App::SlowestFrame();
                 play.Release();
                 return slowest / 0.02;
             }};

}  // namespace
