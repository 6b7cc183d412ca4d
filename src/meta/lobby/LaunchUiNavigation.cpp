/*
 * Shows a comic through ComicsUtils under the text of its enum value, and returns that task as it
 * is.
 */
#include "meta/lobby/LaunchUiNavigation.h"

#include "meta/worlds/ComicsUtils.h"
#include "rules/EnumText.h"

namespace meta {

Task<> LaunchUiNavigation::ShowComics(ComicsEnum comics) {
    return ComicsUtils::ShowComics(_navigation, EnumText(comics), {});
}

}   // namespace meta
