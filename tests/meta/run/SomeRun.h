/*
 * Builds the services a dungeon run needs and lets a test drive them in three moves: Enter begins
 * a run, Finish starts a room and applies its result, and Restart replaces the progress service by
 * one built from the saved state. The stubs answer with fixed values or keep what they are given
 * in public fields, which tests set and read directly. SomeRun owns the saved state and the
 * services alike. Content is read from relative paths, so the tests have to start in the folder
 * that holds it.
 */
#pragma once
// Runs through the game's own dungeons, without the rest of the game around them: worlds, purse and hero only remember
// what they are told.
#include "ScriptedServices.h"
#include "TestContent.h"
#include "base/Json.h"
#include "base/tasks/Frames.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/DebugService.h"
#include "meta/balance/ConstantBalanceService.h"
#include "meta/cards/CardsService.h"
#include "meta/run/DungeonProgressService.h"
#include "meta/run/LevelGenerators.h"
#include "meta/shop/Offers.h"
#include "platform/assets/TextLines.h"
#include "rules/CardType.h"
#include "rules/EnemyType.h"

namespace meta {

// Both pointers are filled in by SomeUniverse; Template and World dereference them, so a dungeon
// made by hand needs them set first. The world holds its dungeons by Ref and they point back
// plainly, which avoids a ring of owners.
struct SomeDungeon final : public virtual IDungeonModel {
    const DungeonDef& Def() const override { return Row; }
    const DungeonTemplate& Template() const override { return *Authored; }
    IWorldModel& World() const override { return *Home; }
    bool Open() const override { return true; }
    bool Passed() const override { return IsPassed; }
    int ThroughNumber() const override { return 0; }
    std::optional<int> MinTurnsMade() const override { return {}; }
    int MaxLevelsCompleted() const override { return 0; }

    DungeonDef Row;
    const DungeonTemplate* Authored = nullptr;
    IWorldModel* Home = nullptr;
    bool IsPassed = false;
};
struct SomeWorld final : public virtual IWorldModel {
    const WorldDef& Def() const override { return Row; }
    const std::vector<Ref<IDungeonModel>>& Dungeons() const override { return Inside; }
    bool Open() const override { return true; }
    IWorldModel* Next() const override { return After; }
    IWorldModel* Prev() const override { return nullptr; }

    WorldDef Row;
    std::vector<Ref<IDungeonModel>> Inside;
    IWorldModel* After = nullptr;
};
struct SomeUniverse final : public virtual IUniverseService {
    /// "Dungeon0.1" belongs to the first world, "Dungeon1.1" to the second.
    explicit SomeUniverse(const DungeonGeneratorSettings& dungeons) {
        std::map<std::string, Ref<SomeWorld>> worlds;
        SomeWorld* before = nullptr;
        for (const auto& authored : dungeons.DungeonTemplates) {
            // The key is the text before the first dot, so "Dungeon0.1" gives "Dungeon0"; an id
            // without a dot is its own key. A new key brings an empty Ref, which is filled below.
            auto& world = worlds[authored.Id.substr(0, authored.Id.find('.'))];
            if (!world) {
                world = New<SomeWorld>();
                world->Row.Hiding = AllWorlds.empty();   // that of the first lesson
                // The hidden world never becomes before, so the chain begins after it: of three
                // worlds A, B and C, A is hidden and has no Next, B leads to C and C to nothing.
                if (before) before->After = world.Get();
                if (!world->Row.Hiding) before = world.Get();
                AllWorlds.push_back(world);
            }
            const auto dungeon = New<SomeDungeon>();
            dungeon->Row.Id = dungeon->Row.TemplateId = authored.Id;
            dungeon->Row.Status = "[]";
            // Points into the caller's vector, which must outlive the universe and not grow.
            dungeon->Authored = &authored;
            dungeon->Home = world.Get();
            world->Inside.push_back(dungeon);
            All.push_back(dungeon);
        }
    }
    const std::vector<Ref<IWorldModel>>& Worlds() const override { return AllWorlds; }
    const std::vector<Ref<IDungeonModel>>& Dungeons() const override { return All; }
    IWorldModel& LastOpenWorld() const override { return *AllWorlds.back(); }
    IWorldModel* LastSelectedWorld() const override { return Selected; }
    void SetLastSelectedWorld(IWorldModel& world) override { Selected = &world; }
    IDungeonModel* LastPassedDungeon() const override { return nullptr; }
    IDungeonModel* GetDungeon(std::string_view id) const override {
        for (const auto& dungeon : All) {
            if (dungeon->Def().Id == id) return dungeon.Get();
        }
        return nullptr;
    }
    // The base is virtual, so static_cast can't come down from it; a dungeon of another type would
    // make this throw std::bad_cast.
    void MarkDungeonPass(IDungeonModel& dungeon) override { dynamic_cast<SomeDungeon&>(dungeon).IsPassed = true; }
    void UpdateStats(IDungeonModel&, int, int, bool) override {}

    std::vector<Ref<IWorldModel>> AllWorlds;
    std::vector<Ref<IDungeonModel>> All;
    IWorldModel* Selected = nullptr;
};
struct SomeLevel final : public virtual IExperienceLevelService {
    int CurrentLevel() const override { return 1; }
    void ExperienceUp(int) override {}
    Event<const ExperienceChangedEventArgs&>& ExperienceChangedEvent() override { return Changed; }
    Event<>& LevelUpEvent() override { return LevelUp; }
    int MaxLevel() const override { return 1; }
    int CurrentExperience() const override { return 0; }
    ExperienceThreshold CurrentExperienceThreshold() const override { return {}; }
    int CalculateHpByLevel(int) const override { return Hp; }
    int GetRewardValue(int) const override { return 0; }
    Event<const ExperienceChangedEventArgs&> Changed;
    Event<> LevelUp;
    // The same health for each level; a test that wants another sets it before Enter.
    int Hp = 40;
};
struct SomeHero final : public virtual IRunHero {
    std::vector<Ref<IStatus>> HeroStatuses() const override { return Statuses; }
    std::vector<Ref<IStatus>> Statuses;
};
struct SomePurse final : public virtual ICurrencyService {
    const ReactiveProperty<int>& GetCurrency(CurrencyType type) const override { return Purses[int(type)]; }
    void ChangeCurrencyValue(CurrencyType type, int count, std::string_view) override {
        // A negative count lowers the balance, with no lower limit, and Changed isn't raised. The
        // type is used as an index, so its value has to be 0 or 1.
        Purses[int(type)].Set(Purses[int(type)].Value() + count);
    }
    bool TryPay(CurrencyType, int, std::string_view) override { return false; }
    Event<const CurrencyChangeParams&>& EventCurrencyChanged() override { return Changed; }
    ReactiveProperty<int> Purses[2];
    Event<const CurrencyChangeParams&> Changed;
};
struct NoOffers final : public virtual IOfferMetaService, public virtual IPersonalOfferCalculationService {
    const std::string& StartedOfferId() const override { return None; }
    const std::string& FreeOfferId() const override { return None; }
    const std::string& UniqueOfferId() const override { return None; }
    const OfferServices& Services() const override { return NoServices; }
    ITimedOffer& GetTimedOffer(std::string_view) const override { throw std::out_of_range("There are no offers"); }
    std::vector<std::string> TimedOffers() const override { return {}; }
    int PacksPurchasedCount() const override { return 0; }
    void OnDungeonPass(std::string_view dungeon) override { Passed = dungeon; }
    Task<OfferPurchase> TryPurchaseOffer(OfferModel) override { co_return OfferPurchase{}; }
    void OnDelivered(const BoosterModel&, const std::vector<CardReward>&) override {}
    void OnUseAbility(CardType) override {}
    void OnLevelComplete(bool) override {}

    std::string Passed;   // the last dungeon that they heard of
    const std::string None;
    const OfferServices NoServices;
};
/// The game's constants with some of the test's own among them.
struct SomeConstants {
    SomeConstants(std::initializer_list<std::pair<std::string, std::string>> own) : _content(own) {}

private:
    // The order of these fields matters: the content must exist before the loader is pointed at
    // it, and the loader before All is built from it.
    const TestContent _content;
    engine::JsonSettingLoader _tables{_content.Paths().Content / "balance"};

public:
    const ConstantBalanceService All{_tables};
};
// Both save providers of SomeRun share one such counter, so it counts the saves of the run and of
// the resurrections together.
struct CountedSaves final : public virtual engine::ISavable {
    void Save() override { ++Count; }
    int Count = 0;
};

class SomeRun {
public:
    // A fixed seed makes a failing draw come back the next time.
    explicit SomeRun(std::uint32_t seed = 1) : Chance(seed) {
        const std::string file = "content/config/Dungeons.json";
        ReadJsonInto(Dungeons, platform::ReadWholeFile(file, file), file);
        // Only now, as the universe copies ids from the loaded dungeons and points into them.
        Universe.emplace(Dungeons);
        Restart();
    }
    ~SomeRun() { Pending.WriteNow(); }   // else its routine would wait for a frame that never comes

    /// The program ends and begins anew, with what was saved.
    void Restart() {
        // Taken before the old service goes, so nothing it does on its way out gets into the save.
        // Player is then assigned in place and stays the object that Save was built with. Purse,
        // offers and resurrections are not reset.
        const std::string text = WriteJson(Player, -1);
        Progress = nullptr;
        Player = ReadJson<UniverseState>(text, "the saved game");
        Progress = New<DungeonProgressService>(*Universe, Dungeons, Cards, Hero, Level, Rewards, Resurrection, Purse,
                                               Offers, Offers, Analytics, Chance, Switches, Save);
    }
    // The id must be one the universe knows, as GetDungeon answers others with null. The returned
    // run belongs to the current Progress and must not be used after Restart.
    IDungeonInProgressModel& Enter(std::string_view dungeon) {
        Progress->DungeonEntry(Ref(Universe->GetDungeon(dungeon)));
        return *Progress->CurrentDungeon();
    }
    // Doesn't ask whether the room is available, so a test may jump ahead; the room must exist in
    // the current run.
    void Finish(int room, const BattleResult& result = {.Win = true, .CurrentHp = 30}) {
        IDungeonLevelModel& level = *Progress->CurrentDungeon()->GetLevel(room);
        Progress->OnStartLevel(level);
        Progress->ApplyLevelResult(level, result);
    }

    // Fields are built from top to bottom and destroyed in reverse: Tables stands before its
    // readers, Loop before Pending, Player before Save, and Progress comes last so that it goes
    // first.
    FrameLoop Loop;
    Random Chance;
    engine::JsonSettingLoader Tables{"content/balance"};
    ConstantBalanceService Constants{Tables};
    LevelTemplates Rooms{Tables};
    DungeonGeneratorSettings Dungeons;
    std::optional<SomeUniverse> Universe;
    SomeLevel Level;
    CardsService Cards{Tables, Level};
    SomeHero Hero;
    SomePurse Purse;
    NoOffers Offers;
    DebugService Switches;
    scripted::Analytics Analytics;
    CountedSaves Storage;
    engine::PendingSaves Pending{Loop};
    UniverseState Player;
    ResurrectionState Resurrections;
    engine::SaveProvider<UniverseState> Save{Storage, Player, Pending};
    engine::SaveProvider<ResurrectionState> ResurrectionSave{Storage, Resurrections, Pending};
    RewardService Rewards{Constants, Chance};
    ResurrectionService Resurrection{Constants, ResurrectionSave};
    Ref<DungeonProgressService> Progress;
};

}   // namespace meta
