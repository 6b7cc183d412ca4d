#pragma once
#include <boost/describe/class.hpp>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "base/tasks/Sources.h"
#include "platform/animation/Clips.h"
#include "platform/scene/Component.h"

namespace platform {

class AnimationLibrary;
class UserInterface;

/// Moves its object by name, on top of the place, size and turn that templates, layouts and code give it. The moves
/// stand in content/clips/Moves.clips, for all screens: Grow, PageOut, Unfold, RowIn, TurnAway, TurnIn, Pop, Call,
/// Refuse ...
///
///     <Moves onShow="RowIn" apart="0.04"/>           each time it appears; rows one after the other
///     View().Price->Play("Refuse");
///     co_await View().Sheet->PlayAsync("PageOut", ct);
///
/// They run on unscaled time, so that a slowed battle slows no button.
class Moves final : public Component {
public:
    Moves(AnimationLibrary& library, UserInterface& ui);
    ~Moves() override;

    /// In place of the one under way. What a move leaves behind (PageOut: invisible) stays until the next one.
    void Play(std::string_view move);
    /// Ends with the move, and also when another takes its place or the object is hidden. A loop ends only so.
    base::Task<> PlayAsync(std::string move, base::CancellationToken ct = {});
    /// Back to rest, at once.
    void Stop();
    bool IsPlaying() const noexcept { return _isPlaying; }
    /// Writes to the log what plays now, if anything.
    void ShowDebugInfo();

protected:
    void OnEnable() override;
    void OnDisable() override { Stop(); }
    void OnTick() override;
    bool WantsTick() const override { return true; }

private:
    class Part;
    IClipTarget* FindPart(std::string_view name);
    void Finish();

    base::Ref<AnimationLibrary> _library;   // the scene may end after it
    UserInterface& _ui;
    std::string _onShow;
    float _after = 0, _apart = 0;   // seconds before it begins, and for each sibling before it
    std::map<std::string, std::unique_ptr<Part>, std::less<>> _parts;
    ClipPlayer _player;
    std::string _move;   // the latest
    float _wait = 0;
    bool _isPlaying = false;
    base::CompletionSource<> _end;

    BOOST_DESCRIBE_CLASS(Moves, (), (), (), (_onShow, _after, _apart))
};

}   // namespace platform
