#pragma once
#include <boost/describe/class.hpp>
#include <glm/vec3.hpp>

#include "engine/precedents/IPrecedent.h"
#include "rules/view/IBattleScreen.h"

namespace battle {

/// A question about one use of a card. The screen that asks today needs the point alone.
struct AbilityConfirmScreenShowParam {
    Ref<ITile> Tile;
    Ref<IAbilityConfirmPresenter> ConfirmPresenter;
    glm::vec3 ScreenPoint{0};
    BOOST_DESCRIBE_CLASS(AbilityConfirmScreenShowParam, (), (Tile, ConfirmPresenter, ScreenPoint), (), ())
};

/// Asks with a popup beside the aim.
class AbilityConfirmController final : public virtual IAbilityConfirmPresenter {
public:
    explicit AbilityConfirmController(engine::IPrecedentNavigation& navigation) : _navigation(navigation) {}
    Task<bool> AbilityConfirmedAsync(glm::vec2 tile, CancellationToken ct) override;

private:
    engine::IPrecedentNavigation& _navigation;
};

}   // namespace battle
