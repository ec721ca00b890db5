#pragma once

#include <array>
#include <cstdint>
#include <ctime>
#include <string>
#include <vector>

// What the local player has done since entering the world. Nothing of it is saved or sent.
class CPlayStats
{
public:
    // The first four name a RecordSet; the last two can only be reset.
    enum class Group
    {
        AllFights = 0,
        BasicAttacks = 1,
        Skills = 2,
        AutoHunting = 3,
        Items = 4,
        SkillTables = 5,
    };

    // Indices of what is kept for each side.
    static constexpr size_t kOwnSide = 0;
    static constexpr size_t kOtherSide = 1;

    // Skill values that are no skill's id.
    static constexpr int kBasicAttack = -1;
    static constexpr int kOverTime = -2;

    // The normal or the critical hits of one side. All is 0 before the first.
    struct Hits
    {
        int64_t damage = 0;
        int64_t count = 0;
        int32_t minimum = 0;
        int32_t maximum = 0;

        bool operator==(const Hits&) const = default;

        int32_t Average() const { return count ? static_cast<int32_t>(damage / count) : 0; }
    };

    struct Attacks
    {
        Hits normal;
        Hits critical;
        int64_t misses = 0;

        bool operator==(const Attacks&) const = default;

        int64_t Damage() const { return normal.damage + critical.damage; }
        int64_t HitCount() const { return normal.count + critical.count; }
        int64_t Attempts() const { return HitCount() + misses; }
        // In percent of the hits.
        float Share(const Hits& hits) const;
    };

    struct RecordSet
    {
        std::array<Attacks, 2> sides{};
        int64_t kills = 0;
        int64_t deaths = 0;
        int64_t money = 0;
        int64_t experience = 0;
        int64_t itemUses = 0;
        std::time_t start = 0;  // by the calendar
        int64_t startSecond = 0;
        std::string elapsedText{};

        bool operator==(const RecordSet&) const = default;
    };

    struct ItemTotals
    {
        int64_t money = 0;
        int64_t count = 0;
        int64_t startSecond = 0;
        std::string elapsedText{};
    };

    struct ItemGain
    {
        int32_t id = 0;
        int64_t count = 0;
    };

    struct SkillEntry
    {
        int32_t id = 0;  // or one of the two values above
        int64_t damagingHits = 0;
        int64_t zeroHits = 0;
        int64_t damage = 0;
    };

    // Starts out wholly reset.
    CPlayStats();
    CPlayStats(const CPlayStats&) = delete;
    CPlayStats& operator=(const CPlayStats&) = delete;
    ~CPlayStats();

    // Feeding

    void AddDamage(bool own, int skill, int damage, bool critical);
    // Kills by the local player, or else its deaths.
    void AddKill(bool own, int skill, int count = 1);
    // These three ignore a negative amount.
    void AddMoney(int64_t amount);
    void AddExp(int64_t amount);
    void AddUse(int count = 1);
    void AddItem(int itemId, int count);
    // Switching it on begins a new auto-hunting run.
    void SetRecording(bool on);
    void Tick();

    // Reading. What does not exist reads as all zero; the lists go by rising id.

    const RecordSet& GetRecord(Group group) const;
    const ItemTotals& GetItemTotals() const { return m_itemTotals; }
    size_t GetItemCount() const { return m_itemGains.size(); }
    ItemGain GetItemAt(size_t index) const;
    size_t GetSkillStatCount(size_t side) const;
    SkillEntry GetSkillStatAt(size_t side, size_t index) const;

    // The three sets of fights are only reset together.
    void ResetDay(Group group);

    static std::string FormatDuration(int64_t seconds);

private:
    RecordSet& Set(Group group) { return m_sets[static_cast<size_t>(group)]; }
    template <class Update>
    void UpdateRunningSets(const Update& update);
    template <class Update>
    void UpdateSetsOfSkill(int skill, const Update& update);

    std::array<RecordSet, 4> m_sets;
    ItemTotals m_itemTotals;
    std::vector<ItemGain> m_itemGains;
    std::array<std::vector<SkillEntry>, 2> m_skillTables;
    int64_t m_lastTickSecond = 0;
    bool m_recording = false;
};

inline CPlayStats* g_pPlayStats = nullptr;
