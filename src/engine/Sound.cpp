#include "engine/Sound.h"

#include <SDL.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdio>
#include <memory>
#include <mutex>
#include <set>
#include <thread>
#include <vector>

#include "base/Clock.h"
#include "base/Log.h"
#include "engine/Files.h"

inline namespace Engine {

// A sound that plays or is about to. The whole file is read when it starts; the audio thread decodes it piece by piece.
struct Sound::Voice {
    std::string clip;
    double begun = ClockSeconds();
    bool loop = false, music = false, lowersMusic = false;
    std::atomic<float> volume = 1;
    std::atomic<bool> over = false;

    Voice() = default;
    Voice(const Voice&) = delete;
    ~Voice();
    bool Open(std::string bytes);                      // false unless they are Ogg Vorbis with 44100 Hz
    bool Add(float* samples, int frames, float loud);  // mixes its next frames into the samples; false once it has ended
    float lastVolume = -1;                             // its volume at the end of the last buffer; below 0: none yet

 private:
    std::string _bytes;
    OggVorbis_File _file{};
};

namespace {
using Voice = Sound::Voice;
struct PlayRequest {
    std::string Clip;
    float Volume = 1;
    bool Loop = false, Music = false, LowersMusic = false;
};
constexpr int kRate = 44100, kFrames = 1024;  // samples per second and per buffer
constexpr std::size_t kMostVoices = 33;       // at the same time, the music included
constexpr double kSameSoundSeconds = 0.07;    // seconds in which the same sound is not begun twice

// The volume of the music while a sound with `lowersMusic` plays. The seconds are those of a full fade, from 1 to 0 or back.
constexpr float kLoweredVolume = 0.4f, kLowerSeconds = 0.15f, kRaiseSeconds = 1.5f;

// Limits the sum of many sounds to 0.89 (-1 dB), without hard clipping. Quiet samples stay as they are.
float Limited(float sample) {
    constexpr float kFrom = 0.7f, kRoom = 0.19f;
    const float size = std::abs(sample);
    return size <= kFrom ? sample : std::copysign(kFrom + kRoom * std::tanh((size - kFrom) / kRoom), sample);
}

struct Speaker {
    std::thread opening;  // opens the device, which is slow
    SDL_AudioDeviceID device = 0;
    std::atomic<bool> silent = true, muted = false;
    std::set<std::string> missing;  // files that a warning has been logged for

    std::mutex lock;  // for `voices`
    std::vector<std::shared_ptr<Voice>> voices;

    std::vector<std::shared_ptr<Voice>> sounding;  // only for the audio thread, like `music`
    float music = 1;                               // the volume of the music; lower while a sound with `lowersMusic` plays

    void Begin();
    void End();
    void OpenDevice();
    void Fill(float* samples, int frames);
    std::shared_ptr<Voice> Start(const PlayRequest& request);
};

Speaker& TheSpeaker() {
    static Speaker* speaker = new Speaker;
    return *speaker;
}

void Speaker::Begin() {
    silent = false;
    opening = std::thread([this] {
        OpenDevice();
        SDL_TLSCleanup();  // SDL frees its data of a thread by itself only if it has created the thread
    });
}

void Speaker::End() {
    if (!opening.joinable()) return;
    opening.join();
    if (device) SDL_CloseAudioDevice(std::exchange(device, 0));
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    silent = true;
}

void Speaker::OpenDevice() {
    SDL_AudioSpec wanted{};
    wanted.freq = kRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = kFrames;
    wanted.userdata = this;
    wanted.callback = [](void* speaker, Uint8* samples, int size) {
        static_cast<Speaker*>(speaker)->Fill(reinterpret_cast<float*>(samples), size / int(2 * sizeof(float)));
    };
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device) return SDL_PauseAudioDevice(device, 0);
    LogLine(LogLevel::Warning, std::string("The audio device cannot be opened: ") + SDL_GetError());
    std::lock_guard guard(lock);
    silent = true;
    for (auto& voice : voices) voice->over = voice->over || !voice->loop;
}

void Speaker::Fill(float* samples, int frames) {
    std::fill_n(samples, 2 * frames, 0.0f);
    {
        std::lock_guard guard(lock);
        std::erase_if(voices, [](auto& voice) { return voice->over.load(); });
        sounding = voices;
    }
    const bool quiet = muted, isLowered = std::ranges::any_of(sounding, [](auto& voice) { return voice->lowersMusic; });
    const float passed = float(frames) / kRate;
    music = isLowered ? std::max(kLoweredVolume, music - passed / kLowerSeconds) : std::min(1.f, music + passed / kRaiseSeconds);
    for (auto& voice : sounding) {
        const float loud = quiet ? 0 : voice->volume * (voice->music ? music : 1);
        if (!voice->over && !voice->Add(samples, frames, loud)) voice->over = true;
    }
    sounding.clear();
    std::transform(samples, samples + 2 * frames, samples, Limited);
}

std::shared_ptr<Voice> Speaker::Start(const PlayRequest& request) {
    const std::string& clip = request.Clip;
    if (clip.empty()) return nullptr;
    const std::string path = Files::Content("sounds/" + clip + ".ogg");
    const auto fails = [&](const char* why) {
        if (missing.insert(path).second) LogLine(LogLevel::Warning, "There is no sound '" + clip + "'" + why);
        return nullptr;
    };
    if (!Files::Exists(path)) return fails("");
    if (silent && !request.Loop) return nullptr;  // without a device a short sound counts as over, and a looping one as playing
    auto voice = std::make_shared<Voice>();
    voice->clip = clip;
    voice->loop = request.Loop;
    voice->music = request.Music;
    voice->lowersMusic = request.LowersMusic;
    voice->volume = request.Volume;
    if (!voice->Open(Files::Read(path).value_or(""))) return fails(": its file is not Ogg Vorbis with 44100 Hz");
    std::lock_guard guard(lock);
    for (auto& other : voices)
        if (request.Music && other->music) other->over = true;
    std::erase_if(voices, [](auto& other) { return other->over.load(); });
    const auto isSame = [&](auto& other) { return other->clip == clip && voice->begun - other->begun < kSameSoundSeconds; };
    if (!request.Loop && std::ranges::any_of(voices, isSame)) return nullptr;
    if (voices.size() >= kMostVoices) return nullptr;
    return voices.emplace_back(std::move(voice));
}
}  // namespace

bool Voice::Open(std::string bytes) {
    _bytes = std::move(bytes);
    FILE* const file = fmemopen(_bytes.data(), _bytes.size(), "rb");
    if (!file || ov_open(file, &_file, nullptr, 0) != 0) {
        if (file) std::fclose(file);
        return false;
    }
    return ov_info(&_file, -1)->rate == kRate && ov_pcm_total(&_file, -1) > 0;
}

Voice::~Voice() {
    if (_file.datasource) ov_clear(&_file);
}

bool Voice::Add(float* samples, int frames, float loud) {
    float now = lastVolume < 0 ? loud : lastVolume;
    const float step = (loud - now) / float(frames);
    const bool waits = loop && now == 0 && loud == 0;
    lastVolume = waits ? -1 : loud;
    if (waits) return true;
    for (bool isRewound = false; frames > 0;) {
        float** channels = nullptr;
        int section = 0;
        const long count = ov_read_float(&_file, &channels, frames, &section);
        if (count < 0 || (count == 0 && (!loop || isRewound || ov_pcm_seek(&_file, 0) != 0))) return false;
        isRewound = count == 0;  // if there is nothing after rewinding either, the loop would never end
        const int last = ov_info(&_file, -1)->channels - 1;
        for (long i = 0; i < count; ++i, now += step) {
            *samples++ += channels[0][i] * now;
            *samples++ += channels[std::min(last, 1)][i] * now;
        }
        frames -= int(count);
    }
    return true;
}

void Sound::Open(bool silent) {
    if (!silent) TheSpeaker().Begin();
}

void Sound::Close() {
    Speaker& speaker = TheSpeaker();
    speaker.End();
    StopAll();
    speaker.voices.clear();
    speaker.missing.clear();
    speaker.muted = false;
}

void Sound::Play(std::string_view id, float volume) { TheSpeaker().Start({std::string(id), volume}); }
void Sound::SetMuted(bool muted) { TheSpeaker().muted = muted; }
bool Sound::IsMuted() { return TheSpeaker().muted; }

void Sound::Pause(bool paused) { paused ? TheSpeaker().End() : TheSpeaker().Begin(); }

void Sound::StopAll() {
    Speaker& speaker = TheSpeaker();
    std::lock_guard guard(speaker.lock);
    for (auto& voice : speaker.voices) voice->over = true;
}

// ---- sources -----------------------------------------------------------------------------------

void AudioSource::Play() {
    Stop();
    if (IsActiveAndEnabled()) _voice = TheSpeaker().Start({Clip, _muted ? 0 : _volume, Loop, Music, LowersMusic});
}

void AudioSource::Stop() {
    if (_voice) _voice->over = true;
    _voice.reset();
}

bool AudioSource::IsPlaying() const { return _voice && !_voice->over; }

void AudioSource::SetVolume(float volume) {
    _volume = std::clamp(volume, 0.0f, 1.0f);
    if (_voice) _voice->volume = _muted ? 0 : _volume;
}

void AudioSource::SetMuted(bool muted) {
    _muted = muted;
    SetVolume(_volume);
}

void AudioSource::OnDisable() { Stop(); }

}  // namespace Engine
