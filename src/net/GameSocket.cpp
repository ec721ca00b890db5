/*
 * Carries packets between the game and its server over one TCP stream. Poll reads a share of
 * bytes, Receive adds them to a ring buffer, and SplitFrame cuts whole frames out of it into a
 * queue, from which TakePacket hands them on in the order of arrival. Send goes the other way: it
 * encrypts the body once SetKey has been called, puts it into a frame and writes it. When a
 * connection ends, Close empties buffer and queue and gives the socket a new connection id.
 */
#include "net/GameSocket.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "platform/Events.h"

#include <fmt/format.h>

#include <algorithm>

namespace
{
constexpr uint16_t kHead = 0x55AA;
constexpr uint16_t kTail = 0xAA55;
constexpr uint8_t kEncryptedMarker = 0x02;
constexpr size_t kHeadSize = 4;
// Head, length and tail, two bytes each; the body lies between length and tail.
constexpr size_t kFramingSize = 6;
constexpr size_t kMaxSentFrame = 8192;
constexpr size_t kReadSize = 64 * 1024;

// Damage is skipped, and packets are handled, more slowly than a peer can send them; past these backlogs the
// peer has to wait.
constexpr size_t kMaxBacklog = 16 * 1024 * 1024;
constexpr size_t kMaxWaitingPackets = 1000;

constexpr int kConnectPauseMs = 500;
constexpr int kLeavePauseMs = 300;

constexpr int32_t kTextUnknownHost = 1;
constexpr int32_t kTextNoSocket = 263;
constexpr int32_t kMessageLeaving = 53164;

void ShowText(int32_t id)
{
    if (g_pMsgMgr)
        g_pMsgMgr->ShowString(DisplayKind::Box, GetTableString(id));
}
}  // namespace

void LogFailedBody(ByteSpan body, const ByteReader& in)
{
    // The rest may be a secret.
    const ByteSpan name = body.first(std::min<size_t>(body.size(), 2));
    WriteLog("CGameProc - packet {} of {} bytes is short or senseless: reading ended at byte {}",
             fmt::format("{}", fmt::join(name, "/")), body.size(), in.FailedAt());
}

bool Send(const ByteWriter& request)
{
    return CGameSocket::Current() && CGameSocket::Current()->SendBuilder(request);
}

void QuitOnOkDisconnected(BoxAnswer answer)
{
    if (answer == BoxAnswer::Ok)
        CGameSocket::QuitProgram();
}

void ForceCloseMsg(int32_t messageId)
{
    WriteLog(" ~~~~~~~~~~~ ForceCloseMsg  \n");
    if (g_pMsgMgr)
        g_pMsgMgr->ShowMessage(messageId, {}, kMessageOwnColour, BoxStyle::Last, QuitOnOkDisconnected);
}

CGameSocket::CGameSocket() : m_cipher(CipherSettings::Load())
{
    s_pCurrent = this;
}

CGameSocket::~CGameSocket()
{
    // Close comes first, so that s_onClose can still reach this socket through Current. If a newer
    // socket has taken that place, it stays there.
    Close();
    if (s_pCurrent == this)
        s_pCurrent = nullptr;
}

CGameSocket::ConnectResult CGameSocket::Connect(std::string_view host, uint16_t port)
{
    Clock::Sleep(kConnectPauseMs);
    if (host.empty() || port == 0)
        return ConnectResult::Failed;

    // The name may lie in a packet that Close discards.
    std::string name(host);
    // A first Connect thus neither runs s_onClose nor changes the connection id.
    if (m_open)
        Close();

    switch (m_socket.Connect(name, port))
    {
    case platform::ConnectResult::Connected: break;
    case platform::ConnectResult::UnknownHost: ShowText(kTextUnknownHost); return ConnectResult::UnknownHost;
    case platform::ConnectResult::NoSocket: ShowText(kTextNoSocket); return ConnectResult::Failed;
    default: ShowText(kTextCannotConnect); return ConnectResult::Failed;
    }

    m_open = true;
    m_host = std::move(name);
    m_port = port;
    return ConnectResult::Connected;
}

void CGameSocket::Close()
{
    m_socket.Close();
    m_open = false;
    m_connectionId = ++s_connections;
    m_packets.clear();
    m_received.Drop(m_received.Size());
    if (s_onClose)
        s_onClose();
}

void CGameSocket::Poll()
{
    if (!m_open)
        return;

    static std::array<uint8_t, kReadSize> scratch;
    // At either limit nothing is read in this frame. Receive is still called, with no bytes, and
    // goes on with what is buffered.
    const bool reads = m_received.Size() < kMaxBacklog && m_packets.size() < kMaxWaitingPackets;
    const size_t count = reads ? m_socket.Read(scratch) : 0;
    if (count == 0 && !m_socket.IsConnected())
        OnPeerClosed();
    else
        Receive(std::span(scratch).first(count));
}

void CGameSocket::OnPeerClosed()
{
    // Closed before anything is shown, so that the queue is already empty. If g_bDisconnected is
    // set, the end has been announced or was asked for, and no box follows.
    Close();
    if (g_bDisconnected)
        return;

    if (!m_closeExpected)
    {
        g_bDisconnected = true;
        ForceCloseMsg(kMessageConnectionLost);
        return;
    }

    Clock::Sleep(kLeavePauseMs);
    WriteLog(" ~~~~~~~~~~~ Socket closed1..\n");
    if (g_pMsgMgr)
        g_pMsgMgr->ShowMessage(kMessageLeaving, {}, kMessageOwnColour, BoxStyle::Waiting);
    platform::RequestQuit();
}

void CGameSocket::Receive(ByteSpan bytes)
{
    m_received.Append(bytes);
    if (m_received.Size() <= kFramingSize)
        return;
    while (SplitFrame())
    {}
}

bool CGameSocket::SplitFrame()
{
    // The low byte comes first: the bytes AA 55 read as 0x55AA.
    const auto wordAt = [this](size_t offset) {
        return static_cast<uint16_t>(m_received.At(offset) | m_received.At(offset + 1) << 8);
    };

    const size_t buffered = m_received.Size();
    if (buffered <= sizeof(kHead))
        return false;
    // A head may begin at any offset, so only one byte is dropped.
    if (wordAt(0) != kHead)
        return SkipDamage(1);
    if (buffered <= kHeadSize)
        return false;

    const size_t length = wordAt(sizeof(kHead));
    // With such a length, or without a tail in its place, the two bytes were no real head. Only
    // they are dropped and not the claimed length, since a real frame may begin within it.
    if (length > INT16_MAX)
        return SkipDamage(sizeof(kHead));
    // A body of 5 bytes needs 11 in the buffer, and its tail lies at offset 9.
    if (buffered < length + kFramingSize)
        return false;
    if (wordAt(kHeadSize + length) != kTail)
        return SkipDamage(sizeof(kHead));

    // The packet gets its full size first, and Peek then fills it from behind the length. The
    // frame may be dropped only after that.
    m_received.Peek(kHeadSize, m_packets.emplace_back(CPacket{Bytes(length)}).data);
    m_received.Drop(length + kFramingSize);
    m_inDamage = false;
    return true;
}

bool CGameSocket::SkipDamage(size_t count)
{
    // Logged once for each damaged stretch, which the next whole frame ends. Returning false also
    // ends the loop in Receive, so one call skips one piece of damage.
    if (!std::exchange(m_inDamage, true))
        WriteLog("CGameSocket - the stream from the server is damaged; looking for the next frame");
    m_received.Drop(count);
    return false;
}

std::optional<CPacket> CGameSocket::TakePacket()
{
    if (m_packets.empty())
        return std::nullopt;
    CPacket packet = std::move(m_packets.front());
    m_packets.pop_front();
    return packet;
}

bool CGameSocket::Send(ByteSpan body)
{
    // The sink comes before the check for a connection and gets the body as it is, neither
    // encrypted nor framed.
    if (s_requestSink)
    {
        s_requestSink(body);
        return true;
    }
    if (!m_open)
        return false;

    ByteWriter middle;
    if (m_encrypting)
        middle.U8(kEncryptedMarker).Text16(AsText(m_cipher.Encrypt(body)));
    else
        middle.Append(body);
    // Measured after encryption, as that decides what goes into the frame: 8192 less 6 leaves 8186
    // bytes.
    if (middle.Size() + kFramingSize > kMaxSentFrame)
    {
        WriteLog("CGameSocket - request {} of {} bytes is too long for a frame", body[0], body.size());
        return false;
    }

    const bool sent = m_socket.Write(ByteWriter().U16(kHead).Text16(AsText(middle.Data())).U16(kTail).Data());
    if (!sent)
        WriteLog("API Send Fail() ");
    return sent;
}

bool CGameSocket::SendBuilder(const ByteWriter& request)
{
    if (!request.Failed())
        return Send(request.Data());
    WriteLog("CGameSocket - request {} holds a value too large for its field",
             ByteReader(request.Data()).U8());
    return false;
}

// One key comes from the server's two words, the other from the client's own settings. Both must
// be set before the flag, as Send encrypts from then on.
void CGameSocket::SetKey(uint32_t first, uint32_t second)
{
    m_cipher.SetKeyA({first, second});
    m_cipher.SetKeyB(m_cipher.Settings().clientKey);
    m_encrypting = true;
}

void CGameSocket::QuitProgram()
{
    // Set before the quit, so that OnPeerClosed shows no box if the server closes the connection
    // meanwhile.
    g_bDisconnected = true;
    platform::RequestQuit();
}
