#pragma once

#include "ui/J8UIBase.h"
#include "ui/Pending.h"
#include "world/House.h"

#include <memory>

class CHouseEntity;
class CJ8Chr;
class CJ8UIButton;
class CJ8UIString;

// A house, or a piece of its furniture: what it looks like, and for its owner the visitors, the tax and its
// removal.
class CUIHouse : public CJ8UIBase
{
public:
    static constexpr int32_t kHouseKind = 1;

    CUIHouse();
    ~CUIHouse() override;

    // At the pointer.
    void OpenFor(const CHouseEntity* house);
    // Null empties the window.
    void ShowHouse(const CHouseEntity* house);
    // The local player's house, wherever it stands.
    void ShowOwnHouse();
    int32_t GetHouseId() const { return m_houseId; }
    // Of the body that is shown; 0 for none.
    int GetShownSid() const { return m_sid; }

    void EndTaxRequest() { m_taxPayment.End(); }

    bool Load(LoadContext& file) override;
    void Tick() override;
    void Render() override;

private:
    // Itself, and no furniture of it.
    bool ShowsOwnHouse() const;
    void FollowOwnHouse(const OwnHouse& former);
    void SetAllowed(bool allowed);
    void SetTimeText(const std::string& text);
    // The local player's own tax: 1 for due, and 2 for overdue.
    void SetTaxState(int taxState);
    void ShowOwnRest();
    void ShowNpcModel(int32_t tableId);
    void SetRest(int value, bool own);
    void UpdateRestHome();
    void AskRemove();
    void AskTax();
    void ToggleAllowed();
    void RenderModel() const;

    std::vector<CJ8UIBase*> m_behindModel;
    std::vector<CJ8UIBase*> m_inFront;
    std::vector<CJ8UIBase*> m_ofHouses;  // drawn for no furniture
    CJ8UIBase* m_background = nullptr;
    CJ8UIBase* m_allowed = nullptr;
    CJ8UIBase* m_restImage = nullptr;
    CJ8UIBase* m_restHome = nullptr;
    CJ8UIString* m_title = nullptr;
    CJ8UIString* m_name = nullptr;
    CJ8UIString* m_rest = nullptr;
    CJ8UIString* m_tax = nullptr;
    CJ8UIString* m_time = nullptr;
    CJ8UIButton* m_remove = nullptr;
    CJ8UIButton* m_payTax = nullptr;
    std::unique_ptr<CJ8Chr> m_model;

    int m_sid = 0;
    int32_t m_houseId = 0;
    int32_t m_tableId = 0;
    int32_t m_kind = 0;  // of the table's row
    OwnHouse m_own;      // as it was last looked at
    Pending m_taxPayment;
};
