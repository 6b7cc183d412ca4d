/*
 * Lays the dots along a curve from the card to the tile and marks whether a drop there would do
 * something.
 */
#include "battle/ui/hand/CardTrail.h"

#include "platform/ui/Panel.h"

namespace battle {

void CardTrail::Show(glm::vec2 from, glm::vec2 to) {
    // A trail that was hidden starts in colour, without the cross of its last use.
    if (!Owner().IsActive()) SetWillDo(true);
    Owner().SetActive(true);
    // The middle is pushed left by the bend; the curve itself passes at half that distance.
    const glm::vec2 knee = (from + to) * 0.5f + glm::vec2(-_bend, 0);
    for (std::size_t i = 0; i < _dots.size(); ++i) {
        // With 10 dots the last lies at 0.9, leaving the end to the cross.
        const float way = float(i) / float(_dots.size());
        const glm::vec2 place = glm::mix(glm::mix(from, knee, way), glm::mix(knee, to, way), way);
        _dots[i]->Owner().Place().SetLocalPosition({place, 0});
    }
    _cross->Place().SetLocalPosition({to, 0});
}

void CardTrail::Hide() { Owner().SetActive(false); }

void CardTrail::SetWillDo(bool willDo) {
    for (const auto& dot : _dots) dot->SetAccent(willDo ? _colour : _idleColour);
    _cross->SetActive(!willDo);
}

}   // namespace battle
