#include "net/TickEcho.h"

#include "net/PacketFields.h"

void CTickEcho::OnTick(uint32_t value, uint16_t interval)
{
    if (!m_windowStart)
        m_windowStart = value;
    // The count wraps around, and that of the next zone's server may be behind: there the window begins anew.
    if (value - *m_windowStart < interval)
        return;

    m_windowStart = value;
    Send(Request(Command::System, kSubCommand).U32(value).U16(interval));
}
