/*
 * Shows the texts of a ConsoleLog in a scroll view and connects the buttons to it. OnCreate makes
 * the log, so it has to run before OnTick, which merges new lines and redraws when there were any.
 * The buttons that may change the texts redraw by themselves.
 */
#include "engine/diagnostics/Console.h"

#include "engine/diagnostics/ConsoleLog.h"
#include "platform/device/IDevice.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Button.h"
#include "platform/ui/Layouts.h"
#include "platform/ui/ScrollView.h"
#include "platform/ui/Text.h"

namespace engine {
namespace {

/// "Visible True"
void ShowFlag(platform::Button& button, std::string name, bool value) {
    button.Owner().GetInChildren<platform::Text>()->SetText(std::move(name) + (value ? " True" : " False"));
}

}   // namespace

Console::Console(platform::Templates& templates, LogContainer& lines, const Clock& clock,
                 Lazy<platform::IDevice> device)
    : _templates(templates), _lines(lines), _clock(clock), _device(device) {}

Console::~Console() = default;

void Console::OnCreate() {
    _log =
        std::make_unique<ConsoleLog>(_lines, _clock, _device->DataFolder() / "Logs",
                                     ConsoleLog::Options{_autoWriteFile, _showFrameNumber, _showTime, _showDeltaTime});
    _visibleButton->Clicked.SubscribeForever([this] { _visible = !_visible; });
    _deInit->Clicked.SubscribeForever([this] { Owner().Destroy(); });
    _autoWrite->Clicked.SubscribeForever([this] { _log->SetAutoWriteFile(!_log->AutoWriteFile()); });
    // Redraws after the work because these methods change the texts directly, and OnTick redraws
    // just for what Merge brings.
    const auto onClick = [this](platform::Button& button, void (ConsoleLog::*work)()) {
        button.Clicked.SubscribeForever([this, work] {
            (_log.get()->*work)();
            ShowLogs();
        });
    };
    onClick(*_dumpToFile, &ConsoleLog::DumpToFile);
    onClick(*_clear, &ConsoleLog::Clear);
    onClick(*_loadAutoLog, &ConsoleLog::LoadAutoLog);
    ShowLogs();
}

void Console::OnTick() {
    if (_log->Merge()) ShowLogs();
    ShowFlag(*_visibleButton, "Visible", _visible);
    _area->SetActive(_visible);
    // Read from the log on each visible tick, since a failed write switches it off without a
    // click.
    if (_visible) ShowFlag(*_autoWrite, "AutoWriteFile", _log->AutoWriteFile());
}

void Console::ShowLogs() {
    // Measured before the texts change, as new lines would make the content higher and hide that
    // the reader was at the end. Value 0 is the end; content that fits the view counts as being
    // there.
    const bool fits = _texts->Rect()->Size().y <= _scroll->Owner().Rect()->Size().y;
    const bool isAtEnd = fits || _scroll->Value() < 0.01f;
    // Existing children are reused, and just the difference is made or destroyed: with 3 children
    // and 5 texts two are added, with 3 and 1 the last two go.
    std::size_t shown = _texts->Children().size();
    for (; shown < _log->Logs().size(); ++shown) _templates.Instantiate("scripts/ConsoleText", _texts.Get());
    while (shown > _log->Logs().size()) _texts->Children()[--shown]->Destroy();
    for (std::size_t i = 0; i < shown; ++i) _texts->Children()[i]->Get<platform::Text>()->SetText(_log->Logs()[i]);
    if (!isAtEnd) return;
    // The layout has to take in the new texts before the scroll position is set against its
    // height.
    platform::RebuildLayout(*_texts);
    _scroll->SetValue(0);   // who reads the newest line goes on doing so
}

}   // namespace engine
