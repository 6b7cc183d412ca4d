#pragma once
#include <stdlib.h>
#include <time.h>

/// The machine stands in another time zone meanwhile.
class TimeZone {
public:
    explicit TimeZone(const char* name) {
        setenv("TZ", name, 1);
        tzset();
    }
    ~TimeZone() {
        unsetenv("TZ");
        tzset();
    }
    TimeZone(const TimeZone&) = delete;
};
