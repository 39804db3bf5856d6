#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/Component.h"

inline namespace Engine {

// Plays sounds by their id: content/sounds/<id>.ogg, with 44100 Hz. A missing file is logged once. A sound doesn't start again
// within 0.07 s, unless it loops.
class Sound {
 public:
    static void Play(std::string_view id, float volume = 1);  // once, to its end
    static void SetMuted(bool muted);                         // all sounds
    static bool IsMuted();
    static void StopAll();
    static void Pause(bool paused);  // no sound until Pause(false), after which all continue where they were
    static void Open(bool silent);   // called by App
    static void Close();

    struct Voice;
};

// A component that plays one sound at a time: an effect, an ambience, the music.
class AudioSource : public Component {
 public:
    std::string Clip;  // the sound's id
    bool Loop = false;
    bool Music = false;        // starting it stops any other music
    bool LowersMusic = false;  // the music is quieter while this plays

    void Play();  // from the beginning
    void Play(std::string_view clip) { Clip = clip, Play(); }
    void Stop();
    bool IsPlaying() const;
    float Volume() const { return _volume; }
    void SetVolume(float volume);  // 0 to 1
    bool IsMuted() const { return _muted; }
    void SetMuted(bool muted);  // a muted sound plays on silently; a looping one pauses

    void OnDisable() override;

 private:
    float _volume = 1;
    bool _muted = false;
    std::shared_ptr<Sound::Voice> _voice;
};

}  // namespace Engine
