// The server's byte stream, through the frame splitter and the bundle unpacker. The first byte says
// how many bytes arrive at a time.

#include "base/ByteReader.h"
#include "net/GameSocket.h"
#include "procedures/GameProc.h"
#include "world/WordFilter.h"

namespace
{
// Reads every byte of each body, as a word for the filter's list and as a text to check.
struct Reader : CGameProc
{
    void Init() override {}
    void Release() override {}
    bool ProcessPacket(ByteReader& packet) override
    {
        const bool banned = filter.Check(AsText(packet.Rest()));
        filter.Insert(AsText(packet.Rest()));
        return banned;
    }

    CWordFilter filter;
};
}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    if (!CGameProc::s_pSocket)
        CGameProc::s_pSocket = std::make_unique<CGameSocket>();

    Reader reader;
    ByteReader in({data, size});
    for (const size_t piece = in.U8() + 1; !in.AtEnd();)
    {
        CGameProc::s_pSocket->Receive(in.Take(std::min(piece, in.Remaining())));
        reader.PumpPackets();
    }
    CGameProc::s_pSocket->Close();
    return 0;
}
