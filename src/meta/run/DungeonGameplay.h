#pragma once
#include <variant>

#include "engine/precedents/Precedent.h"
#include "meta/cards/Collection.h"
#include "meta/run/DungeonEventPresenter.h"

namespace platform {
class IAnalytics;
class ISalesAnalytics;
}   // namespace platform

namespace meta {

class DungeonBattles;
class ICurrencyService;
class IDebugService;
class IDeckMetaService;
class IHeroService;
class IPlayerCardsService;
class ITutorialService;
class SaveNotices;

/// A run that the end of the program has interrupted.
struct ResumeBattleParam {
    Ref<IDungeonInProgressModel> Run;
    bool IsBattle = false;   // in a room that was entered and not left
};

/// One run through a dungeon, from its first room to its DungeonResult. Its state lives in IDungeonProgressService; the
/// map of rooms (IDungeonScreen) calls back into it through IDungeonGameplay. What fails in a run ends it, so that the
/// player comes home.
class DungeonGameplay final : public engine::Precedent,
                              public virtual IDungeonGameplay,
                              public IDungeonEventPresenterObserver {
public:
    DungeonGameplay(IDungeonProgressService& progressService, ICardRewardService& cardRewardService,
                    ICurrencyService& currencyService, ITutorialService& tutorialService,
                    IDeckMetaService& deckMetaService, IPlayerCardsService& playerCardsService,
                    IChoiceService& choiceService, IHeroService& heroService, DungeonUiNavigation& uiNavigation,
                    DungeonBattles& battles, platform::IAnalytics& analytics, platform::ISalesAnalytics& salesAnalytics,
                    SaveNotices& saveNotices, const IDebugService& debug);

    using Beginning = std::variant<Ref<IDungeonModel>, ResumeBattleParam>;
    static Ref<engine::IPrecedent> Start(engine::IPrecedentNavigation& navigation, Beginning beginning);

    void Entry(Beginning beginning);
    void Dispose() override;

    // For the map
    void StartLevel(Ref<IDungeonLevelModel> room) override;   // ignored while the player is in a room
    void Exit() override;
    bool BattleTutorialAhead() const override;
    bool DungeonTutorialAhead() const override;

protected:
    void AfterInitialize() override;

private:
    /// How the player left the last room.
    struct Leaving {
        bool IsExit = false;
        bool IsTutorialSkipped = false;
    };

    void Run(Task<> step);
    Task<> RunAsync(Task<> step);
    Task<> Begin(Ref<IDungeonModel> dungeon);
    Task<> Resume(ResumeBattleParam run);

    Task<> EnterLevel(Ref<IDungeonLevelModel> room);
    Task<> StartBattle(Ref<IDungeonLevelModel> room, bool hardLevel) override;
    Task<> PassLevel(Ref<IDungeonLevelModel> room) override;
    Task<> ApplyBattleResult(Ref<IDungeonLevelModel> room, BattleResult result);
    Task<> TryStartDungeonTutorial();
    Task<> GoOnOrFinish(Ref<IDungeonLevelModel> room, Leaving leaving);
    Task<> OfferChoice();
    Task<> PrepareForNextLevels();

    Task<> FinishDungeon(bool lose, Leaving leaving);
    DungeonRewards FixRewards(bool lose, Leaving leaving);
    void GiveRewards(const DungeonRewards& rewards);
    void Report(bool lose, const DungeonRewards& rewards);
    std::string DeckText() const;   // for analytics
    void MarkLessonPassed();

    IDungeonInProgressModel& Dungeon() const { return *_progressService.CurrentDungeon(); }
    bool IsIn(std::string_view dungeonId) const { return Dungeon().DungeonInfo().Def().Id == dungeonId; }

    IDungeonProgressService& _progressService;
    ICardRewardService& _cardRewardService;
    ICurrencyService& _currencyService;
    ITutorialService& _tutorialService;
    IDeckMetaService& _deckMetaService;
    IPlayerCardsService& _playerCardsService;
    IChoiceService& _choiceService;
    IHeroService& _heroService;
    DungeonUiNavigation& _uiNavigation;
    DungeonBattles& _battles;
    platform::IAnalytics& _analytics;
    platform::ISalesAnalytics& _salesAnalytics;
    SaveNotices& _saveNotices;
    const IDebugService& _debug;
    Ref<DungeonEventPresenter> _eventPresenter;
    bool _isInRoom = false, _isFinishing = false;
};

}   // namespace meta
