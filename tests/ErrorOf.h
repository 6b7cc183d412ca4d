#pragma once
#include <exception>
#include <string>

/// The sentence with which an action fails. An empty one if it does not.
template <class Action>
std::string ErrorOf(Action action) {
    try {
        action();
    } catch (const std::exception& error) {
        return error.what();
    }
    return "";
}
