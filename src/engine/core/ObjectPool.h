#pragma once

#include <cstddef>
#include <memory>
#include <vector>

// Hands out cells of one size from blocks that it never gives back. The cell that was returned last
// is the next one taken.
class ObjectPool
{
public:
    static constexpr size_t kAlignment = 16;

    ObjectPool(size_t cellSize, size_t cellsPerBlock);
    ~ObjectPool();

    void* PoolTake();
    // Null is ignored.
    void PoolGiveBack(void* cell);

    size_t GetBlockCount() const { return m_blocks.size(); }

private:
    void AddBlock();

    std::vector<std::unique_ptr<std::byte[]>> m_blocks;
    std::vector<void*> m_freeCells;
    size_t m_cellSize;
    size_t m_cellsPerBlock;
};

// Makes `new` and `delete` of T, and so std::make_unique<T>, use a pool of T's own:
//
//     class CJ8CPart : public CJ8FileObject, public Pooled<CJ8CPart, 50>
template <class T, size_t CellsPerBlock>
class Pooled
{
public:
    static ObjectPool& Pool()
    {
        static_assert(alignof(T) <= ObjectPool::kAlignment);
        // Never destroyed: a static cache may still hold pooled objects when the program exits.
        static ObjectPool& pool = *new ObjectPool(sizeof(T), CellsPerBlock);
        return pool;
    }

    // A larger class derived from T does not fit a cell and comes from the heap.
    static void* operator new(size_t size)
    {
        return size == sizeof(T) ? Pool().PoolTake() : ::operator new(size);
    }

    static void operator delete(void* object, size_t size)
    {
        if (size == sizeof(T))
            Pool().PoolGiveBack(object);
        else
            ::operator delete(object);
    }
};
