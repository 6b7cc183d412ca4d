#pragma once
#include "CardWorth.h"
#include "app/Fights.h"

namespace battle {

/// How well somebody plays.
struct Temper {
    float Caution = 1;   // what a point of his health is worth to him, against one of theirs
    int Lapses = 33;     // turns of a hundred in which he thinks of nothing but his blow
    float Noise = 0;     // how much he misjudges each choice, as a share of its worth
};

/// A player who thinks: reads the marked tiles, knows how far each foe reaches, and ends his turn where it hurts least.
/// He plays like the `Temper` in the battle's container, if there is one. His fights need a `MarkedStage`.
class Careful final : public Player {
public:
    explicit Careful(Container& services);

private:
    struct Plan {
        float Score = 0;   // worth for each point spent
        Ref<IHandSlot> Slot;
        TilePosition Stand;
        TileMapArea Area;
    };

    Task<bool> Act(CancellationToken ct) override;
    void BeginTurn();
    Plan BestPlan(const Situation& now);
    float Score(const Situation& now, const Choice& choice, float restOfIdleTurn);
    Task<bool> Follow(Plan plan, CancellationToken ct);
    bool TryNewHand(const Situation& now, TilePosition rest);

    Temper _temper;
    Random _mood;
    int _round = -1;
    bool _lapse = false, _hasDropped = false;
    std::optional<TilePosition> _post;   // where he waits this turn for those who are to meet his mine or bomb
};

}   // namespace battle
