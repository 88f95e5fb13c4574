namespace Server;

/// <summary>
/// How deep the account has dug in the hidden mine, and what it has to dig with. Pickaxes come back by themselves. Each answer tells
/// how things stand, also a refusal and a repeated wish: the game takes over what it hears last.
/// </summary>
sealed class Mine
{
    const string NoPickaxe = "INSUFFICIENT_PICKAXE", OtherFloor = "FLOOR_MISMATCH", OnlyDevelopers = "PERMISSION_DENIED", Wrong = "INVALID_ARGUMENT";
    const long MsForPickaxe = MineRules.SecondsForPickaxe * 1000L;

    public bool isOpen;
    /// <summary>Those that are done.</summary>
    public int floors;
    public int pickaxes;
    /// <summary>When the next pickaxe began to come; in milliseconds since 1970.</summary>
    public long comesSince;
    public int stonesFound;

    [Function("stoneHiddenMineGetState")]
    static HiddenMineStateResponse Get(Account account) => account.Get<Mine>().isOpen ? Tell(account)
        : new() { ok = true, goldenPickaxe = MineRules.MostPickaxes, maxGoldenPickaxe = MineRules.MostPickaxes, regenIntervalSeconds = MineRules.SecondsForPickaxe, lastSaveTimeTicks = account.Now.UtcTicks };

    /// <summary>Whoever has no mine gets a new one. What his device says of it is no reason to give it.</summary>
    [Function("stoneHiddenMineSeedIfEmpty", Again = nameof(TellNow))]
    static HiddenMineStateResponse Seed(Account account, HiddenMineSeedIfEmptyRequest asked) => Tell(account);

    [Function("stoneHiddenMineSpendPickaxe", Again = nameof(TellNow))]
    static HiddenMineStateResponse Dig(Account account, HiddenMineSpendPickaxeRequest asked)
    {
        Mine mine = Of(account);
        if (asked.amount < 1) return Tell(account, Wrong);
        if (asked.amount > mine.pickaxes) return Tell(account, NoPickaxe);
        mine.pickaxes -= asked.amount;
        return Tell(account);
    }

    [Function("stoneHiddenMineClearFloor", Again = nameof(TellNow))]
    static HiddenMineStateResponse Clear(Account account, HiddenMineClearFloorRequest asked)
    {
        Mine mine = Of(account);
        if (asked.expectedFloor != mine.floors) return Tell(account, OtherFloor);
        mine.floors++;
        Memberships.ReachMineFloor(account, mine.floors + 1);
        return Tell(account);
    }

    [Function("stoneHiddenMineGrantPickaxe", Again = nameof(TellNow))]
    static HiddenMineStateResponse Grant(Account account, HiddenMineGrantPickaxeRequest asked)
    {
        if (!account.IsDeveloper) return Tell(account, OnlyDevelopers);
        if (asked.amount < 1) return Tell(account, Wrong);
        Mine mine = Of(account);
        mine.pickaxes = (int)Math.Min(MineRules.MostPickaxes, mine.pickaxes + (long)asked.amount);
        return Tell(account);
    }

    [Function("stoneHiddenMineAdvanceFloor", Again = nameof(TellNow))]
    static HiddenMineStateResponse Advance(Account account, HiddenMineAdvanceFloorRequest asked)
    {
        if (!account.IsDeveloper) return Tell(account, OnlyDevelopers);
        if (asked.amount < 1) return Tell(account, Wrong);
        Mine mine = Of(account);
        mine.floors = (int)Math.Min(int.MaxValue - 1, mine.floors + (long)asked.amount);
        return Tell(account);
    }

    /// <summary>So much lay in all rocks down to the floor that he is on; 0 for what no rock holds.</summary>
    public static long MostFound(Account account, string what)
    {
        ItemIDType? item = what == Rewards.NameOf(ItemIDType.Grindstone) ? ItemIDType.Grindstone : what == Rewards.NameOf(ItemIDType.StoneShard) ? ItemIDType.StoneShard : null;
        return item is { } found ? Table(account).SumDownTo(Of(account).floors, found) * MineRules.DropsOnFloor * Times(account) : 0;
    }

    /// <summary>Each floor holds one, of a kind that it can bring.</summary>
    public static bool TryFindStone(Account account, ItemRarity rarity)
    {
        Mine mine = Of(account);
        if (mine.stonesFound >= (mine.floors + 1L) * Times(account) || Table(account).GetRowForFloor(mine.floors).GetPercent(rarity) <= 0) return false;
        mine.stonesFound++;
        return true;
    }

    static HiddenMineRewardTable Table(Account account) => account.Content.Get<StoneSettings>(StoneSettings.ResourceName).HiddenMineRewards;

    /// <summary>A member finds everything twice. What he found as one may be told after its end.</summary>
    static int Times(Account account) => Memberships.EndOf(account, Membership.Mining) > 0 ? 2 : 1;

    static Mine Of(Account account)
    {
        Mine mine = account.Get<Mine>();
        if (!mine.isOpen) (mine.isOpen, mine.pickaxes, mine.comesSince) = (true, MineRules.MostPickaxes, account.NowMs);
        long come = Math.Max(0, account.NowMs - mine.comesSince) / MsForPickaxe;
        if (mine.pickaxes + come >= MineRules.MostPickaxes) (mine.pickaxes, mine.comesSince) = (Math.Max(mine.pickaxes, MineRules.MostPickaxes), account.NowMs);
        else (mine.pickaxes, mine.comesSince) = (mine.pickaxes + (int)come, mine.comesSince + come * MsForPickaxe);
        return mine;
    }

    static HiddenMineStateResponse Tell(Account account, string error = "") => TellNow(account, new() { ok = error.Length == 0, error = error });

    static HiddenMineStateResponse TellNow(Account account, HiddenMineStateResponse first)
    {
        Mine mine = Of(account);
        (first.floorProgress, first.goldenPickaxe, first.maxGoldenPickaxe, first.regenIntervalSeconds) = (mine.floors, mine.pickaxes, MineRules.MostPickaxes, MineRules.SecondsForPickaxe);
        first.goldenPickaxeRegenTimer = mine.pickaxes >= MineRules.MostPickaxes ? 0 : (int)((mine.comesSince + MsForPickaxe - account.NowMs + 999) / 1000);
        (first.lastSaveTimeTicks, first.seeded) = (account.Now.UtcTicks, true);
        return first;
    }
}
