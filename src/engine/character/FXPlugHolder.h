#pragma once

#include <memory>

class CJ8FXPlugList;
class LoadContext;

// The effects that a character's part or plug may carry.
class FXPlugHolder
{
public:
    // Makes the list when there is none.
    CJ8FXPlugList& GetFXPlugList();
    CJ8FXPlugList* FindFXPlugList() const { return m_fxPlugs.get(); }
    void ClearFXPlugList();

protected:
    FXPlugHolder();
    ~FXPlugHolder();

    // A flag byte and, when it is set, the list. Both of these start the effects.
    void LoadFXPlugs(LoadContext& file);
    void CopyFXPlugsTo(FXPlugHolder& target) const;

private:
    std::unique_ptr<CJ8FXPlugList> m_fxPlugs;
};
