// Letters.

#include "base/Unbuilt.h"
#include "packets/PacketFamilies.h"

namespace
{
void RecvMail(ByteReader&)
{
    UNBUILT();
}

void RecvMailNotice(ByteReader&)
{
    UNBUILT();
}
}  // namespace

PacketRows MailPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::Mail, RecvMail},
        {Command::MailNotice, RecvMailNotice},
    };
    return kRows;
}
