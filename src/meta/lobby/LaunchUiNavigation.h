#pragma once
#include "engine/precedents/IPrecedent.h"
#include "meta/worlds/Worlds.h"

namespace meta {

/// What may open while the program starts. Only the comic opens here; the others answer at once, as if the player had
/// nothing to decide.
class ILaunchUiNavigation : public virtual Object {
public:
    /// Whether the popup was accepted.
    template <class T>
    Task<bool> ShowPopupScreenWaitHideAsync() {
        return Task<bool>::FromResult(false);
    }
    virtual Task<> ShowComics(ComicsEnum comics) = 0;
    virtual Task<bool> ShowPolicyWithHideAsync() = 0;
    virtual Task<> ShowCanUpdatePopup() = 0;
};

class LaunchUiNavigation final : public virtual ILaunchUiNavigation {
public:
    explicit LaunchUiNavigation(engine::IPrecedentNavigation& navigation) : _navigation(navigation) {}

    Task<> ShowComics(ComicsEnum comics) override;
    Task<bool> ShowPolicyWithHideAsync() override { return Task<bool>::FromResult(true); }
    Task<> ShowCanUpdatePopup() override { return Task<>::Done(); }

private:
    engine::IPrecedentNavigation& _navigation;
};

}   // namespace meta
