#pragma once

#include "ui/J8UIBase.h"
#include "ui/Pending.h"

#include <array>

class ByteReader;
class CJ8UIIcon;
class CJ8UIString;

// The channels of a field that an NPC offers, coloured by how full they are.
class CUIFieldSelect : public CJ8UIBase
{
public:
    CUIFieldSelect() : CJ8UIBase(Escape::Closes) {}

    // Also shows the window.
    void ReadChannels(ByteReader& in);
    // The player is in that channel now.
    void OnEntered(int id);

    bool Load(LoadContext& file) override;

private:
    static constexpr size_t kRowCount = 3;

    struct Channel
    {
        uint8_t id = 0;
        uint8_t load = 0;
        uint8_t capacity = 0;
    };

    void Select(size_t row);
    void Connect();

    std::array<CJ8UIIcon*, kRowCount> m_areas{};
    std::array<CJ8UIString*, kRowCount> m_texts{};
    CJ8UIBase* m_mark = nullptr;
    std::vector<Channel> m_channels;
    std::optional<Channel> m_selected;
    Pending m_request;
};
