// What a server may say to each procedure. The first byte chooses the procedure; bodies follow, each after
// its u16 length. Nothing is ticked but the windows, so that no address among the bytes is ever connected to.

#include "base/ByteReader.h"
#include "procedures/GameProcCharacterSelect.h"
#include "procedures/GameProcLogin.h"
#include "procedures/GameProcServerSelect.h"
#include "procedures/ProcedureSwitch.h"
#include "tests/support/OnlineClient.h"
#include "ui/J8UIManager.h"

namespace
{

// Each requests one procedure, in the state in which it is met.
constexpr void (*kProcedures[])() = {
    [] { RequestNewProcedure(CGameProc::s_pProcLogin, Fade::None); },
    [] { RequestNewProcedure(CGameProc::s_pProcServerSelect, Fade::None); },
    [] { RequestNewProcedure(CGameProc::s_pProcCharacterSelect, Fade::None); },
};

std::unique_ptr<OnlineClient> StartClient()
{
    auto client = std::make_unique<OnlineClient>();
    if (!client->Start())
        std::abort();
    for (int command = 0; command <= UINT8_MAX; ++command)
        client->server.Ignore(static_cast<uint8_t>(command));
    return client;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    // Made whole only after the start, so that it ends before the statics that the start has made.
    static const std::unique_ptr<OnlineClient> started = StartClient();
    OnlineClient& client = *started;

    ByteReader in({data, size});
    kProcedures[in.U8() % std::size(kProcedures)]();
    UpdateProcedureSwitch();

    while (!in.AtEnd())
    {
        const size_t length = in.U16();
        ByteReader body(in.Take(std::min(length, in.Remaining())));
        CGameProc::s_pProcActive->ProcessPacket(body);
        client.TakeRequests();
    }

    CGameProc::s_pUIMgr->Tick();
    CGameProc::s_pProcActive->Render();
    client.TakeRequests();
    client.Log().Clear();
    return 0;
}
