#include "engine/core/ObjectPool.h"

// A free cell is poisoned, so that the sanitizer still catches a use after delete.
#if __has_include(<sanitizer/asan_interface.h>)
#include <sanitizer/asan_interface.h>
#else
#define ASAN_POISON_MEMORY_REGION(address, size)
#define ASAN_UNPOISON_MEMORY_REGION(address, size)
#endif

static_assert(ObjectPool::kAlignment <= __STDCPP_DEFAULT_NEW_ALIGNMENT__);

ObjectPool::ObjectPool(size_t cellSize, size_t cellsPerBlock)
    : m_cellSize((cellSize + kAlignment - 1) / kAlignment * kAlignment), m_cellsPerBlock(cellsPerBlock)
{}

ObjectPool::~ObjectPool() = default;

void* ObjectPool::PoolTake()
{
    if (m_freeCells.empty())
        AddBlock();

    void* cell = m_freeCells.back();
    m_freeCells.pop_back();
    ASAN_UNPOISON_MEMORY_REGION(cell, m_cellSize);
    return cell;
}

void ObjectPool::PoolGiveBack(void* cell)
{
    if (!cell)
        return;
    ASAN_POISON_MEMORY_REGION(cell, m_cellSize);
    m_freeCells.push_back(cell);
}

void ObjectPool::AddBlock()
{
    m_blocks.push_back(std::make_unique<std::byte[]>(m_cellSize * m_cellsPerBlock));
    // With room for every cell, giving one back never allocates.
    m_freeCells.reserve(m_blocks.size() * m_cellsPerBlock);
    for (size_t cell = m_cellsPerBlock; cell-- > 0;)
        PoolGiveBack(m_blocks.back().get() + cell * m_cellSize);
}
