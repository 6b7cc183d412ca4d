#include "app/Modules.h"
#include "platform/assets/ContentPaths.h"

TEST(Content, nothing_that_is_shipped_is_broken) {
    EXPECT_THAT(app::FindContentFaults(platform::ContentPaths::Find()), testing::IsEmpty());
}
