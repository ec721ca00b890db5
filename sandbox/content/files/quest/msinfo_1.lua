-- Three wolves, then two pelts for the smith.
function msinfo_1()
    group("Willow Valley")
    title("Wolves at the bridge")
    scenario(getstring(1))
    requestkill(getstring(2), 3, 1)
    requestitem(4001, 2)
    rewardgold(0, 500)
    rewardexp(0, 200)
    rewarditem(1, 3001, 5)
    rewarditem(1, 3002, 5)
end
