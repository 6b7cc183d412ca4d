#pragma once
#include "play/Player.h"

/// Somebody who has the whole game before him. He does what it asks of him, and otherwise what shines most.
class Beginner : public Player {
public:
    explicit Beginner(std::uint32_t seed = 1, glm::ivec2 phone = {270, 585});

    template <class T>
    T& Service() const {
        return Program().Host().Module().Services().Get<T>();
    }

    /// From now on fights end at once, as won, until the program is closed.
    void SkipFights();

    /// One thing. False: there was nothing to do.
    bool GoOn();
    /// Until he sees it and could touch it. False: for so many seconds there was nothing to do.
    bool GoOnTo(const std::string& sight, float patience = 40) {
        return GoOnUntil([&] { return CanTouch(sight); }, patience);
    }
    bool GoOnUntil(const std::function<bool()>& goal, float patience = 40);
    /// Until he is in the lobby and has seen all that greets him there.
    bool ComesHome(float patience = 40);

    std::string Last;             // what he did
    bool LetsHeroFight = false;   // the hero fights alone wherever the game allows it

private:
    bool _staysHome = false;   // he begins no dungeon

    bool ReadsOn();
    bool LearnsDeck();
    bool SeesTower();
    bool Fights();
    bool ChoosesRoom();
    /// The first of them that can be touched.
    bool TapsOneOf(std::initializer_list<const char*> things);
};
