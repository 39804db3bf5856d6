#include "engine/Tween.h"

#include <algorithm>
#include <cmath>

#include "base/Fault.h"
#include "base/Log.h"
#include "engine/Object.h"
#include "engine/Time.h"

inline namespace Engine {

namespace {
std::vector<std::unique_ptr<Tween>> tweens;

void Call(const std::function<void()>& call) {
    if (call) Guarded("tween", call);
}
}  // namespace

void Tween::Advance(float seconds) {
    if (!_playing || _complete || _dead) return;
    if (_waited < _delay) {
        _waited += seconds;
        if (_waited < _delay) return;
        seconds = _waited - _delay;
    }
    if (_atHalfRate && _begun && !Time::IsHalfRateFrame()) return void(_time += seconds);
    GoTo(_time + seconds);
}

void Tween::GoTo(float time) {
    if (!_begun) {
        _begun = true;
        Begin();
        Call(_onStart);
    }
    float span = LoopSeconds(), total = TotalSeconds();
    bool end = time >= total || span <= 0;
    _time = end ? total : std::max(0.f, time);
    int loop = end ? std::max(_loops, 1) - 1 : int(_time / span);
    float local = end ? span : _time - float(loop) * span;
    auto show = [&](float at, int of) { Show(_loopType == LoopType::Yoyo && of % 2 ? span - at : at, of); };
    if (ShowsLoopEnds())
        for (; _shownLoop < loop && !_dead; ++_shownLoop) show(span, _shownLoop);
    _shownLoop = loop;
    if (!_dead) show(local, loop);
    if (end && !_complete && !_dead) {
        _complete = true;
        Call(_onComplete);
    }
}

void Tween::Rewind() {
    _time = _waited = 0;
    _shownLoop = 0;
    _complete = _playing = false;
    if (_begun) Show(0, 0);
}

void Tween::Restart() {
    Rewind();
    _playing = true;
}

void Tween::Complete() {
    if (_loops < 0 || _complete || _dead) return;
    _waited = _delay;
    GoTo(TotalSeconds());
}

void Tween::Kill() {
    _dead = true;
    Unbind();
}

// ---- sequences --------------------------------------------------------------------------------

Sequence& Sequence::Insert(float at, Tween& tween) {
    auto nested = Tweens::Release(tween);
    at += std::exchange(nested->_delay, 0.f);
    _end = std::max(_end, at + nested->TotalSeconds());
    auto place = std::upper_bound(_entries.begin(), _entries.end(), at, [](float t, const Entry& entry) { return t < entry.at; });
    _entries.insert(place, Entry{at, std::move(nested), {}});
    return *this;
}

Sequence& Sequence::InsertCallback(float at, std::function<void()> call) {
    _end = std::max(_end, at);
    auto place = std::upper_bound(_entries.begin(), _entries.end(), at, [](float t, const Entry& entry) { return t < entry.at; });
    _entries.insert(place, Entry{at, nullptr, std::move(call)});
    return *this;
}

void Sequence::Show(float time, int) {
    auto show = [&](Entry& entry) {
        Tween& tween = *entry.tween;
        float local = time - entry.at;
        if (tween._dead || (local < 0 && !tween._begun)) return;
        if (local < tween.TotalSeconds())
            tween._complete = false;
        else if (tween._complete)
            return;
        tween.GoTo(std::max(0.f, local));
    };
    if (time < _shown) {  // time runs backwards, or a new loop begins: rewind the later tweens first
        for (std::size_t i = _entries.size(); i-- > 0 && !_dead;)
            if (_entries[i].tween && _entries[i].at < _shown) show(_entries[i]);
        _shown = _loopType == LoopType::Yoyo ? time : -1;
        if (_loopType == LoopType::Yoyo) return;
    }
    for (std::size_t i = 0; i < _entries.size() && !_dead; ++i) {
        Entry& entry = _entries[i];
        if (entry.at > time) break;
        if (entry.tween)
            show(entry);
        else if (entry.at > _shown)
            Call(entry.call);
    }
    _shown = time;
}

// ---- the scheduler ------------------------------------------------------------------------------

void Tweens::Add(Owner& owner, std::unique_ptr<Tween> tween) {
    tween->BindTo(owner);
    tweens.push_back(std::move(tween));
}

Sequence& Tweens::NewSequence(Owner& owner) {
    auto made = std::make_unique<Sequence>();
    Sequence& sequence = *made;
    Add(owner, std::move(made));
    return sequence;
}

std::unique_ptr<Tween> Tweens::Release(Tween& tween) {
    for (std::size_t i = tweens.size(); i-- > 0;)
        if (tweens[i].get() == &tween) {
            auto released = std::move(tweens[i]);
            tweens.erase(tweens.begin() + long(i));
            return released;
        }
    ThrowFault("this tween already belongs to a sequence or has ended");
}

void Tweens::Kill(Owner& owner, bool complete) {
    for (std::size_t i = 0; i < tweens.size(); ++i)
        if (tweens[i]->BoundTo() == &owner) {
            if (complete) tweens[i]->Complete();
            tweens[i]->Kill();
        }
}

bool Tweens::IsTweening(const Owner& owner) {
    return std::any_of(tweens.begin(), tweens.end(),
                       [&](auto& tween) { return tween->BoundTo() == &owner && tween->IsPlaying(); });
}

void Tweens::KillAll() {
    for (auto& tween : tweens) tween->Kill();
}

void Tweens::Step(float seconds) {
    for (std::size_t i = 0, count = tweens.size(); i < count && i < tweens.size(); ++i)
        Guarded("tween", [&] { tweens[i]->Advance(seconds); });
    std::erase_if(tweens, [](auto& tween) { return tween->_dead || (tween->_complete && !tween->_kept); });
}

// ---- common tweens ----------------------------------------------------------------------------------

TweenOf<Vec2>& MoveTo(Object& object, Vec2 to, float seconds) {
    return Tweens::To<Vec2>(
        object, [&] { return object.Position().xy(); },
        [&](const Vec2& at) { object.SetPosition({at.x, at.y, object.Position().z}); }, to, seconds);
}

TweenOf<Vec2>& MoveWorldTo(Object& object, Vec2 to, float seconds) {
    return Tweens::To<Vec2>(
        object, [&] { return object.WorldPosition().xy(); },
        [&](const Vec2& at) { object.SetWorldPosition({at.x, at.y, object.WorldZ()}); }, to, seconds);
}

TweenOf<float>& MoveYTo(Object& object, float to, float seconds) {
    return Tweens::To<float>(
        object, [&] { return object.Position().y; },
        [&](float y) { object.SetPosition({object.Position().x, y, object.Position().z}); }, to, seconds);
}

TweenOf<Vec2>& ScaleTo(Object& object, Vec2 to, float seconds) {
    return Tweens::To<Vec2>(
        object, [&] { return object.Scale(); }, [&](const Vec2& scale) { object.SetScale(scale); }, to, seconds);
}

TweenOf<float>& TurnTo(Object& object, float degrees, float seconds) {
    return Tweens::To<float>(object, [&] { return object.Turn(); }, [&](float turn) { object.SetTurn(turn); }, degrees, seconds);
}

TweenOf<float>& ValueTo(Owner& owner, float from, float to, float seconds, std::function<void(float)> show) {
    auto& tween = Tweens::To<float>(owner, [from] { return from; }, std::move(show), to, seconds);
    return tween;
}

TweenOf<float>& JumpTo(Object& object, Vec2 to, float height, int jumps, float seconds) {
    Vec2 from = object.Position().xy();
    auto& tween = ValueTo(object, 0, 1, seconds, [&object, from, to, height, jumps](float share) {
        float hop = std::fmod(share * float(jumps), 1.f);
        if (share >= 1) hop = 0;
        Vec2 at = from + (to - from) * share;
        object.SetPosition({at.x, at.y + 4 * height * hop * (1 - hop), object.Position().z});
    });
    tween.SetEase(Ease::Linear);
    return tween;
}

}  // namespace Engine
