#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <stdexcept>
#include <string>

#include "base/Paths.h"
#include "Figure.h"

namespace {

// On the display there is, else on none; both programs alike.
Figure::Work Start(std::string command) {
    bool display = std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY") || std::getenv("SDL_VIDEODRIVER");
    command = std::string(display ? "" : "SDL_VIDEODRIVER=dummy ") + "SDL_AUDIODRIVER=dummy " + command + " > /dev/null 2>&1";
    return [command] {
        if (std::system(command.c_str()) != 0) throw std::runtime_error(command);
    };
}

Figure start{"from the start to the first picture / a bare window", 2, [] {
                 std::string data = "/tmp/plowmere-benchmark-XXXXXX";
                 if (!mkdtemp(data.data())) throw std::runtime_error("no temporary folder");
                 double ratio = Ratio(Start(BuildFolder("/plowmere --until logo --data ") + data), Start(BuildFolder("/barewindow")));
                 Start("rm -rf " + data)();
                 return ratio;
             }};

}  // namespace
