#include <gtest/gtest.h>

#include "engine/Sound.h"

#include <fcntl.h>
#include <signal.h>
#include <sys/stat.h>
#include <unistd.h>
#include <vorbis/vorbisfile.h>

#include <cmath>
#include <cstring>
#include <stdexcept>

#include "engine/Files.h"
#include "engine/World.h"

namespace {
using Samples = std::vector<float>;  // left, right, left ...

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

// The sound goes into a pipe instead of a loudspeaker, as fast as the test reads it.
struct SoundTest : testing::Test {
    static constexpr std::size_t kBlock = 2 * 1024;  // samples that are written at a time
    const std::string path = "/tmp/plowmere-sound-" + std::to_string(getpid());
    int pipe;

    SoundTest() {
        signal(SIGPIPE, SIG_IGN);
        mkfifo(path.c_str(), 0600);
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", path.c_str(), 1);
        setenv("SDL_DISKAUDIODELAY", "0", 1);
        Sound::Open(false);
        pipe = open(path.c_str(), O_RDONLY);
    }
    ~SoundTest() override {
        close(pipe);
        Sound::Close();
        World::Clear();
        unlink(path.c_str());
        for (const char* name : {"SDL_AUDIODRIVER", "SDL_DISKAUDIOFILE", "SDL_DISKAUDIODELAY"}) unsetenv(name);
    }

    Samples Block() {
        Samples block(kBlock);
        char* to = reinterpret_cast<char*>(block.data());
        for (ssize_t left = ssize_t(kBlock * sizeof(float)), count; left > 0; left -= count, to += count)
            if ((count = read(pipe, to, std::size_t(left))) <= 0) throw std::runtime_error("the sound broke off");
        return block;
    }
    static bool IsQuiet(const Samples& block) { return block == Samples(kBlock); }

    // Skips the silence before the first sound, then compares.
    void ExpectToHear(const Samples& expected) {
        Samples heard = Block();
        for (int blocks = 0; IsQuiet(heard); heard = Block()) ASSERT_LT(++blocks, 20'000) << "nothing is heard";
        while (heard.size() < expected.size()) {
            const Samples more = Block();
            heard.insert(heard.end(), more.begin(), more.end());
        }
        for (std::size_t i = 0; i < expected.size(); ++i)
            ASSERT_NEAR(heard[i], expected[i], 1e-5) << "sample " << i << " of " << expected.size();
    }
};

TEST_F(SoundTest, PlaysASoundOnceAsLoudAsAsked) {
    Samples expected = Decode("coin_1");
    ASSERT_GT(expected.size(), 2 * 4410u);
    for (float& sample : expected) sample *= 0.5f;
    expected.resize(expected.size() + 2 * kBlock);  // then it is quiet
    Sound::Play("coin_1", 0.5f);
    ExpectToHear(expected);
}

TEST_F(SoundTest, RepeatsAnEndlessSoundWithoutAGapUntilItIsStopped) {
    const Samples once = Decode("ui_click");
    Samples expected;
    for (int i = 0; i < 3; ++i) expected.insert(expected.end(), once.begin(), once.end());
    AudioSource& source = Object::Make("bees").Add<AudioSource>();
    source.Loop = true;
    source.Play("ui_click");
    ExpectToHear(expected);
    EXPECT_TRUE(source.IsPlaying());
    source.Stop();
    EXPECT_FALSE(source.IsPlaying());
    int more = 0;
    while (!IsQuiet(Block()) && more < 100) ++more;  // what was in the pipe already
    EXPECT_LT(more, 100);
    EXPECT_TRUE(IsQuiet(Block()));
}

TEST_F(SoundTest, AddsUpWhatPlaysAtTheSameTime) {
    AudioSource& first = Object::Make("first").Add<AudioSource>();
    AudioSource& second = Object::Make("second").Add<AudioSource>();
    first.Loop = second.Loop = true;
    Sound::SetMuted(true);  // repeated sounds wait until it is unmuted, and then begin together
    first.Play("ui_click");
    second.Play("ui_click");
    second.SetVolume(0.25f);
    Sound::SetMuted(false);
    Samples expected = Decode("ui_click");
    for (float& sample : expected) sample *= 1.25f;
    ExpectToHear(expected);
}

float Loudness(const Samples& samples) {
    float most = 0;
    for (const float sample : samples) most = std::max(most, std::abs(sample));
    return most;
}

// Many loud sounds at once must not clip.
TEST_F(SoundTest, KeepsManyLoudSoundsBelowTheLimit) {
    const char* const kLoud[] = {"levelup", "chest", "reward", "build", "explosion", "car", "boat_2", "submarine"};
    for (const char* sound : kLoud)
        for (int i = 0; i < 3; ++i) Sound::Play(sound, 3);
    float most = 0;
    for (int i = 0; i < 60; ++i) most = std::max(most, Loudness(Block()));
    EXPECT_GT(most, 0.7f);
    EXPECT_LE(most, 0.891f) << "-1 dB";
}

TEST_F(SoundTest, LowersTheMusicWhileASoundWithLowersMusicPlays) {
    AudioSource& music = Object::Make("music").Add<AudioSource>();
    AudioSource& moment = Object::Make("moment").Add<AudioSource>();
    music.Loop = music.Music = moment.Loop = moment.LowersMusic = true;
    music.Play("ui_click");
    const auto loudest = [this] {
        float most = 0;
        for (int i = 0; i < 90; ++i) most = std::max(most, Loudness(Block()));
        return most;
    };
    const float alone = loudest();
    ASSERT_GT(alone, 0);
    moment.Play("touch");
    moment.SetVolume(0.001f);
    loudest();
    EXPECT_NEAR(loudest(), 0.4f * alone, 0.02f);
    moment.Stop();
    loudest();
    EXPECT_NEAR(loudest(), alone, 0.01f);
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

std::uint32_t PageSum(std::string_view page) {
    std::uint32_t sum = 0;
    for (const char byte : page) {
        sum ^= std::uint32_t(std::uint8_t(byte)) << 24;
        for (int bit = 0; bit < 8; ++bit) sum = sum << 1 ^ (sum >> 31 ? 0x04c11db7 : 0);
    }
    return sum;
}

// A server may send a broken file. This one has the headers of a sound and claims to last two seconds, but has no samples.
TEST_F(SoundTest, EndsARepeatedSoundWithoutSamples) {
    const std::string whole = Files::Read(Files::Content("sounds/ui_click.ogg")).value();
    std::string file = whole.substr(0, whole.find("OggS", whole.find("OggS", 4) + 4));  // the header pages
    for (std::int64_t second = 1; second <= 2; ++second) {
        std::string page(28, '\0');  // with one empty packet
        const std::int64_t samples = 44100 * second;
        const std::uint32_t number = 1 + std::uint32_t(second);
        page.replace(0, 4, "OggS"), page.replace(14, 4, whole, 14, 4), page[26] = 1;
        std::memcpy(&page[6], &samples, 8), std::memcpy(&page[18], &number, 4);
        const std::uint32_t sum = PageSum(page);
        std::memcpy(&page[22], &sum, 4);
        file += page;
    }
    const std::string name = path + ".ogg";
    Files::Write(name, file);
    Files::ReplaceContent({{"sounds/nothing.ogg", name}});
    AudioSource& source = Object::Make("nothing").Add<AudioSource>();
    source.Loop = true;
    source.Play("nothing");
    EXPECT_TRUE(source.IsPlaying()) << "its headers are those of a sound";
    for (int blocks = 0; source.IsPlaying(); Block()) ASSERT_LT(++blocks, 20'000);
    Files::ReplaceContent({});
    Files::Remove(name);
}

// Sound is paused while the window is hidden.
TEST_F(SoundTest, GoesOnAfterAPauseWhereItWas) {
    AudioSource& music = Object::Make("music").Add<AudioSource>();
    music.Loop = true;
    music.Play("ui_click");
    while (IsQuiet(Block())) {
    }
    close(pipe);  // otherwise the sound thread would wait for a reader
    Sound::Pause(true);
    Sound::Play("coin_1");  // a short sound during the pause is dropped
    EXPECT_TRUE(music.IsPlaying());
    Sound::Pause(false);
    pipe = open(path.c_str(), O_RDONLY);
    int blocks = 0;
    while (IsQuiet(Block())) ASSERT_LT(++blocks, 20'000) << "nothing is heard any more";
}
}  // namespace
