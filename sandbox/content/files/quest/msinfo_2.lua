-- Two snow wolves, then two pelts for the woodcutter himself.
function msinfo_2()
    group("Quests")
    title("White wolves by the pond")
    scenario(getstring(3))
    requestkill(getstring(4), 2, 1)
    requestitem(4001, 2)
    -- One of these two, and the rest in any case.
    rewarditem(1, 3001, 5)
    rewarditem(1, 3002, 5)
    rewardgold(2, 500)
    rewardexp(2, 200)
end
