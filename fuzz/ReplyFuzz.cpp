// What a server may say to each screen before the world. The input is a list of bodies, of which an empty one
// draws a frame. Each goes to the screen that knows its command.

#include "base/ByteReader.h"
#include "engine/sound/J8SoundMgr.h"
#include "fuzz/support/BodyMutator.h"
#include "net/GameSocket.h"
#include "procedures/GameProcCharacterSelect.h"
#include "procedures/GameProcLogin.h"
#include "procedures/GameProcServerSelect.h"
#include "procedures/ProcedureSwitch.h"
#include "tests/support/TestClient.h"
#include "ui/J8UIManager.h"

namespace
{

// A screen takes as long to set up as a hundred inputs, so all three stand side by side for this many.
constexpr int kInputsPerVisit = 2000;

// A procedure of its own, which no switch can take away.
template <class Procedure>
class Screen
{
public:
    explicit Screen(Procedure*& slot) : m_slot(slot) { Enter().Init(); }
    ~Screen()
    {
        Enter();
        m_procedure.reset();
        m_slot = nullptr;
        CGameProc::s_pProcActive = CGameProc::s_pProcNext = nullptr;
    }

    Procedure& Enter()
    {
        DropProcedures();
        CGameProc::s_pProcActive = CGameProc::s_pProcNext = m_slot = m_procedure.get();
        return *m_procedure;
    }

    bool Receive(ByteSpan body)
    {
        ByteReader in(body);
        return Enter().ProcessPacket(in);
    }

private:
    Procedure*& m_slot;
    std::unique_ptr<Procedure> m_procedure = std::make_unique<Procedure>();
};

// Only character select is ticked: the others would connect to an address among the bytes.
struct Visit
{
    void Take(ByteSpan body)
    {
        if (body.empty())
        {
            CGameProcCharacterSelect& screen = characters.Enter();
            screen.EnterWithSelected();
            screen.Tick();
            screen.Render();
        }
        else if (!characters.Receive(body))
        {
            logIn.Receive(body);
            servers.Receive(body);
        }
    }

    Screen<CGameProcLogin> logIn{CGameProc::s_pProcLogin};
    Screen<CGameProcServerSelect> servers{CGameProc::s_pProcServerSelect};
    Screen<CGameProcCharacterSelect> characters{CGameProc::s_pProcCharacterSelect};
};

class Stage
{
public:
    Stage()
    {
        if (!m_client.Start())
            std::abort();
        g_pSoundMgr->Close();
        DropProcedures();
        m_visit.emplace();
        mutator.AddGameFamilies();
    }

    void Play(const Bodies& bodies)
    {
        if (++m_inputs % kInputsPerVisit == 0)
            m_visit.emplace();

        bool drawn = false;
        for (const Bytes& body : bodies)
        {
            if (!body.empty() || !std::exchange(drawn, true))
                m_visit->Take(body);
        }
        CGameProc::s_pUIMgr->Tick();
        platform::ResetEvents();
        m_client.Log().Clear();
    }

    BodyMutator mutator{"reply"};

private:
    TestClient m_client;
    std::optional<Visit> m_visit;
    int m_inputs = 0;
};

Stage& TheStage()
{
    // Made whole only after the start, so that it ends before the statics that the start has made.
    static const auto stage = std::make_unique<Stage>();
    return *stage;
}

}  // namespace

BodyMutator& TargetMutator()
{
    return TheStage().mutator;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    TheStage().Play(SplitBodies({data, size}));
    return 0;
}
