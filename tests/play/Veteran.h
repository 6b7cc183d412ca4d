#pragma once
#include "meta/save/SaveDocument.h"
#include "play/Player.h"

/// Somebody who has learnt everything there is to learn and passed the first world. He begins in the lobby.
class Veteran : public Player {
public:
    /// `prepare` changes what he has saved, before the program begins for the first time.
    explicit Veteran(std::function<void(engine::Host&, meta::MetaState&)> prepare, std::uint32_t seed = 1,
                     glm::ivec2 phone = {270, 585});

    template <class T>
    T& Service() const {
        return Program().Host().Module().Services().Get<T>();
    }
    /// Closes what stands in his way, and fights what he meets.
    void GoOnTo(const std::string& sight);
};
