#pragma once

#include "procedures/GameProc.h"
#include "ui/Pending.h"

#include <string>

class CUIServerSelect;
class MenuScene;

// Lists the game servers, and connects to the one that the player chooses.
class CGameProcServerSelect : public CGameProc
{
public:
    CGameProcServerSelect();
    ~CGameProcServerSelect() override;

    void Init() override;
    void Release() override;
    void Tick() override;
    void Render() override;
    bool ProcessPacket(ByteReader& packet) override;

    // Asks for the server's address. One that is not in the list is ignored.
    void SelectServer(int16_t groupKey, int16_t serverId);
    // While connecting, and while a choice waits for its answer. A refused one may be repeated as late.
    bool IsBusy() const;

private:
    enum class ConnectState
    {
        Idle,
        Requested,
        Done,
    };

    void OnServerList(ByteReader& in);
    void OnSelectReply(ByteReader& in);
    void ConnectChosenServer();

    std::unique_ptr<MenuScene> m_scene;
    UIPtr<CUIServerSelect> m_window;

    std::string m_host;
    uint16_t m_port = 0;
    ConnectState m_connectState = ConnectState::Idle;
    Pending m_list;
    Pending m_selection;
};
