#pragma once
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/runtime/SceneObjectPool.h"
#include "platform/templates/ContentName.h"
#include "platform/tween/Curve.h"
#include "platform/tween/Tweens.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/Panel.h"
#include "platform/ui/Text.h"

namespace meta {
struct EndlessBooster;
}

namespace screens {
using namespace base;

/// The light of a league.
struct LeagueConfig {
    platform::TextName RewardLeague;              // its name
    PictureName RewardPanel, BlockedPanel;        // on its card; over it for players of another rating
    std::string RewardGlowColor, CardGlowColor;   // behind the row while its card is in the middle; around the card
    BOOST_DESCRIBE_CLASS(LeagueConfig, (), (RewardLeague, RewardPanel, BlockedPanel, RewardGlowColor, CardGlowColor),
                         (), ())
};
/// content/config/EndlessDungeonRewardUiConfig.json
class EndlessDungeonRewardUiConfig final : public virtual Object {
public:
    struct RewardConfig {
        std::string BoosterId;
        platform::TextName RewardLeague;
        BOOST_DESCRIBE_CLASS(RewardConfig, (), (BoosterId, RewardLeague), (), ())
    };
    std::vector<RewardConfig> RewardConfigs;
    std::vector<LeagueConfig> LeagueConfigs;

    /// Raises `std::out_of_range` for a booster without a league.
    const LeagueConfig& GetConfig(const std::string& boosterId) const;
    BOOST_DESCRIBE_CLASS(EndlessDungeonRewardUiConfig, (), (RewardConfigs, LeagueConfigs), (), ())
};

/// What a league gives.
class EndlessDungeonRewardController final : public platform::Component {
public:
    void SetModel(const meta::EndlessBooster& model, const LeagueConfig& league, int rating);

private:
    platform::Handle<platform::LocalizedText> _leagueName;
    platform::Handle<platform::Text> _cardCount, _currencyValue;
    platform::Handle<platform::Image> _rewardPanelImage, _rewardPanelBlockImage;
    platform::Handle<platform::SceneObject> _cardRewardBlock;
    platform::Handle<platform::CanvasGroup> _face;
    std::vector<platform::Handle<platform::Panel>> _cardGlows;
    BOOST_DESCRIBE_CLASS(EndlessDungeonRewardController, (), (), (),
                         (_leagueName, _cardCount, _currencyValue, _rewardPanelImage, _rewardPanelBlockImage,
                          _cardRewardBlock, _face, _cardGlows))
};

/// How the leagues stand side by side. It is a component of the rectangle that holds them.
class EndlessDungeonRewardConfig final : public platform::Component {
public:
    platform::Handle<platform::SceneObject> SpawnTransform;   // where cards appear
    int MaxIndex = 10;   // the curves are read at: cards from the middle / MaxIndex
    float ScrollDuration = 0.2f;
    platform::Curve DistanceXCurve, DistanceYCurve;   // how far aside, as a share of MaxDistance
    glm::vec2 MaxDistance{0};
    platform::Curve ScaleCurve;   // between the scales
    float MinScale = 1, MaxScale = 1;
    platform::TemplateName Template;

private:
    BOOST_DESCRIBE_CLASS(EndlessDungeonRewardConfig, (),
                         (SpawnTransform, MaxIndex, ScrollDuration, DistanceXCurve, DistanceYCurve, MaxDistance,
                          ScaleCurve, MinScale, MaxScale, Template),
                         (), ())
};

/// The leagues of one showing of their screen, the lowest first.
class EndlessDungeonRewardCollection final : public virtual Object {
public:
    EndlessDungeonRewardCollection(EndlessDungeonRewardConfig& config, const EndlessDungeonRewardUiConfig& leagues,
                                   engine::ISceneObjectPool& pool, platform::Tweens& tweens, Frames& frames,
                                   const CancellationToken& visibility);

    void CreateControllers(std::span<const meta::EndlessBooster> rewards, int rating);
    /// Spreads the row, with this league in the middle.
    Task<> RewardMoveToPlacesAsync(const meta::EndlessBooster& current);
    Task<> ShowPrev() { return ScrollToIndexAsync(PrevIndex()); }
    Task<> ShowNext() { return ScrollToIndexAsync(NextIndex()); }
    bool HasPrev() const { return _currentIndex > static_cast<float>(PrevIndex()); }
    bool HasNext() const { return _currentIndex < static_cast<float>(NextIndex()); }
    const meta::EndlessBooster& CurrentModel() const;
    platform::Colour GetCurrentGlowColor() const;
    /// Gives the cards back. Whatever still moves stops.
    void Dispose();

private:
    int PrevIndex() const;
    int NextIndex() const;
    Task<> ScrollToIndexAsync(int index);
    void UpdateRewards();
    void UpdateOrder();
    glm::vec3 GetPosition(float offset) const;
    glm::vec3 GetScale(float offset) const;

    platform::Handle<EndlessDungeonRewardConfig> _config;
    const EndlessDungeonRewardUiConfig& _leagues;
    engine::ISceneObjectPool& _pool;
    platform::Tweens& _tweens;
    Frames& _frames;
    CancellationSource _life;
    std::optional<CancellationSource> _scroll;
    std::span<const meta::EndlessBooster> _rewards;
    std::vector<platform::Handle<EndlessDungeonRewardController>> _rewardControllers;
    float _currentIndex = 0;   // the card in the middle; between two while it scrolls
};

}   // namespace screens
