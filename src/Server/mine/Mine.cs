namespace Server;

/// <summary>
/// The account's hidden mine: how deep it is, and the pickaxes that are left. Pickaxes grow back over time. The device
/// digs and reports what it finds; the server limits that to what can have been there. Every answer contains the
/// current state, even a refusal, because the game takes over whatever it hears last.
/// </summary>
sealed class Mine : GrowingStock
{
    const string NoPickaxe = "INSUFFICIENT_PICKAXE",
        OtherFloor = "FLOOR_MISMATCH",
        OnlyDevelopers = "PERMISSION_DENIED",
        Wrong = "INVALID_ARGUMENT";
    const int Most = MineRules.MostPickaxes,
        SecondsForOne = MineRules.SecondsForPickaxe;

    public bool isOpen;

    /// <summary>
    /// How many floors are finished. It is also the index of the floor on which the player is digging.
    /// </summary>
    public int floors;
    public int pickaxes;

    /// <summary>Since when the next pickaxe has been growing, in milliseconds since 1970.</summary>
    public long comesSince;
    public int stonesFound;

    /// <summary>How many pickaxes were used; -1 in a mine that is older than this count.</summary>
    public long blows = -1;

    /// <summary>
    /// The first floor on which the player found everything twice, as a member; -1 if that never happened.
    /// </summary>
    public int doubleFrom = -1;

    protected override ref int Count => ref pickaxes;
    protected override ref long Since => ref comesSince;

    [Function("stoneHiddenMineGetState")]
    static HiddenMineStateResponse Get(Account account) =>
        account.Get<Mine>().isOpen ? Tell(account) : Describe(account, new() { pickaxes = Most }, new() { ok = true });

    /// <summary>
    /// Opens a new mine if the player has none. What the device reports about an earlier one is ignored.
    /// </summary>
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
        mine.Use(asked.amount, account.MsOf(asked.secondsAgo), account.NowMs, Most, SecondsForOne);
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
        mine.pickaxes = (int)Math.Min(Most, mine.pickaxes + (long)asked.amount);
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
        // Counts the skipped floors as dug.
        mine.blows += floors - mine.floors;
        mine.floors = floors;
        return Tell(account);
    }

    /// <summary>
    /// How much of an item the rocks down to the player's floor contained; 0 for anything that isn't found in rocks.
    /// </summary>
    public static long MostFound(Account account, string what)
    {
        foreach (ItemIDType item in (ReadOnlySpan<ItemIDType>)[ItemIDType.Grindstone, ItemIDType.StoneShard])
            if (what == Rewards.NameOf(item))
                return Of(account).SumOfFloors(floor => Table(account).SumDownTo(floor, item)) * MineRules.DropsOnFloor;
        return 0;
    }

    /// <summary>
    /// Counts a stone that the player has found; false if there can't have been one. Each floor has one stone, and its
    /// depth limits the rarity.
    /// </summary>
    public static bool TryFindStone(Account account, ItemRarity rarity)
    {
        Mine mine = Of(account);
        if (
            mine.stonesFound >= mine.SumOfFloors(StonesDownTo)
            || Table(account).GetRowForFloor(mine.floors).GetPercent(rarity) <= 0
        )
            return false;
        mine.stonesFound++;
        return true;
    }

    /// <summary>
    /// The largest number of floors that can have been dug, since each floor takes at least one pickaxe. The pickaxes
    /// that are left are included, because a device may report a floor before it reports the pickaxes used for it.
    /// </summary>
    long FloorsDug => blows + pickaxes;

    /// <summary>
    /// Adds up something over all floors that were dug. From the floor on which the player became a member, everything
    /// counts twice, even after the membership has ended: what was found then may be reported later.
    /// </summary>
    /// <param name="downTo">The sum from the first floor down to the given one, which is counted from 0.</param>
    long SumOfFloors(Func<int, long> downTo) => SumOfFloors(downTo, (int)Math.Min(floors, FloorsDug - 1));

    long SumOfFloors(Func<int, long> downTo, int last) =>
        doubleFrom < 0 ? downTo(last) : 2 * downTo(last) - downTo(doubleFrom - 1);

    static long StonesDownTo(int floor) => floor + 1;

    static HiddenMineRewardTable Table(Account account) =>
        account.Content.Get<StoneSettings>(StoneSettings.ResourceName).HiddenMineRewards;

    static Mine Of(Account account)
    {
        Mine mine = account.Get<Mine>();
        if (!mine.isOpen)
        {
            mine.isOpen = true;
            mine.pickaxes = Most;
            mine.comesSince = mine.fullSince = account.NowMs;
            mine.blows = 0;
        }
        // This mine is older than the count of pickaxes. A device may still report all that was dug there.
        if (mine.blows < 0)
        {
            mine.blows = mine.floors + Most;
            mine.doubleFrom = Memberships.EndOf(account, Membership.Mining) > 0 ? 0 : -1;
        }
        if (mine.doubleFrom < 0 && Memberships.EndOf(account, Membership.Mining) > 0)
            mine.doubleFrom = mine.floors;
        account.BringBack(ref mine.comesSince, mine);
        account.BringBack(ref mine.fullSince, mine);
        mine.Grow(account.NowMs, Most, SecondsForOne);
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
        first.maxGoldenPickaxe = Most;
        first.regenIntervalSeconds = SecondsForOne;
        first.goldenPickaxeRegenTimer =
            mine.pickaxes >= Most ? 0 : (int)((mine.comesSince + SecondsForOne * 1000L - account.NowMs + 999) / 1000);
        first.lastSaveTimeTicks = account.Now.UtcTicks;
        first.seeded = mine.isOpen;
        first.stoneFound = mine.stonesFound >= mine.SumOfFloors(StonesDownTo, mine.floors);
        return first;
    }
}
