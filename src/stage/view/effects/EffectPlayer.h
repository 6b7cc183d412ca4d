#pragma once
#include <boost/describe/class.hpp>
#include <vector>

#include "platform/scene/Scene.h"
#include "stage/view/effects/EffectContext.h"

namespace battle {

/// Shows one effect when it is asked, and hides it again. It may be asked again while it is still showing.
class IEffectPlayer : public virtual Object {
public:
    /// Ends when the effect counts as shown. What lasts, such as a glow, stays until it is hidden.
    virtual Task<> ShowAsync(EffectContext context, CancellationToken ct) = 0;
    virtual void Hide() = 0;   // at once

    /// Waits for its turn among the effects of its unit, so that two don't begin in the same moment.
    virtual bool UseQueue() const { return false; }
    /// For effects that go on when they are told to; the others ignore it.
    virtual Task<> TriggerEventAsync(std::string eventId, CancellationToken ct);
};

/// What all players have in common: their scene object is active while they show something. It also knows who has asked
/// for it, because the end of one show must not hide a later one.
class EffectPlayer : public platform::Component, public virtual IEffectPlayer {
public:
    Task<> ShowAsync(EffectContext context, CancellationToken ct) override;
    void Hide() override;
    bool DisableOnStart() const noexcept { return _disableOnStart; }   // presenters hide all of theirs, anyway
    void EnablePlayer() { Owner().SetActive(true); }
    void DisablePlayer() { Owner().SetActive(false); }

    /// Gives the number of a new show.
    int BeginShow();
    /// Hides the effect with the last show that is under way. Harmless when repeated.
    void EndShow(int show);
    void EndAllShows();
    /// Its unit goes. What floats in the air by itself does so to its end.
    virtual void Release() {}

protected:
    Frames& GetFrames() const noexcept { return GetScene().GetFrames(); }
    /// What the template must name; a sentence if it has not.
    template <class T>
    T& Named(const platform::Handle<T>& part, const char* member) const {
        if (!part) FailUnnamed(member);
        return *part;
    }

private:
    [[noreturn]] void FailUnnamed(const char* member) const;

    bool _disableOnStart = true;
    std::vector<int> _shows;
    int _lastShow = 0;
    BOOST_DESCRIBE_CLASS(EffectPlayer, (), (), (), (_disableOnStart))
};

}   // namespace battle
