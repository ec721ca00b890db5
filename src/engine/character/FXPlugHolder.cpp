/*
 * Keeps an effect list that is made on first use, so a holder without effects carries only a null
 * pointer.
 */
#include "engine/character/FXPlugHolder.h"

#include "engine/character/J8FXPlugList.h"

// Defaulted here because unique_ptr needs the complete CJ8FXPlugList to destroy it.
FXPlugHolder::FXPlugHolder() = default;
FXPlugHolder::~FXPlugHolder() = default;

CJ8FXPlugList& FXPlugHolder::GetFXPlugList()
{
    if (!m_fxPlugs)
    {
        m_fxPlugs = std::make_unique<CJ8FXPlugList>();
        m_fxPlugs->SetResourceSet(ResourceSet::Kept);
    }
    return *m_fxPlugs;
}

void FXPlugHolder::ClearFXPlugList()
{
    m_fxPlugs.reset();
}

void FXPlugHolder::LoadFXPlugs(LoadContext& file)
{
    ClearFXPlugList();
    if (!file.Bool8())
        return;

    if (GetFXPlugList().Load(file))
        m_fxPlugs->StartAll();
    else
        file.Fail();
}

// The target loses its old effects even when there are none to copy, so it must not be this
// holder.
void FXPlugHolder::CopyFXPlugsTo(FXPlugHolder& target) const
{
    target.ClearFXPlugList();
    if (!m_fxPlugs)
        return;

    m_fxPlugs->CopyTo(target.GetFXPlugList());
    target.m_fxPlugs->StartAll();
}
