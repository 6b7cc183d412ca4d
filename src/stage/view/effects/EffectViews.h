#pragma once
#include <boost/describe/class.hpp>

#include "platform/templates/ContentName.h"
#include "stage/view/effects/EffectPlayer.h"
#include "stage/view/effects/WorldOverlay.h"

namespace platform {
class Animator;
class Localization;
class Text;
}   // namespace platform

namespace battle {

/// A word or number over the scene, made from a template of the user interface. It begins where the unit stands and
/// follows it; its clip lets it leap and fade.
class FloatingText final : public platform::Component {
public:
    explicit FloatingText(WorldOverlay& overlay) : _overlay(overlay) {}
    Task<> RiseAsync(const platform::SceneObject& from, std::string text, std::string clip, CancellationToken ct);
    /// Goes on where it is, whatever becomes of the unit. Ends with its clip.
    Task<> StayAsync();

protected:
    void OnEnable() override;
    void OnDisable() override { _onLateUpdate = {}; }

private:
    void Follow();

    WorldOverlay& _overlay;
    platform::Handle<platform::Text> _text;
    platform::Handle<platform::Animator> _animation;
    platform::Handle<const platform::SceneObject> _from;
    Task<> _rise;
    Subscription _onLateUpdate;
    BOOST_DESCRIBE_CLASS(FloatingText, (), (), (), (_text, _animation))
};

/// Shows a value that the caller passes. Each show has a text of its own, so a second hit does not touch the first
/// one's number.
class EffectView : public EffectPlayer {
public:
    EffectView(WorldOverlay& overlay, platform::Localization& texts) : _overlay(overlay), _texts(texts) {}
    Task<> ShowAsync(EffectContext context, CancellationToken ct) override;
    void Hide() override;
    void Release() override;
    bool UseQueue() const override { return true; }

protected:
    struct Look {
        std::string Value;         // goes into the format
        std::string Label, Clip;   // the text's template and its way
    };
    virtual Look LookOf(int value) const = 0;

    WorldOverlay& _overlay;
    platform::Localization& _texts;
    platform::TemplateName _label;
    std::string _clip = "Rise";
    platform::TextName _textFormatLocalized = "KEY_VALUE_FORMAT";
    bool _disableAfterPlay = true;   // false: the text stays until the effect is hidden
    std::string _valueName;          // of the parameter; empty: 0

private:
    struct Shown {
        int Number;
        std::string Label;
        platform::Handle<platform::SceneObject> Object;
        WeakRef<engine::ISceneObjectPool> Pool;
    };
    void TakeAway(int number);
    static Task<> EndAlone(Shown text);

    std::vector<Shown> _shown;
    int _lastNumber = 0;
    BOOST_DESCRIBE_CLASS(EffectView, (EffectPlayer), (),
                         (_label, _clip, _textFormatLocalized, _disableAfterPlay, _valueName), ())
};

/// "-5" or "+7".
class HpChangesEffectView final : public EffectView {
public:
    using EffectView::EffectView;

protected:
    Look LookOf(int value) const override;

private:
    platform::TemplateName _damageLabel;
    int _heavyDamage = 0;   // from here on a blow is heavy and its number larger; 0: none is
    std::string _heavyClip = "HeavyRise";
    BOOST_DESCRIBE_CLASS(HpChangesEffectView, (EffectView), (), (), (_damageLabel, _heavyDamage, _heavyClip))
};

/// A number without a sign, such as the turns that a stun lasts.
class StunEffectView : public EffectView {
public:
    using EffectView::EffectView;

protected:
    Look LookOf(int value) const override;

private:
    BOOST_DESCRIBE_CLASS(StunEffectView, (EffectView), (), (), ())
};

/// Any other number without a sign.
class TextEffectView final : public StunEffectView {
public:
    using StunEffectView::StunEffectView;

private:
    BOOST_DESCRIBE_CLASS(TextEffectView, (StunEffectView), (), (), ())
};

/// A word: the format has no place for the value.
class SummonBreakEffectView final : public StunEffectView {
public:
    using StunEffectView::StunEffectView;

private:
    BOOST_DESCRIBE_CLASS(SummonBreakEffectView, (StunEffectView), (), (), ())
};

}   // namespace battle
