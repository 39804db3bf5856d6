#include <gtest/gtest.h>

#include "engine/Sound.h"

#include <unistd.h>
#include <vorbis/vorbisfile.h>

#include <cmath>
#include <cstring>
#include <thread>

#include "engine/Files.h"
#include "engine/World.h"

namespace {
using Samples = std::vector<float>;   // left, right, left ...

Samples Decode(const std::string& clip) {
    Samples all;
    OggVorbis_File file;
    if (ov_fopen(Files::Content("sounds/" + clip + ".ogg").c_str(), &file) != 0) return all;
    float** channels;
    int section;
    for (long count; (count = ov_read_float(&file, &channels, 4096, &section)) > 0;)
        for (long i = 0; i < count; ++i) all.push_back(channels[0][i]), all.push_back(channels[1][i]);
    ov_clear(&file);
    return all;
}

// The sound goes into a file instead of a loudspeaker, a block a millisecond.
struct SoundTest : testing::Test {
    static constexpr std::size_t kBlock = 2 * 1024;
    std::string file = "/tmp/plowmere-sound-" + std::to_string(getpid());

    SoundTest() {
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
        setenv("SDL_DISKAUDIODELAY", "1", 1);
        Sound::Open(false);
    }
    ~SoundTest() override {
        Sound::Close();
        World::Clear();
        Files::Remove(file);
        for (const char* name : {"SDL_AUDIODRIVER", "SDL_DISKAUDIOFILE", "SDL_DISKAUDIODELAY"}) unsetenv(name);
    }

    // What was heard since the first sound began; so many samples at least.
    Samples Heard(std::size_t count) {
        for (int tries = 0; tries < 5000; ++tries) {
            const std::string bytes = Files::Read(file).value_or("");
            Samples all(bytes.size() / sizeof(float));
            std::memcpy(all.data(), bytes.data(), all.size() * sizeof(float));
            const auto first = std::find_if(all.begin(), all.end(), [](float sample) { return sample != 0; });
            all.erase(all.begin(), first - (first - all.begin()) % std::ptrdiff_t(kBlock));   // it begins with a block
            if (all.size() >= count) return all;
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return {};
    }
    static void ExpectSame(const Samples& heard, const Samples& expected) {
        ASSERT_GE(heard.size(), expected.size());
        for (std::size_t i = 0; i < expected.size(); ++i) ASSERT_NEAR(heard[i], expected[i], 1e-5) << "sample " << i << " of " << expected.size();
    }
};

TEST_F(SoundTest, PlaysASoundOnceAsLoudAsAsked) {
    Samples expected = Decode("coin_1");
    ASSERT_GT(expected.size(), 2 * 4410u);
    for (float& sample : expected) sample *= 0.5f;
    expected.resize(expected.size() + 2 * kBlock);   // then it is quiet
    Sound::Play("coin_1", 0.5f);
    ExpectSame(Heard(expected.size()), expected);
}

TEST_F(SoundTest, RepeatsAnEndlessSoundWithoutAGapUntilItIsStopped) {
    const Samples once = Decode("ui_click");
    Samples expected;
    for (int i = 0; i < 3; ++i) expected.insert(expected.end(), once.begin(), once.end());
    AudioSource& source = Object::Make("bees").Add<AudioSource>();
    source.Loop = true;
    source.Play("ui_click");
    ExpectSame(Heard(expected.size()), expected);
    EXPECT_TRUE(source.IsPlaying());
    source.Stop();
    const std::size_t size = Heard(0).size() + 2 * kBlock;
    const Samples after = Heard(size + kBlock);
    EXPECT_EQ(Samples(after.begin() + std::ptrdiff_t(size), after.end()), Samples(after.size() - size));
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(SoundTest, AddsUpWhatPlaysAtTheSameTime) {
    AudioSource& first = Object::Make("first").Add<AudioSource>();
    AudioSource& second = Object::Make("second").Add<AudioSource>();
    first.Loop = second.Loop = true;
    Sound::SetMuted(true);   // endless sounds wait, and then begin together
    first.Play("ui_click");
    second.Play("ui_click");
    second.SetVolume(0.25f);
    Sound::SetMuted(false);
    Samples expected = Decode("ui_click");
    for (float& sample : expected) sample *= 1.25f;
    ExpectSame(Heard(expected.size()), expected);
}

TEST_F(SoundTest, PlaysOneMusicAtATime) {
    AudioSource& old = Object::Make("old").Add<AudioSource>();
    AudioSource& next = Object::Make("next").Add<AudioSource>();
    old.Loop = old.Music = next.Loop = next.Music = true;
    old.Play("music_farm");
    next.Play("music_farm");
    EXPECT_FALSE(old.IsPlaying());
    EXPECT_TRUE(next.IsPlaying());
}
}  // namespace
