-- Three wolves, then two pelts for the smith.
function msinfo_1()
    group("Quests")
    title("Wolves at the bridge")
    scenario(getstring(1))
    requestkill(getstring(2), 3, 1)
    requestitem(4001, 2)
    -- One of these two, and the rest in any case.
    rewarditem(1, 3001, 5)
    rewarditem(1, 3002, 5)
    rewardgold(2, 500)
    rewardexp(2, 200)
end
