#pragma once
#include <string>
#include <string_view>

namespace base {
class Random;
}

namespace base {

class StringUtils {
public:
    static constexpr std::string_view NumberChars = "0123456789";
    static constexpr std::string_view EnglishChars = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
    static constexpr std::string_view RussianChars =
        "АБВГДЕЁЖЗИЙКЛМНОПРСТУФХЦЧШЩЪЫЬЭЮЯабвгдеёжзийклмнопрстуфхцчшщъыьэюя";
    static constexpr std::string_view Chars = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";

    /// `size` characters, each drawn from all of `chars` alike.
    static std::string RandomString(Random& random, int size, std::string_view chars = Chars);
    /// By chance that cannot be replayed, on any thread.
    static std::string RandomString(int size, std::string_view chars = Chars);

    /// The text of an object and its address, so that two which read alike can be told apart.
    static std::string ObjectToString(std::string_view text, const void* object);
    static std::string WrapStackTrace(std::string_view stackTrace);

    /// Whether every character of the text stands in one of the two sets. A blank at an end must be allowed twice: by
    /// its flag and by a set. An empty text is refused as an argument.
    static bool IsAllowedAllSymbols(std::string_view text, std::string_view allowedSymbols,
                                    std::string_view chars = Chars, bool allowSpaceLeft = false,
                                    bool allowSpaceRight = false);
};

}   // namespace base
