#include "engine/Sound.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <thread>

#include "base/Log.h"
#include "engine/Files.h"

namespace {
constexpr int kChannels = 32, kMusic = kChannels;

// One sound that is playing or about to: it begins when its file has been read.
struct Voice {
    int number = 0;
    std::string clip;
    float volume = 1;
    bool loop = false, music = false, muted = false;
    int channel = -1;

    // An endless sound that nobody hears need not be read yet.
    bool IsHeard() const { return music || !loop || (volume > 0 && !muted); }
};

// The device opens and files are read on a worker, so that no frame waits for them.
struct Mixer {
    std::mutex lock;
    std::condition_variable wake;
    std::thread worker;
    bool open = false, silent = true, closing = false, muted = false;
    std::map<std::string, Mix_Chunk*, std::less<>> chunks;   // null: there is none
    std::map<std::string, bool, std::less<>> missing;
    std::deque<Voice> waiting;
    Voice playing[kChannels + 1];
    Mix_Music* music = nullptr;
    int next = 1;

    void Work();
    void Begin(Voice voice);
    void Apply(const Voice& voice);
    Voice* Find(int number);
    int Start(Voice voice);
    void Stop(int number);
};

Mixer& TheMixer() {
    static Mixer* mixer = new Mixer;
    return *mixer;
}

std::string PathOf(std::string_view clip) { return Files::Content("sounds/" + std::string(clip) + ".ogg"); }

void Mixer::Work() {
    bool works = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
    works = works && Mix_OpenAudio(44100, AUDIO_S16SYS, 2, 1024) == 0;
    std::unique_lock guard(lock);
    if (!works) {
        LogLine(LogLevel::Warning, std::string("There is no sound: ") + SDL_GetError());
        silent = true;
        waiting.clear();
        return;
    }
    Mix_AllocateChannels(kChannels);
    open = true;
    while (!closing) {
        const auto next = std::find_if(waiting.begin(), waiting.end(), [](const Voice& voice) { return voice.IsHeard(); });
        if (next == waiting.end()) {
            wake.wait(guard);
            continue;
        }
        std::string clip = next->clip;
        if (!next->music && !chunks.contains(clip)) {
            guard.unlock();
            Mix_Chunk* chunk = Mix_LoadWAV(PathOf(clip).c_str());
            if (!chunk) LogLine(LogLevel::Warning, "The sound " + clip + " cannot be read: " + Mix_GetError());
            guard.lock();
            chunks[clip] = chunk;
            continue;   // it may have been stopped meanwhile
        }
        Voice voice = std::move(*next);
        waiting.erase(next);
        Begin(std::move(voice));
    }
    Mix_HaltChannel(-1);
    Mix_HaltMusic();
    if (music) Mix_FreeMusic(music);
    for (auto& [clip, chunk] : chunks)
        if (chunk) Mix_FreeChunk(chunk);
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void Mixer::Begin(Voice voice) {
    int loops = voice.loop ? -1 : 0;
    if (voice.music) {
        if (music) Mix_FreeMusic(music);
        music = Mix_LoadMUS(PathOf(voice.clip).c_str());
        if (!music || Mix_PlayMusic(music, loops) != 0) return;
        voice.channel = kMusic;
    } else {
        Mix_Chunk* chunk = chunks[voice.clip];
        if (!chunk) return;
        voice.channel = Mix_PlayChannel(-1, chunk, loops);
        if (voice.channel < 0) return;   // everything is full of sound
    }
    playing[voice.channel] = voice;
    Apply(playing[voice.channel]);
}

void Mixer::Apply(const Voice& voice) {
    int volume = muted || voice.muted ? 0 : int(std::clamp(voice.volume, 0.0f, 1.0f) * MIX_MAX_VOLUME);
    if (voice.channel == kMusic) Mix_VolumeMusic(volume);
    else if (voice.channel >= 0) Mix_Volume(voice.channel, volume);
}

Voice* Mixer::Find(int number) {
    if (number == 0) return nullptr;
    for (Voice& voice : waiting)
        if (voice.number == number) return &voice;
    for (Voice& voice : playing)
        if (voice.number == number) return (voice.channel == kMusic ? Mix_PlayingMusic() : Mix_Playing(voice.channel)) ? &voice : nullptr;
    return nullptr;
}

int Mixer::Start(Voice voice) {
    std::lock_guard guard(lock);
    if (voice.clip.empty()) return 0;
    if (auto known = missing.find(voice.clip); known == missing.end()) {
        bool absent = missing[voice.clip] = !Files::Exists(PathOf(voice.clip));
        if (absent) LogLine(LogLevel::Warning, "There is no sound '" + voice.clip + "'");
    }
    if (missing[voice.clip]) return 0;
    voice.number = next++;
    if (silent) {
        // Without ears an endless sound still plays, and a short one is over.
        if (!voice.loop) return 0;
        std::erase_if(waiting, [&](const Voice& other) { return voice.music && other.music; });
    }
    int number = voice.number;
    waiting.push_back(std::move(voice));
    wake.notify_one();
    return number;
}

void Mixer::Stop(int number) {
    std::lock_guard guard(lock);
    std::erase_if(waiting, [&](const Voice& voice) { return voice.number == number; });
    Voice* voice = Find(number);
    if (!voice) return;
    if (voice->channel == kMusic) Mix_HaltMusic();
    else Mix_HaltChannel(voice->channel);
    voice->number = 0;
}
}  // namespace

void Sound::Open(bool silent) {
    Mixer& mixer = TheMixer();
    mixer.silent = silent;
    mixer.closing = false;
    if (silent) return;
    mixer.worker = std::thread([&mixer] {
        mixer.Work();
        SDL_TLSCleanup();   // the library knows only its own threads
    });
}

void Sound::Close() {
    Mixer& mixer = TheMixer();
    {
        std::lock_guard guard(mixer.lock);
        mixer.closing = true;
        mixer.wake.notify_one();
    }
    if (mixer.worker.joinable()) mixer.worker.join();
    mixer.open = mixer.muted = false;
    mixer.silent = true;
    mixer.music = nullptr;
    mixer.chunks.clear();
    mixer.missing.clear();
    mixer.waiting.clear();
    for (Voice& voice : mixer.playing) voice = {};
}

void Sound::Play(std::string_view id, float volume) { TheMixer().Start({.clip = std::string(id), .volume = volume}); }

void Sound::SetMuted(bool muted) {
    Mixer& mixer = TheMixer();
    std::lock_guard guard(mixer.lock);
    mixer.muted = muted;
    for (const Voice& voice : mixer.playing)
        if (voice.number) mixer.Apply(voice);
}

bool Sound::IsMuted() { return TheMixer().muted; }

void Sound::StopAll() {
    Mixer& mixer = TheMixer();
    std::lock_guard guard(mixer.lock);
    mixer.waiting.clear();
    for (Voice& voice : mixer.playing) voice.number = 0;
    if (!mixer.open) return;
    Mix_HaltChannel(-1);
    Mix_HaltMusic();
}

// ---- sources -----------------------------------------------------------------------------------

void AudioSource::Play() {
    Stop();
    if (IsActiveAndEnabled()) _voice = TheMixer().Start({.clip = Clip, .volume = _volume, .loop = Loop, .music = Music, .muted = _muted});
}

void AudioSource::Stop() {
    if (_voice) TheMixer().Stop(std::exchange(_voice, 0));
}

bool AudioSource::IsPlaying() const {
    if (!_voice) return false;
    Mixer& mixer = TheMixer();
    std::lock_guard guard(mixer.lock);
    return mixer.Find(_voice);
}

void AudioSource::SetVolume(float volume) {
    _volume = std::clamp(volume, 0.0f, 1.0f);
    Apply();
}

void AudioSource::SetMuted(bool muted) {
    _muted = muted;
    Apply();
}

void AudioSource::Apply() {
    if (!_voice) return;
    Mixer& mixer = TheMixer();
    std::lock_guard guard(mixer.lock);
    Voice* voice = mixer.Find(_voice);
    if (!voice) return;
    voice->volume = _volume;
    voice->muted = _muted;
    mixer.Apply(*voice);
    if (voice->channel < 0) mixer.wake.notify_one();
}

void AudioSource::OnEnable() {
    if (PlayOnAwake) Play();
}
void AudioSource::OnDisable() { Stop(); }
