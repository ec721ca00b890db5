/*
 * Keeps the start of one awaited answer and lets a request go out only while none is pending.
 */
#include "ui/Pending.h"

#include "net/EntryWait.h"

bool Pending::SendCommand(const ByteWriter& request)
{
    return !IsOut() && ::SendCommand(request) && Begin();
}

bool Pending::Send(const ByteWriter& request)
{
    return !IsOut() && ::Send(request) && Begin();
}

Pending& Pending::operator=(bool sent)
{
    sent ? Restart() : End();
    return *this;
}

bool Pending::Begin()
{
    if (IsOut())
        return false;
    m_begun = GetElapsedTime();
    m_era = s_era;
    return true;
}

void Pending::Restart()
{
    // Begin refuses while one is out, so the old wait has to end first.
    End();
    Begin();
}

bool Pending::IsOut() const
{
    return IsOfThisEra() && GetElapsedTime() - *m_begun <= m_limit;
}

bool Pending::HasRunOut()
{
    // A start left over from before EndAll gets past this too.
    if (!m_begun || IsOut())
        return false;
    m_begun.reset();
    return true;
}
