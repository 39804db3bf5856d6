#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/Component.h"

inline namespace Engine {

// Sounds by id: content/sounds/<id>.ogg, of 44100 Hz, read while they play. A missing one is a warning, once. What is asked for
// twice in the same moment is heard once.
class Sound {
 public:
    static void Play(std::string_view id, float volume = 1);  // once, to its end
    static void SetMuted(bool muted);                         // everything
    static bool IsMuted();
    static void StopAll();
    static void Pause(bool paused);  // nothing is heard meanwhile, and everything goes on where it was
    static void Open(bool silent);   // called by App
    static void Close();

    struct Voice;
};

// A place a sound comes from: an effect, an ambience, the music.
class AudioSource : public Component {
 public:
    std::string Clip;  // the sound's id
    bool Loop = false;
    bool PlayOnAwake = false;
    bool Music = false;  // one at a time
    bool Leads = false;  // the music steps back while it sounds

    void Play();  // from the beginning
    void Play(std::string_view clip) { Clip = clip, Play(); }
    void Stop();
    bool IsPlaying() const;
    float Volume() const { return _volume; }
    void SetVolume(float volume);  // 0 to 1
    bool IsMuted() const { return _muted; }
    void SetMuted(bool muted);  // goes on silently; an endless sound waits

    void OnEnable() override;
    void OnDisable() override;

 private:
    float _volume = 1;
    bool _muted = false;
    std::shared_ptr<Sound::Voice> _voice;
};

}  // namespace Engine
