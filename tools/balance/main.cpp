// How hard the fights are: plays many of each without a picture and prints how they ended. Run it after a change of
// content/balance.
#include <fmt/format.h>

#include "app/Fights.h"
#include "base/Json.h"
#include "rules/input/AutoBattle.h"
#include "rules/input/IPlayerMarkersPresenter.h"
#include "rules/view/IBattleScreen.h"

using namespace battle;

namespace {

constexpr int kLevels = 3;
constexpr std::size_t kRoomsBetweenHeals = 2;   // a run offers a heal between its floors
constexpr float kHeal = 0.3f;                   // of the whole health

/// The part of the table that counts here.
struct ExperienceLevelDef {
    int Level = 0, Hp = 0;
    BOOST_DESCRIBE_CLASS(ExperienceLevelDef, (), (Level, Hp), (), ())
};

/// Who rises a level has raised about all his cards by one.
class GrownCard final : public virtual IReadonlyCardModel {
public:
    GrownCard(const meta::ICardsService& cards, CardType type, int level) : _cards(cards), _type(type), _level(level) {}
    CardStats GetStats() const override { return GetStats(_level); }
    CardStats GetStats(int level) const override { return _cards.GetStats(_type, level); }

private:
    const meta::ICardsService& _cards;
    CardType _type;
    int _level;
};

struct Outcome {
    int Rounds = 0, Health = 0;   // 0: lost
};

/// Sums up many tries of the same.
struct Tally {
    int Tries = 0, Won = 0, Rounds = 0, Health = 0, Closest = 1000;
    void Add(const Outcome& one) {
        ++Tries;
        Rounds += one.Rounds;
        if (one.Health <= 0) return;
        ++Won;
        Health += one.Health;
        Closest = std::min(Closest, one.Health);
    }
    std::string Text(int maxHealth) const {
        const auto share = [](int part, int whole) { return whole ? 100 * part / whole : 0; };
        return fmt::format("won {:3}%  rounds {:4.1f}  health left {:3}%, at least {:3}%", share(Won, Tries),
                           static_cast<float>(Rounds) / static_cast<float>(std::max(Tries, 1)),
                           share(Health, Won * maxHealth), Won ? share(Closest, maxHealth) : 0);
    }
};

class Table {
public:
    explicit Table(int tries) : _tries(tries) {}

    /// `P` plays these rooms one after the other, with the health that the last one left him.
    template <class P>
    void Print(std::string_view name, const std::vector<LevelTemplate>& rooms) {
        for (int hero = 1; hero <= kLevels; ++hero) {
            for (int foes = 1; foes <= kLevels; ++foes) {
                Tally tally;
                for (int i = 0; i < _tries; ++i)
                    tally.Add(Try<P>(rooms, hero, foes, static_cast<std::uint32_t>(i + 1)));
                fmt::print("{:30} hero {}  foes {}  {}\n", name, hero, foes, tally.Text(_health));
            }
        }
    }

private:
    template <class P>
    Outcome Try(const std::vector<LevelTemplate>& rooms, int heroLevel, int foeLevel, std::uint32_t seed) {
        Fights fights(seed);
        HeroModel& hero = *fights.Run->Hero;
        const auto levels = fights.Services->Get<engine::IJsonSettingLoader>().GetData<ExperienceLevelDef>();
        hero.CurrentHp = hero.MaxHp = _health = levels.at(static_cast<std::size_t>(heroLevel - 1)).Hp;
        hero.DeckModel.clear();
        const auto& cards = fights.Services->Get<meta::ICardsService>();
        for (const auto type : fights.Services->Get<meta::IConstantBalanceService>().Values().DefaultDeck)
            hero.DeckModel.push_back(New<GrownCard>(cards, type, heroLevel));

        Outcome outcome;
        for (std::size_t i = 0; i < rooms.size(); ++i) {
            if (i > 0 && i % kRoomsBetweenHeals == 0) {
                const int heal = static_cast<int>(kHeal * static_cast<float>(hero.MaxHp));
                hero.CurrentHp = std::min(hero.MaxHp, hero.CurrentHp + heal);
            }
            LevelTemplate room = rooms[i];
            for (auto& spawn : room.SpawnInfos) spawn.Level = foeLevel;
            fights.Begin<P>(std::move(room));
            const Ref<ITurnController> turns(&fights.Battle->Get<ITurnController>());
            for (int frame = 0; frame < 2000 && !fights.Result.IsDone(); ++frame) fights.Loop.RunFrame(1);
            outcome.Rounds += turns->HeroTurn().RoundNumber() + 1;
            fights.Battle = nullptr;
            if (!fights.Result.IsDone()) throw std::runtime_error("A fight does not end");
            outcome.Health = hero.CurrentHp = fights.Result.GetResult().CurrentHp;
            if (!fights.Result.GetResult().Win) return {outcome.Rounds, 0};
        }
        return outcome;
    }

    int _tries, _health = 0;
};

/// A short dungeon as the first ones are: it begins with two foes and ends with five.
std::vector<LevelTemplate> Dungeon() {
    return {Fights::Room({"..w....", ".......", "....w..", ".......", ".#...#.", ".......", "...H...", "......."}),
            Fights::Room({".a...w.", ".......", "..#.#..", ".......", ".......", ".......", "...H...", "......."}),
            Fights::Room({"w..a..w", ".......", ".......", "..^.^..", ".......", ".......", "...H...", "......."}),
            Fights::Room({"a.....a", "...w...", "...#...", "..w....", ".......", ".......", "...H...", "......."}),
            Fights::Room({"a..w..a", ".......", "..w.w..", ".......", ".#...#.", ".......", "...H...", "......."})};
}

}   // namespace

int main(int count, char** words) {
    EngineLog::SetFilter(LogLevel::Error);
    Table table(count > 1 ? std::stoi(words[1]) : 20);
    for (const auto& room : Fights().Services->Get<engine::IJsonSettingLoader>().GetData<LevelTemplate>()) {
        table.Print<Fighter>(room.Id + ", headlong", {room});
        table.Print<AutoBattle>(room.Id + ", with care", {room});
    }
    table.Print<Fighter>("five rooms, headlong", Dungeon());
    table.Print<AutoBattle>("five rooms, with care", Dungeon());
}
