// What a player does again and again, each for the first time since the game was started.
#include <sys/wait.h>
#include <unistd.h>

#include "Figure.h"
#include "PlayedFarm.h"
#include "game/ui/DialogSystem.h"

namespace {

// The least of a few games, each in a process of its own: on a busy machine any frame may be slow.
double SlowestFrame(const std::function<void(Play&)>& act) {
    double least = 1e9;
    for (int game = 0; game < 4; ++game) {
        int ends[2];
        if (pipe(ends) != 0) throw std::runtime_error("no pipe");
        const pid_t child = fork();
        if (child == 0) {
            try {
                PlayedFarm play;
                play.Wait(2);
                App::SlowestFrame();
                act(play);
                play.Wait(1);
                const double slowest = App::SlowestFrame();
                (void)!write(ends[1], &slowest, sizeof slowest);
            } catch (const std::exception& error) {
                std::fprintf(stderr, "%s\n", error.what());
            }
            _exit(0);
        }
        close(ends[1]);
        double slowest = 0;
        const bool played = read(ends[0], &slowest, sizeof slowest) == sizeof slowest;
        close(ends[0]);
        waitpid(child, nullptr, 0);
        if (!played) throw std::runtime_error("the game cannot be played");
        least = std::min(least, slowest);
    }
    return least / 0.02;
}

Figure shop{"slowest frame while the shop opens / 20 ms", 1,
            [] { return SlowestFrame([](Play& play) { play.Tap("ButtonShop"); }); }};

Figure zoom{"slowest frame while zooming out and in / 20 ms", 1, [] {
                return SlowestFrame([](Play& play) {
                    for (float steps : {-3.f, -3.f, 3.f, 3.f}) play.Wheel(steps), play.Wait(0.4f);
                });
            }};

Figure pan{"slowest frame while the map is flung about / 20 ms", 1, [] {
               return SlowestFrame([](Play& play) {
                   for (int i = 0; i < 3; ++i) play.Drag({1300, 600}, {100, 200}, 0.2f), play.Drag({100, 200}, {1300, 600}, 0.2f);
               });
           }};

Figure field{"slowest frame while a field is touched and reaped / 20 ms", 1, [] {
                 return SlowestFrame([](Play& play) {
                     play.Tap("cell 50,-18");
                     play.Drag("sickle", "cell 50,-18");
                 });
             }};

Figure level{"slowest frame while a level is gained / 20 ms", 1, [] {
                 return SlowestFrame([](Play& play) {
                     DialogSystem::Open("DialogNewLevel");
                     play.Wait(1);
                 });
             }};

Figure purchase{"slowest frame while a tree is bought and planted / 20 ms", 1, [] {
                    return SlowestFrame([](Play& play) {
                        play.Tap("ButtonShop");
                        play.Tap("TabPlants");
                        play.Tap("apple_tree/BuyButton");
                        play.Wait(1);
                        play.Tap("cell 52,-9");
                        play.Tap("ButtonOK");
                    });
                }};

}  // namespace
