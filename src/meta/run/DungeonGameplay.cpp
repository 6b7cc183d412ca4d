/*
 * Leads a dungeon run from its first room, or from where a saved one stopped, to its rewards and
 * result. Rooms go to DungeonEventPresenter, which calls back StartBattle or PassLevel; both lead
 * to GoOnOrFinish, which offers a choice and opens the next room or ends the run. The flow is one
 * chain of awaited tasks that stops when the player must pick a room and starts anew in
 * StartLevel. _isInRoom blocks taps while the chain runs, and _isFinishing lets the ending happen
 * once. Whoever started the run waits on its CompletionSource.
 */
#include "meta/run/DungeonGameplay.h"

#include <algorithm>
#include <map>

#include "engine/game/GameUtils.h"
#include "engine/precedents/PrecedentUtils.h"
#include "meta/DebugService.h"
#include "meta/cards/Collection.h"
#include "meta/heroes/Heroes.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/player/SaveNotices.h"
#include "meta/run/DungeonBattles.h"
#include "platform/services/Analytics.h"
#include "rules/CardType.h"
#include "rules/EnemyType.h"
#include "rules/EnumText.h"

namespace meta {

DungeonGameplay::DungeonGameplay(IDungeonProgressService& progressService, ICardRewardService& cardRewardService,
                                 ICurrencyService& currencyService, ITutorialService& tutorialService,
                                 IDeckMetaService& deckMetaService, IPlayerCardsService& playerCardsService,
                                 IChoiceService& choiceService, IHeroService& heroService,
                                 DungeonUiNavigation& uiNavigation, DungeonBattles& battles,
                                 platform::IAnalytics& analytics, platform::ISalesAnalytics& salesAnalytics,
                                 SaveNotices& saveNotices, const IDebugService& debug)
    : _progressService(progressService),
      _cardRewardService(cardRewardService),
      _currencyService(currencyService),
      _tutorialService(tutorialService),
      _deckMetaService(deckMetaService),
      _playerCardsService(playerCardsService),
      _choiceService(choiceService),
      _heroService(heroService),
      _uiNavigation(uiNavigation),
      _battles(battles),
      _analytics(analytics),
      _salesAnalytics(salesAnalytics),
      _saveNotices(saveNotices),
      _debug(debug) {}

// The beginning travels as the argument of Entry, where it decides between a new run and a saved
// one.
Ref<engine::IPrecedent> DungeonGameplay::Start(engine::IPrecedentNavigation& navigation, Beginning beginning) {
    return engine::Build<DungeonGameplay>(navigation, {})->AddEntryArg(std::move(beginning)).Entry();
}

void DungeonGameplay::AfterInitialize() {
    // Offers this object to whatever is built from its own container, under its interface.
    Container().Borrow<DungeonGameplay, IDungeonGameplay>(*this);
    // The presenter gets this object as its observer, so StartBattle and PassLevel come back here.
    _eventPresenter =
        New<DungeonEventPresenter>(_uiNavigation, _progressService, Container().Get<Random>(), *this, Ct());
}

// The map is hidden here too, since a run can be torn down or fail before FinishDungeon hides it.
void DungeonGameplay::Dispose() {
    _uiNavigation.TryHideDungeonScreen();
    Precedent::Dispose();
}

bool DungeonGameplay::BattleTutorialAhead() const {
    return !_tutorialService.IsSet(TutorialFlag::BattleTutorialPassed);
}
bool DungeonGameplay::DungeonTutorialAhead() const {
    return !_tutorialService.IsSet(TutorialFlag::DungeonTutorialPassed);
}

// From room to room

void DungeonGameplay::Run(Task<> step) { Forget(RunAsync(std::move(step)), "a run"); }

/// What cannot go on ends the run with its failure; whoever waits for the run goes on without it.
Task<> DungeonGameplay::RunAsync(Task<> step) {
    // The steps are started without anyone awaiting them, so an exception would otherwise not
    // reach the one who waits for the run. Try, because the run may have its result already.
    try {
        co_await step;
    } catch (const std::exception&) {
        CompletionSource().TrySetException(std::current_exception());
    }
}

void DungeonGameplay::Entry(Beginning beginning) {
    if (auto* dungeon = std::get_if<Ref<IDungeonModel>>(&beginning)) Run(Begin(*dungeon));
    else Run(Resume(std::get<ResumeBattleParam>(beginning)));
}

/// The first room is fought at once, without the map.
Task<> DungeonGameplay::Begin(Ref<IDungeonModel> dungeon) {
    // Must come first: the first level and the battle are taken from the run that this call opens.
    _progressService.DungeonEntry(std::move(dungeon));
    _isInRoom = true;
    co_await StartBattle(_progressService.FirstLevel(), false);
}

// Picks up a saved run at the last started room. The cases are tried in order: a victory whose
// result was not applied, a battle to be fought again, a run that was already being paid out, and
// finally a stop between rooms.
Task<> DungeonGameplay::Resume(ResumeBattleParam run) {
    const auto& rooms = run.Run->Levels();
    const auto room = std::ranges::find(rooms, _progressService.LastStartedLevelId(), &IDungeonLevelModel::Id);
    if (room == rooms.end()) throw std::runtime_error("the saved run is in a room that its dungeon does not have");
    _isInRoom = true;
    if (const auto victory = _progressService.UnseenVictory()) {
        _progressService.OnTurnEnd();   // the last one had not been counted
        // Goes through the usual end of a battle, so the room is passed and the map opens as if
        // the fight had just ended.
        co_return co_await ApplyBattleResult(*room, *victory);
    }
    if (run.IsBattle) {
        // The battle starts over from the beginning; its difficulty is read from the room's type.
        co_await StartBattle(*room, (*room)->LevelType() == DungeonLevelType::Hard);
        co_return;
    }
    co_await _uiNavigation.TryShowDungeonScreenAsync(run.Run, *room, Ct(), true);
    // Card rewards exist only once FixRewards has drawn them, so their presence marks a run that
    // had reached its end.
    if (run.Run->CardRewards()) {   // it was over, and the player had not seen all that it brought
        // The outcome is worked out again: a dead hero or a floor still ahead means a loss,
        // anything else a win. FixRewards then reuses the saved rewards.
        co_await FinishDungeon(run.Run->IsHeroDead() || run.Run->GetNextFloor(), {});
        co_return;
    }
    co_await TryStartDungeonTutorial();
    // The last room is judged again, so a choice not yet taken is offered and the next rooms are
    // opened.
    co_await GoOnOrFinish(*room, {});
}

void DungeonGameplay::StartLevel(Ref<IDungeonLevelModel> room) {
    if (_isInRoom) return;   // a second tap
    Run(EnterLevel(std::move(room)));
}

// A plain function that hands on the presenter's task, not a coroutine, so _isInRoom is set the
// moment it is called and a quick second tap finds it set.
Task<> DungeonGameplay::EnterLevel(Ref<IDungeonLevelModel> room) {
    _isInRoom = true;
    _progressService.OnStartLevel(*room);
    return _eventPresenter->StartLevel(std::move(room));
}

Task<> DungeonGameplay::StartBattle(Ref<IDungeonLevelModel> room, bool hardLevel) {
    // Counts as a win with the health unchanged, without a battle and without hiding the map.
    if (_debug.FastBattle()) {
        const int health = Dungeon().Health().Value().CurrentPoints;
        co_return co_await ApplyBattleResult(std::move(room), {.Win = true, .CurrentHp = health});
    }
    _uiNavigation.TryHideDungeonScreen();
    // The room is copied into the call, since it is needed again for the result.
    const BattleResult result = co_await _battles.Fight(room, hardLevel, Ct());
    co_await ApplyBattleResult(std::move(room), result);
}

// Books the result of a battle, shows it on the map and moves on. The order matters: some values
// are read before ApplyLevelResult changes the run, and the animations need the map to be open.
Task<> DungeonGameplay::ApplyBattleResult(Ref<IDungeonLevelModel> room, BattleResult result) {
    const bool isLesson = Dungeon().DungeonInfo().BattleTutorialDungeon();
    // Room 1 closes the battle lesson, so neither the map nor its progress is shown after it; the
    // run goes straight to its end.
    const bool endsLesson = isLesson && room->Id() == 1;
    if (isLesson && room->Id() == 0) _analytics.LogEvent("tutorial_level_end_17");
    // The map opens first, for it shows what changes next; and it comes in when that is saved.
    const bool mapComesIn =
        !endsLesson && !result.IsExit &&
        co_await _uiNavigation.TryShowDungeonScreenAsync(_progressService.CurrentDungeon(), room, Ct(), false);
    // Read before ApplyLevelResult, which may mark the room as passed and would make this false.
    const bool isNewlyPassed = result.Win && !room->Passed();   // a developer may loop the first room
    // Remembers the held choice before the result is applied, so that TryReapplyLastChoice can put
    // it back if it is gone afterwards.
    _choiceService.RegisterLastChoice();
    _progressService.ApplyLevelResult(*room, result);
    // Only when this call opened the map, and after the result is applied, so that the map comes
    // in with the new state.
    if (mapComesIn) co_await _uiNavigation.DungeonScreen().PlayStartAnimationAsync();

    Leaving leaving{.IsExit = result.IsExit};
    // Leaving the lesson or the first dungeon is taken as a wish to skip the tutorial. If that
    // succeeds, FinishDungeon skips the result screen and FixRewards pays out despite the loss.
    if (result.IsExit && (isLesson || Dungeon().DungeonInfo().IsFirstDungeon())) {
        leaving.IsTutorialSkipped = _tutorialService.TrySkipTutorial();
    }
    if (DungeonTutorialAhead() && IsIn("Dungeon0.1")) {
        static constexpr std::string_view kRooms[] = {"tutorial_dungeon_first_level_33",
                                                      "tutorial_dungeon_second_level_34", "tutorial_dungeon_boss_35"};
        // The bound keeps the index inside the three names; rooms with higher ids are not logged.
        if (room->Id() < 3) _analytics.LogEvent(kRooms[room->Id()]);
    }
    if (isNewlyPassed && !endsLesson) co_await _uiNavigation.DungeonScreen().PlayProgressAnimationAsync();
    // After the first won lesson fight the player is to tap the next room himself, so this path
    // returns before GoOnOrFinish, which would open it for him.
    if (BattleTutorialAhead() && isLesson && !endsLesson && result.Win) {
        co_await _uiNavigation.ShowTutorialMessage("EntryDungeonMessage", Ct());
        _uiNavigation.DungeonScreen().ShowNextLevelHint();
        _isInRoom = false;   // the player goes on by himself
        co_return;
    }
    co_await TryStartDungeonTutorial();
    co_await GoOnOrFinish(std::move(room), leaving);
}

// The end of a room without a fight, called by the presenter. It joins the path of battles in
// GoOnOrFinish.
Task<> DungeonGameplay::PassLevel(Ref<IDungeonLevelModel> room) {
    _progressService.LevelPassWithoutBattle(*room);
    if (Dungeon().IsHeroDead()) {   // a trap
        const auto answer = co_await _uiNavigation.ShowResurrectionAsync(Ct());
        // If the player declines, the hero stays dead and GoOnOrFinish ends the run as a loss.
        if (answer.Success) _progressService.OnResurrect();
    }
    co_await _uiNavigation.DungeonScreen().PlayProgressAnimationAsync();
    co_await GoOnOrFinish(std::move(room), {});
}

Task<> DungeonGameplay::TryStartDungeonTutorial() {
    // Shown only between the first and second floor of this dungeon. Nothing is stored here, so a
    // run resumed at that point shows it again until the dungeon itself is passed.
    if (!DungeonTutorialAhead() || !IsIn("Dungeon0.1") || Dungeon().GetNextFloor() != 1 || _isFinishing) co_return;
    auto& map = _uiNavigation.DungeonScreen();
    map.ShowBossLevelHint();
    co_await _uiNavigation.ShowTutorialMessage("AboutDungeon", Ct());
    map.HideBossLevelHint();
}

Task<> DungeonGameplay::GoOnOrFinish(Ref<IDungeonLevelModel> room, Leaving leaving) {
    // A living hero also loses when the room was not passed, as after leaving a battle.
    const bool lose = Dungeon().IsHeroDead() || !room->Is(LevelModelStatus::Passed);
    if (lose || !Dungeon().GetNextFloor()) {
        co_await FinishDungeon(lose, leaving);
        co_return;
    }
    // Goes by the floor just finished. Without an offer there, the remembered choice is put back
    // if the run holds none.
    if (room->Floor().HasChoice) co_await OfferChoice();
    else _choiceService.TryReapplyLastChoice();
    co_await PrepareForNextLevels();
}

Task<> DungeonGameplay::OfferChoice() {
    if (Dungeon().ChoiceTaken()) co_return;   // before the game was closed
    if (!_tutorialService.IsSet(TutorialFlag::FirstChoiceTutorialMessageShown)) {
        co_await _uiNavigation.ShowTutorialMessage("FirstChoiceTutorialMessage", Ct());
        // Set after the message is closed, so a game ended in the middle of it shows the message
        // again.
        _tutorialService.Set(TutorialFlag::FirstChoiceTutorialMessageShown);
    }
    co_await _uiNavigation.ShowWaitHideChoicePopup(Ct());
}

Task<> DungeonGameplay::PrepareForNextLevels() {
    std::vector<Ref<IDungeonLevelModel>> next;
    // Available rooms are those that the player can enter next; their number decides whether he
    // has to pick.
    std::ranges::copy_if(Dungeon().Levels(), std::back_inserter(next),
                         [](const auto& room) { return room->Is(LevelModelStatus::Available); });
    if (next.size() != 1 && !_tutorialService.IsSet(TutorialFlag::EntryDungeonForkMessageShown)) {
        co_await _uiNavigation.ShowTutorialMessage("EntryDungeonFork", Ct());
        _tutorialService.Set(TutorialFlag::EntryDungeonForkMessageShown);
    }
    // With a single way on there is nothing to pick, so the chain goes straight into the next room
    // without a tap. GoOnOrFinish calls this only while there is a next floor.
    if (next.size() == 1 || _debug.AutoBattle()) {
        co_return co_await EnterLevel(_debug.LoopFirstLevel() ? _progressService.FirstLevel() : next.front());
    }
    // The chain ends here; StartLevel begins a new one when a room is tapped.
    _isInRoom = false;   // the player picks one on the map
    // Not awaited, so the player can go on to a room while the notice is shown.
    ForgetCosmetic(_saveNotices.TellAsync(Navigation(), Ct()), "a word about the saved game");
}

// The end

void DungeonGameplay::Exit() { Run(FinishDungeon(true, {.IsExit = true})); }

// Fixes the rewards, shows them, pays them out and completes the run. Up to the payout the run
// stays current, so a game closed on a reward screen comes back here through Resume.
Task<> DungeonGameplay::FinishDungeon(bool lose, Leaving leaving) {
    // Exit can come while the run is already ending; the second call returns without paying twice.
    if (std::exchange(_isFinishing, true)) co_return;
    const auto run = _progressService.CurrentDungeon();   // it outlives the saved one
    auto& dungeon = run->DungeonInfo();
    // Taken before DungeonLeave, after which a won dungeon may already count as passed.
    const bool isFirstPass = !lose && !dungeon.Passed(), isLesson = dungeon.BattleTutorialDungeon();
    if (!lose && !isLesson) co_await _uiNavigation.DungeonScreen().PlayOpenChestAsync(dungeon.CardRewardForPass());

    const DungeonRewards rewards = FixRewards(lose, leaving);
    // Read after FixRewards, which has stored the final list in the run.
    const auto cards = run->CardRewards().value_or(std::vector<CardReward>());
    if (!leaving.IsTutorialSkipped) co_await _uiNavigation.ShowResultAsync(!lose, *run, rewards, Ct());
    // Soft and hard currency are added as cards for the screen only. GiveRewards takes its cards
    // from the run, so the currency is not paid twice.
    auto shown = cards;
    if (rewards.Soft() > 0) shown.push_back({CardType::Soft, rewards.Soft()});
    if (rewards.Hard() > 0) shown.push_back({CardType::Hard, rewards.Hard()});
    if (!shown.empty()) co_await _uiNavigation.ShowRewardAsync(std::move(shown), Ct());

    // In one frame, so in one write: what was won, and the end of the run that won it.
    GiveRewards(rewards);
    // No await may come between the payout and BattleDispose, or the game could be closed with the
    // rewards given and the run still open.
    _progressService.DungeonLeave(*run, !lose);
    Report(lose, rewards);
    // After GiveRewards and Report, since both still read the run through Dungeon().
    _progressService.BattleDispose();
    if (isFirstPass && !isLesson)
        _salesAnalytics.LogEvent("completeDungeon", {{"DungeonNum", dungeon.ThroughNumber()}});
    // Asked after DungeonLeave, so that a first win counts too.
    if (dungeon.Passed()) MarkLessonPassed();

    const bool counts = lose && !leaving.IsExit && !_progressService.LossPopupShown;
    // Counts losses in a row: two plain losses give 2, and a win, an exit or a popup already shown
    // sets it back to 0.
    _progressService.NumberOfLosses = counts ? _progressService.NumberOfLosses + 1 : 0;
    _uiNavigation.TryHideDungeonScreen();
    CompletionSource().TrySetResult(DungeonResult{isFirstPass, Ref(&dungeon)});
}

/// Draws what the run gives and saves it, so that a new start shows the same.
DungeonRewards DungeonGameplay::FixRewards(bool lose, Leaving leaving) {
    auto& run = Dungeon();
    auto& dungeon = run.DungeonInfo();
    // A copy, changed below and stored by OnPreShowReward together with the cards.
    DungeonRewards rewards = run.Rewards().Value();
    // Cards that were drawn before are kept, so closing the game on the reward screen does not
    // draw new ones.
    auto cards = run.CardRewards() ? *run.CardRewards()
                                   : _cardRewardService.GetDungeonReward(
                                         dungeon, rewards.Cards(), !lose,
                                         leaving.IsTutorialSkipped && dungeon.BattleTutorialDungeon());
    // An update may have taken one of them away since they were drawn.
    std::erase_if(cards, [this](const auto& card) { return !_playerCardsService.GetCardOrDefault(card.CardType); });
    // The flag keeps the drop from being added twice. With a first drop of 100 the reward grows by
    // 100 once; a resumed run finds the flag set and keeps the stored sum. A skipped tutorial is
    // paid like a first pass, although it counts as a loss.
    if (!run.DungeonRewardApplied() && (!lose || leaving.IsTutorialSkipped)) {
        const bool isFirstPass = !dungeon.Passed() || leaving.IsTutorialSkipped;
        rewards.DungeonReward.Soft += isFirstPass ? dungeon.Def().FirstPassSoftDrop : dungeon.Def().OtherPassSoftDrop;
        run.SetDungeonRewardApplied();
    }
    _progressService.OnPreShowReward(std::move(cards), rewards);
    return rewards;
}

void DungeonGameplay::GiveRewards(const DungeonRewards& rewards) {
    // The dungeon's own reward and that of its battles are booked apart, so each keeps its source
    // name.
    const auto give = [this](const Reward& reward, std::string_view source) {
        _currencyService.ChangeSoft(reward.Soft, source);
        _currencyService.ChangeHard(reward.Hard, source);
    };
    give(rewards.DungeonReward, "FromDungeonReward");
    give(rewards.BattleReward, "FromDungeonBattleReward");
    // Holds what FixRewards stored, without cards that the player's collection no longer knows.
    if (const auto& cards = Dungeon().CardRewards()) _playerCardsService.AddCards(*cards, CardObtaining::Battle);
}

void DungeonGameplay::Report(bool lose, const DungeonRewards& rewards) {
    const auto& dungeon = Dungeon().DungeonInfo();
    _analytics.LogEvent("attempt_complete", {{"SoftCurrency", rewards.Soft()},
                                             {"HardCurrency", rewards.Hard()},
                                             {"Cards", rewards.Cards()},
                                             {"Result", lose ? "loss" : "win"},
                                             {"DungeonId", dungeon.Def().Id},
                                             {"WorldId", dungeon.World().Def().Id},
                                             {"PassedLevelNumber", Dungeon().LevelsCountCompleted()},
                                             {"LevelsCount", static_cast<int>(Dungeon().Levels().size())},
                                             {"DeckId", _deckMetaService.CurrentDeck().Id},
                                             {"Deck", DeckText()},
                                             {"DungeonAbility", _choiceService.GetUsedChoices()},
                                             {"Hero", _heroService.CurrentHeroId()}});
    // After the event, which reads the list, so that the next run begins with an empty one.
    _choiceService.ClearAnalyticsData();
}

std::string DungeonGameplay::DeckText() const {
    std::vector<engine::AnalyticUtils::CardModel> deck;
    for (const auto& card : _deckMetaService.DeckCards())
        deck.push_back({std::string(EnumText(card->Type())), card->GetStats().Level});
    return engine::AnalyticUtils::SerializeCards(deck);
}

// Sets the flag that ends the lessons of the dungeon just left. Until then BattleTutorialAhead and
// DungeonTutorialAhead stay true, and the hints and lesson battles that depend on them keep
// coming.
void DungeonGameplay::MarkLessonPassed() {
    if (IsIn("TutorialDungeon0")) {
        _analytics.LogEvent("tutorial_reward_screen_26");
        _tutorialService.Set(TutorialFlag::BattleTutorialPassed);
    } else if (IsIn("Dungeon0.1")) {
        _analytics.LogEvent("tutorial_dungeon_reward_screen_36");
        _tutorialService.Set(TutorialFlag::DungeonTutorialPassed);
    } else if (IsIn("Dungeon0.3")) {
        _tutorialService.Set(TutorialFlag::StunCardTutorialPassed);
    }
}

}   // namespace meta
