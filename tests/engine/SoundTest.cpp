#include "engine/Sound.h"

#include <cstdlib>
#include <thread>

#include "TempFolder.h"
#include "base/Log.h"
#include "engine/Files.h"
#include "engine/World.h"

namespace {
// A tenth of a second of silence; the mixer knows a file by its first bytes, not by its name.
std::string ShortSound() {
    auto number = [](std::uint32_t value, int bytes) {
        std::string text;
        for (int i = 0; i < bytes; ++i) text += char(value >> (8 * i));
        return text;
    };
    std::string samples(4410 * 4, '\0');
    return "RIFF" + number(std::uint32_t(36 + samples.size()), 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(2, 2) + number(44100, 4) +
           number(44100 * 4, 4) + number(4, 2) + number(16, 2) + "data" + number(std::uint32_t(samples.size()), 4) + samples;
}

struct SoundTest : testing::Test {
    SoundTest() {
        setenv("SDL_AUDIODRIVER", "dummy", 1);   // takes its time, but makes no sound
        Files::Write(folder.Path + "/sounds/tap.ogg", ShortSound());
        Files::SetContentFolder(folder.Path);
        Sound::Open(false);
        sink = AddLogSink([this](LogLevel, std::string_view line) { log += std::string(line) + "\n"; });
    }
    ~SoundTest() override {
        RemoveLogSink(sink);
        World::Clear();
        Sound::Close();
        Files::SetContentFolder({});
    }
    static bool Comes(const std::function<bool()>& holds) {
        for (int i = 0; i < 300 && !holds(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
        return holds();
    }
    TempFolder folder;
    std::string log;
    int sink;
};
}  // namespace

TEST_F(SoundTest, AnEffectEndsAndALoopGoesOnUntilItsSourceSleeps) {
    AudioSource& effect = Object::Make("effect").Add<AudioSource>();
    AudioSource& loop = Object::Make("loop").Add<AudioSource>();
    loop.Loop = true;
    effect.Play("tap");
    loop.Play("tap");
    EXPECT_TRUE(effect.IsPlaying());
    EXPECT_TRUE(Comes([&] { return !effect.IsPlaying(); }));
    EXPECT_TRUE(loop.IsPlaying());
    loop.SetMuted(true);
    EXPECT_TRUE(loop.IsPlaying());
    loop.Host().SetActive(false);
    EXPECT_FALSE(loop.IsPlaying());
}

TEST_F(SoundTest, AMissingSoundIsToldOnce) {
    for (int i = 0; i < 3; ++i) Sound::Play("moo");
    EXPECT_EQ(log, "There is no sound 'moo'\n");
}
