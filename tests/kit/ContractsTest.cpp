/*
 * Pins down two small helpers at their limits: the guard that reports use after disposal, and the
 * number and bit functions.
 */
#include <gtest/gtest.h>

#include "ErrorOf.h"
#include "kit/checks/DisposeHelper.h"
#include "kit/maths/Mathf.h"

namespace base {
namespace {

TEST(DisposeHelper, refuses_a_second_dispose_and_every_later_use) {
    DisposeHelper disposed;
    disposed.OnMemberWasInvokedDebug("Post");
    EXPECT_TRUE(disposed.TrySet());
    EXPECT_FALSE(disposed.TrySet());
    EXPECT_EQ(ErrorOf([&] { disposed.Set("Dispose"); }), "The member \"Dispose\" should not be invoked twice.");
    EXPECT_EQ(ErrorOf([&] { disposed.OnMemberWasInvokedDebug("Post"); }),
              "The member \"Post\" should not be invoked after the disposing has already begun.");
}

TEST(Mathf, keeps_its_rules_at_the_edges) {
    // The limits are the wrong way round; the lower one wins, so 5 becomes 10.
    EXPECT_EQ(Mathf::Clamp(5, 10, 1), 10);
    // The tolerance grows with the size of the numbers: half a unit is near at a million, but 2e-6
    // is not near at zero.
    EXPECT_TRUE(Mathf::IsNear(1e6f, 1e6f + 0.5f));
    EXPECT_TRUE(Mathf::IsNear(0, 5e-7f));
    EXPECT_FALSE(Mathf::IsNear(0, 2e-6f));
    // Bits count from 1, so bit 16 is 1 << 15 = 32768 and bit 17 falls outside.
    EXPECT_EQ(Mathf::SetBit(0, 16), 32768);
    EXPECT_EQ(Mathf::SetBit(0, 17), 0);
    EXPECT_FALSE(Mathf::HasBit(65535, 32));
    EXPECT_EQ(Mathf::ResetBit(7, 2), 5);
}

}   // namespace
}   // namespace base
