/*
 * Checks that enum names are matched by exact case, that digits are read as values, that a failed
 * parse leaves the old value, and that a nameless value is written as its number.
 */
#include "rules/EnumText.h"

#include "rules/Enums.h"
#include "rules/StatusType.h"

namespace battle {

TEST(EnumText, reads_names_and_numbers_as_tables_write_them) {
    EffectAttribute element = EffectAttribute::Physic;
    EXPECT_TRUE(TryParseEnum("Fire", element));
    EXPECT_EQ(element, EffectAttribute::Fire);
    EXPECT_TRUE(TryParseEnum("100", element));
    EXPECT_EQ(element, EffectAttribute::Pure);
    EXPECT_FALSE(TryParseEnum("fire", element));
    EXPECT_EQ(element, EffectAttribute::Pure);
    EXPECT_EQ(EnumText(EffectAttribute::Mental), "Mental");
    EXPECT_EQ(EnumText(static_cast<StatusType>(40)), "40");
}

}   // namespace battle
