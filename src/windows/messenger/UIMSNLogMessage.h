#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"

#include <optional>

class CJ8UIString;

// Tells for a few seconds what has happened to the messenger, or who has come online.
class CUIMSNLogMessage : public CJ8UIBase
{
public:
    enum class Kind
    {
        LoggedIn,
        FriendOnline,
        NotConnected,
    };

    void Show(Kind kind, std::string_view name = {});

    bool Load(LoadContext& file) override;
    void Tick() override;

private:
    CJ8UIString* m_message = nullptr;
    std::optional<TimePoint> m_shownSince;
};
