/*
 * Awaits the comic's screen and then the long fade, so the fade starts when the comic has been
 * left.
 */
#include "meta/worlds/ComicsUtils.h"

#include "meta/Screens.h"
#include "meta/worlds/Screens.h"

namespace meta::ComicsUtils {

Task<> ShowComics(engine::IPrecedentNavigation& navigation, std::string id, CancellationToken ct) {
    co_await ComicsScreen.AskAsync(navigation, ct, std::move(id));
    co_await FadeScreen.AskAsync(navigation, ct, engine::FadeScreenAnimation::LongOut);
}

}   // namespace meta::ComicsUtils
