namespace Server;

/// <summary>
/// How deep the account has dug in the hidden mine, and what it has to dig with. Pickaxes come back by themselves. Each
/// answer tells how things stand, also a refusal and a repeated wish: the game takes over what it hears last.
/// </summary>
sealed class Mine
{
    const string NoPickaxe = "INSUFFICIENT_PICKAXE",
        OtherFloor = "FLOOR_MISMATCH",
        OnlyDevelopers = "PERMISSION_DENIED",
        Wrong = "INVALID_ARGUMENT";
    const long MsForPickaxe = MineRules.SecondsForPickaxe * 1000L;

    public bool isOpen;

    /// <summary>The floors that are done.</summary>
    public int floors;
    public int pickaxes;

    /// <summary>When the next pickaxe began to come; in milliseconds since 1970.</summary>
    public long comesSince;
    public int stonesFound;

    /// <summary>Pickaxes that were spent; -1 in a mine of before they were counted.</summary>
    public long blows = -1;

    /// <summary>
    /// The floor on which the player found everything twice for the first time; -1 while he never did.
    /// </summary>
    public int doubleFrom = -1;

    [Function("stoneHiddenMineGetState")]
    static HiddenMineStateResponse Get(Account account) =>
        account.Get<Mine>().isOpen
            ? Tell(account)
            : Describe(account, new() { pickaxes = MineRules.MostPickaxes }, new() { ok = true });

    /// <summary>Gives a new mine to whoever has none. What his device says of it is no reason to give more.</summary>
    [Function("stoneHiddenMineSeedIfEmpty", Again = nameof(TellNow))]
    static HiddenMineStateResponse Seed(Account account, HiddenMineSeedIfEmptyRequest asked) => Tell(account);

    [Function("stoneHiddenMineSpendPickaxe", Again = nameof(TellNow))]
    static HiddenMineStateResponse Dig(Account account, HiddenMineSpendPickaxeRequest asked)
    {
        Mine mine = Of(account);
        if (asked.amount < 1)
            return Tell(account, Wrong);
        if (asked.amount > mine.pickaxes)
            return Tell(account, NoPickaxe);
        mine.pickaxes -= asked.amount;
        mine.blows += asked.amount;
        return Tell(account);
    }

    [Function("stoneHiddenMineClearFloor", Again = nameof(TellNow))]
    static HiddenMineStateResponse Clear(Account account, HiddenMineClearFloorRequest asked)
    {
        Mine mine = Of(account);
        if (asked.expectedFloor != mine.floors)
            return Tell(account, OtherFloor);
        if (mine.floors >= mine.FloorsDug)
            return Tell(account, NoPickaxe);
        mine.floors++;
        Memberships.ReachMineFloor(account, mine.floors + 1);
        return Tell(account);
    }

    [Function("stoneHiddenMineGrantPickaxe", Again = nameof(TellNow))]
    static HiddenMineStateResponse Grant(Account account, HiddenMineGrantPickaxeRequest asked)
    {
        if (!account.IsDeveloper)
            return Tell(account, OnlyDevelopers);
        if (asked.amount < 1)
            return Tell(account, Wrong);
        Mine mine = Of(account);
        mine.pickaxes = (int)Math.Min(MineRules.MostPickaxes, mine.pickaxes + (long)asked.amount);
        return Tell(account);
    }

    [Function("stoneHiddenMineAdvanceFloor", Again = nameof(TellNow))]
    static HiddenMineStateResponse Advance(Account account, HiddenMineAdvanceFloorRequest asked)
    {
        if (!account.IsDeveloper)
            return Tell(account, OnlyDevelopers);
        if (asked.amount < 1)
            return Tell(account, Wrong);
        Mine mine = Of(account);
        int floors = (int)Math.Min(int.MaxValue - 1, mine.floors + (long)asked.amount);
        // The floors count as if the player had dug there.
        mine.blows += floors - mine.floors;
        mine.floors = floors;
        return Tell(account);
    }

    /// <summary>How much lay in all rocks down to the player's floor; 0 for what no rock holds.</summary>
    public static long MostFound(Account account, string what)
    {
        foreach (ItemIDType item in (ReadOnlySpan<ItemIDType>)[ItemIDType.Grindstone, ItemIDType.StoneShard])
            if (what == Rewards.NameOf(item))
                return Of(account).SumOfFloors(floor => Table(account).SumDownTo(floor, item)) * MineRules.DropsOnFloor;
        return 0;
    }

    /// <summary>Counts a stone that was found. Each floor holds one, of a kind that it can bring.</summary>
    public static bool TryFindStone(Account account, ItemRarity rarity)
    {
        Mine mine = Of(account);
        if (
            mine.stonesFound >= mine.SumOfFloors(static floor => floor + 1)
            || Table(account).GetRowForFloor(mine.floors).GetPercent(rarity) <= 0
        )
            return false;
        mine.stonesFound++;
        return true;
    }

    /// <summary>
    /// The most floors that can have been dug: each takes a rock, and each rock that isn't blown up a pickaxe. The
    /// pickaxes that are left count too, since a device may tell of a floor before it tells of its blows.
    /// </summary>
    long FloorsDug => blows + pickaxes;

    /// <summary>
    /// The sum of all floors that were dug. A member finds everything twice, and what he found as one may be told after
    /// its end.
    /// </summary>
    /// <param name="downTo">What there is once, from the first floor down to one that is counted from 0.</param>
    long SumOfFloors(Func<int, long> downTo)
    {
        long once = downTo((int)Math.Min(floors, FloorsDug - 1));
        return doubleFrom < 0 ? once : 2 * once - downTo(doubleFrom - 1);
    }

    static HiddenMineRewardTable Table(Account account) =>
        account.Content.Get<StoneSettings>(StoneSettings.ResourceName).HiddenMineRewards;

    static Mine Of(Account account)
    {
        Mine mine = account.Get<Mine>();
        if (!mine.isOpen)
        {
            mine.isOpen = true;
            mine.pickaxes = MineRules.MostPickaxes;
            mine.comesSince = account.NowMs;
            mine.blows = 0;
        }
        // In a mine of before the blows were counted, a device may still tell all that it has dug.
        if (mine.blows < 0)
        {
            mine.blows = mine.floors + MineRules.MostPickaxes;
            mine.doubleFrom = Memberships.EndOf(account, Membership.Mining) > 0 ? 0 : -1;
        }
        if (mine.doubleFrom < 0 && Memberships.EndOf(account, Membership.Mining) > 0)
            mine.doubleFrom = mine.floors;
        account.BringBack(ref mine.comesSince, mine);
        long come = (account.NowMs - mine.comesSince) / MsForPickaxe;
        if (mine.pickaxes + come >= MineRules.MostPickaxes)
        {
            mine.pickaxes = MineRules.MostPickaxes;
            mine.comesSince = account.NowMs;
        }
        else
        {
            mine.pickaxes += (int)come;
            mine.comesSince += come * MsForPickaxe;
        }
        return mine;
    }

    static HiddenMineStateResponse Tell(Account account, string error = "") =>
        TellNow(account, new() { ok = error.Length == 0, error = error });

    static HiddenMineStateResponse TellNow(Account account, HiddenMineStateResponse first) =>
        Describe(account, Of(account), first);

    static HiddenMineStateResponse Describe(Account account, Mine mine, HiddenMineStateResponse first)
    {
        first.floorProgress = mine.floors;
        first.goldenPickaxe = mine.pickaxes;
        first.maxGoldenPickaxe = MineRules.MostPickaxes;
        first.regenIntervalSeconds = MineRules.SecondsForPickaxe;
        first.goldenPickaxeRegenTimer =
            mine.pickaxes >= MineRules.MostPickaxes
                ? 0
                : (int)((mine.comesSince + MsForPickaxe - account.NowMs + 999) / 1000);
        first.lastSaveTimeTicks = account.Now.UtcTicks;
        first.seeded = mine.isOpen;
        return first;
    }
}
