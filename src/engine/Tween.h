#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "base/Owner.h"
#include "base/Vector.h"
#include "engine/Ease.h"

inline namespace Engine {

class Object;

enum class LoopType { Restart, Yoyo, Incremental };  // from the start value again, back and forth, on from the end value

// Changes a value over time. It ends when its owner is destroyed. Once complete it is destroyed, unless Keep was called. Store
// a Ref to control it later.
//
//     ScaleTo(badge, {1.2f, 1.2f}, 0.3f).SetEase(Ease::OutBack).SetLoops(-1, LoopType::Yoyo);
class Tween : public Owner, public Bond {
 public:
    Tween& SetEase(Ease ease) { return _ease = ease, *this; }
    Tween& SetDelay(float seconds) { return _delay = seconds, *this; }
    // -1: without end.
    Tween& SetLoops(int count, LoopType type = LoopType::Restart) { return _loops = count, _loopType = type, *this; }
    // Updates it only if Time::IsHalfRateFrame. For endless animations, so that an idle farm isn't drawn in every frame.
    Tween& AtHalfRate() { return _atHalfRate = true, *this; }
    Tween& Keep() { return _kept = true, *this; }  // stays after completion, for Restart
    Tween& OnStart(std::function<void()> call) { return _onStart = std::move(call), *this; }
    Tween& OnComplete(std::function<void()> call) { return _onComplete = std::move(call), *this; }

    void Play() { _playing = true; }
    void Pause() { _playing = false; }
    void Rewind();    // back to the start value, paused
    void Restart();   // from the start, with the delay
    void Complete();  // to the end value now, with its callbacks; not for endless ones
    void Kill();      // stops where it is
    bool IsPlaying() const { return _playing && !_complete && !_dead; }
    bool IsComplete() const { return _complete; }
    float Duration() const { return _duration; }

 protected:
    friend class Tweens;
    friend class Sequence;
    // Sets the value for `time` seconds after the beginning of a loop. `loop` is the number of that loop, from 0.
    virtual void Show(float time, int loop) = 0;
    virtual void Begin() {}  // called once, before the first Show: reads the start value
    virtual float LoopSeconds() const { return _duration; }
    // If true, Show is called for the end of every loop, even when a long frame skips it.
    virtual bool ShowsLoopEnds() const { return false; }
    void OwnerGone() override { Kill(); }
    void Advance(float seconds);
    void GoTo(float time);  // seconds since the end of the delay, through all loops
    float TotalSeconds() const { return _loops < 0 ? 1e30f : LoopSeconds() * float(_loops); }

    float _duration = 0, _delay = 0, _waited = 0, _time = 0;
    Ease _ease = Ease::OutQuad;
    LoopType _loopType = LoopType::Restart;
    int _loops = 1, _shownLoop = 0;
    bool _atHalfRate = false, _kept = false, _playing = true, _complete = false, _dead = false, _begun = false;
    std::function<void()> _onStart, _onComplete;
};

template <class T>
class TweenOf final : public Tween {
 public:
    TweenOf(std::function<T()> get, std::function<void(const T&)> set, T to, float seconds)
        : _get(std::move(get)), _set(std::move(set)), _to(to) {
        _duration = seconds;
    }
    TweenOf& From(T from) { return _from = from, _fixedStart = true, _set(from), *this; }

 private:
    void Begin() override {
        if (!_fixedStart) _from = _get();
        _fixedStart = true;
        _way = _to - _from;
    }
    void Show(float time, int loop) override {
        float share = Eased(_ease, _duration <= 0 ? 1 : time / _duration);
        if (_loopType == LoopType::Incremental) share += float(loop);
        _set(_from + _way * share);
    }

    std::function<T()> _get;
    std::function<void(const T&)> _set;
    T _from{}, _to, _way{};
    bool _fixedStart = false;
};

// Several tweens on one timeline.
class Sequence final : public Tween {
 public:
    Sequence& Insert(float at, Tween& tween);
    Sequence& Append(Tween& tween) { return _joinAt = _end, Insert(_end, tween); }
    Sequence& Join(Tween& tween) { return Insert(_joinAt, tween); }  // together with the last appended one
    Sequence& AppendInterval(float seconds) { return _joinAt = _end, _end += seconds, *this; }
    Sequence& InsertCallback(float at, std::function<void()> call);

 private:
    struct Entry {
        float at;
        std::unique_ptr<Tween> tween;
        std::function<void()> call;
    };
    void Show(float time, int loop) override;
    float LoopSeconds() const override { return _end; }
    bool ShowsLoopEnds() const override { return true; }

    std::vector<Entry> _entries;
    float _end = 0, _joinAt = 0, _shown = -1;
};

class Tweens {
 public:
    template <class T>
    static TweenOf<T>& To(Owner& owner, std::function<T()> get, std::function<void(const T&)> set, T to, float seconds) {
        auto tween = std::make_unique<TweenOf<T>>(std::move(get), std::move(set), to, seconds);
        auto& made = *tween;
        Add(owner, std::move(tween));
        return made;
    }
    static Sequence& NewSequence(Owner& owner);

    static void Kill(Owner& owner, bool complete = false);  // all tweens that run for this owner
    static bool IsTweening(const Owner& owner);
    static void KillAll();
    static void Step(float seconds);

 private:
    friend class Sequence;
    static void Add(Owner& owner, std::unique_ptr<Tween> tween);
    static std::unique_ptr<Tween> Release(Tween& tween);
};

// Common tweens. Their owner is the object.
TweenOf<Vec2>& MoveTo(Object& object, Vec2 to, float seconds);  // relative to the parent; z stays
TweenOf<Vec2>& MoveWorldTo(Object& object, Vec2 to, float seconds);
TweenOf<float>& MoveYTo(Object& object, float to, float seconds);
TweenOf<Vec2>& ScaleTo(Object& object, Vec2 to, float seconds);
inline TweenOf<Vec2>& ScaleTo(Object& object, float to, float seconds) { return ScaleTo(object, Vec2{to, to}, seconds); }
TweenOf<float>& TurnTo(Object& object, float degrees, float seconds);
// Calls `show` with numbers from `from` to `to`.
TweenOf<float>& ValueTo(Owner& owner, float from, float to, float seconds, std::function<void(float)> show);
// Moves it there in that many jumps. Each is a parabola that rises `height` above the straight line.
TweenOf<float>& JumpTo(Object& object, Vec2 to, float height, int jumps, float seconds);

}  // namespace Engine
