/*
 * Puts the question through ConfirmScreen with the given point and token, and returns its answer
 * unchanged.
 */
#include "stage/ui/AbilityConfirmController.h"

#include "looks/Questions.h"

namespace battle {

Task<bool> AbilityConfirmController::AbilityConfirmedAsync(glm::vec2 tile, CancellationToken ct) {
    return ConfirmScreen.AskAsync(_navigation, std::move(ct), tile);
}

}   // namespace battle
