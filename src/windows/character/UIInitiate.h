#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"
#include "ui/Pending.h"
#include "ui/Question.h"

#include <optional>
#include <vector>

class CInitiateInventory;
class CJ8UIButton;
class CJ8UIString;
class CUICharacterView_New;
class CUIInventoryView_New;
class CUIMugongView_New;
struct InitiationPartner;
enum class InitiationRole;

// An initiation: one player invites another, who looks at the first one's sheet, bag and techniques and names
// a price. Then both confirm. The server decides every step.
class CUIInitiate : public CJ8UIBase
{
public:
    static constexpr int kNobody = 0xFFFF;

    CUIInitiate();
    ~CUIInitiate() override;

    // ---- What the player does

    // Asks another player. Nothing happens for one who has been asked already.
    void Invite(int sid);
    void OfferMoney(int64_t amount);

    // ---- What the server says

    void OnInvited(int inviterSid);
    bool IsInviter() const { return m_isInviter; }
    void StartAsInviter();
    void StartAsInvited(InitiationPartner partner);
    void OnConfirmed(int sid);
    void ShowMoney(int64_t amount);
    void OnDone();
    void OnEnded();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Tick() override;

private:
    enum class Request : uint8_t;

    enum class View
    {
        None,
        Character,
        Bag,
        Techniques,
    };

    bool HasPartner() const { return m_partnerSid != kNobody; }
    bool IsRequestDue();
    void SendRequest(Request request);
    void Answer(bool accepted);
    // In the player's place.
    void RefuseInvitation();
    void ForgetPartner();
    void AskConfirmation();
    bool MayStart();
    void Begin(InitiationRole role, int32_t explanation);
    void Toggle(View view);
    void Place(CJ8UIBase& view);
    void Reset();
    void Explain(int32_t textId);
    std::string PartnerName() const;

    CJ8UIButton* m_moneyButton = nullptr;
    std::vector<CJ8UIButton*> m_viewButtons;
    CJ8UIString* m_money = nullptr;
    CJ8UIString* m_explanation = nullptr;

    std::unique_ptr<CInitiateInventory> m_items;
    UIPtr<CUICharacterView_New> m_character;
    UIPtr<CUIInventoryView_New> m_bag;
    UIPtr<CUIMugongView_New> m_techniques;

    int m_partnerSid = kNobody;
    bool m_isInviter = true;
    bool m_isRunning = false;  // hiding the window then ends it
    bool m_confirmed = false;
    std::optional<TimePoint> m_lastRequest;
    Question m_question;                   // whether to accept, and later to confirm
    Pending m_invitation{100};             // to the partner
    std::optional<TimePoint> m_invitedAt;  // until the player has answered
    Pending m_beginning{10};               // of what the player has agreed to
};
