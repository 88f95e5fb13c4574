using System.Globalization;
using System.Security.Cryptography;
using System.Text;

/// <summary>
/// The run of another device takes the place of the one here. From camp to camp, what was prepared for the next run
/// stays.
/// </summary>
static class RunMerge
{
    /// <summary>
    /// Marks of earlier versions know no such fields, and must still fit a camp where they hold nothing. A new field
    /// comes here too.
    /// </summary>
    static readonly IReadOnlyList<string> _later =
    [
        $"\"{nameof(ProgressSave.paidCampPriorityBlessItemIds)}\":[],",
        $",\"{nameof(PlayerSave.isPassiveReviveUsed)}\":false",
        $",\"{nameof(PlayerSave.maxHpBonus)}\":0",
        $",\"{nameof(PlayerSave.lostBlessings)}\":0",
    ];

    public static void KeepPrepared(ActiveRunData from, ActiveRunData to, bool keepsBought = true)
    {
        // What was found in one run has no place in another.
        if (from.runInProgress || to.runInProgress)
            return;
        if (keepsBought)
            KeepBought(from.inventory, to.inventory);
        SavedBoards.KeepCamp(from.player, to.player);
        KeepCamp(from.progress, to.progress);
        KeepWaiting(from.progress, to.progress, keepsBought);
    }

    /// <summary>
    /// The same run on two machines goes on where it came further. Neither floors nor seconds ever go back in a run, so
    /// that is where it was played last.
    /// </summary>
    public static bool IsFurther(ActiveRunData one, ActiveRunData other) =>
        (Floor(one), one.runtimePlaySeconds).CompareTo((Floor(other), other.runtimePlaySeconds)) > 0;

    public static bool IsSame(ActiveRunData one, ActiveRunData other) =>
        one is { runInProgress: true, runId.Length: > 0 } && other.runInProgress && one.runId == other.runId;

    /// <summary>
    /// A text that stays the same for as long as nobody plays the run, or prepares another one in the camp.
    /// </summary>
    public static string Describe(ActiveRunData run)
    {
        if (run.runInProgress)
            return string.Create(
                CultureInfo.InvariantCulture,
                $"{run.runId}/{Floor(run)}/{run.runtimePlaySeconds}/{Continues.Used(run)}"
            );
        var prepared = new ActiveRunData();
        KeepPrepared(run, prepared);
        return Hash(prepared);
    }

    /// <summary>
    /// A text that stays the same for as long as nobody buys anything for the next run, or begins one. The camp itself
    /// changes while it is built.
    /// </summary>
    /// <param name="runs">How many he has begun.</param>
    public static string DescribeBought(ActiveRunData run, int runs)
    {
        var bought = new RunInventory();
        KeepBought(run.inventory, bought);
        return string.Join('/', [runs, Hash(bought), .. run.progress.paidCampPriorityBlessItemIds]);
    }

    /// <summary>Both as they are described above. A blessing that was laid since then is no purchase.</summary>
    public static bool IsNothingNew(string before, string now)
    {
        const int RunsAndGoods = 2;
        string[] known = before.Split('/'),
            bought = now.Split('/');
        return known.Take(RunsAndGoods).SequenceEqual(bought.Take(RunsAndGoods))
            && !bought.Skip(RunsAndGoods).Except(known.Skip(RunsAndGoods)).Any();
    }

    static string Hash(object record)
    {
        string json = new WireJson().Write(record);
        foreach (string nothing in _later)
            json = json.Replace(nothing, "", StringComparison.Ordinal);
        return Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(json)).AsSpan(0, 8));
    }

    static int Floor(ActiveRunData run) => run.progress.currentFloorInStage;

    /// <summary>In the karma shop, for the next run. The shield of this session goes.</summary>
    static void KeepBought(RunInventory from, RunInventory to)
    {
        to.karmaShopGrantGold = from.karmaShopGrantGold;
        to.karmaShopGrantKeys = from.karmaShopGrantKeys;
        to.karmaShopGrantPickaxes = from.karmaShopGrantPickaxes;
        to.karmaShopPermHp = from.karmaShopPermHp;
        to.karmaShopPermAttack = from.karmaShopPermAttack;
        to.karmaShopPermDefence = from.karmaShopPermDefence;
        to.karmaShopPermCritRate = from.karmaShopPermCritRate;
        to.karmaShopPermCritDamage = from.karmaShopPermCritDamage;
        to.karmaShopPermMoveSpeed = from.karmaShopPermMoveSpeed;
        to.karmaShopPermAttackSpeed = from.karmaShopPermAttackSpeed;
        to.karmaShopPermCooldown = from.karmaShopPermCooldown;
        to.karmaShopPermRange = from.karmaShopPermRange;
        to.karmaShopPermChargeTime = from.karmaShopPermChargeTime;
        to.karmaShopPermDamageReductionRate = from.karmaShopPermDamageReductionRate;
        to.karmaShopPermCurseCount = from.karmaShopPermCurseCount;
        to.karmaShopPermShield = from.karmaShopPermShield;
        to.karmaShopPendingResonanceStones = from.karmaShopPendingResonanceStones;
        to.karmaShopPendingCurseRemovals = from.karmaShopPendingCurseRemovals;
        to.karmaShopSessionCursesRemovedCount = from.karmaShopSessionCursesRemovedCount;
    }

    static void KeepCamp(ProgressSave from, ProgressSave to)
    {
        if (to.campBlessSeed == 0)
            to.campBlessSeed = from.campBlessSeed;
        if (from.campRunStartBlessSeed != 0 && to.campRunStartBlessSeed == 0)
        {
            to.campRunStartBlessSeed = from.campRunStartBlessSeed;
            if (from.campRunStartCursedSlots3x3.Length == BoardSize.SmallSlots)
                to.campRunStartCursedSlots3x3 = [.. from.campRunStartCursedSlots3x3];
            if (from.campRunStartCursedSlots4x4.Length == BoardSize.LargeSlots)
                to.campRunStartCursedSlots4x4 = [.. from.campRunStartCursedSlots4x4];
            to.campRunStartBingoSize = BoardSize.Of(from.campRunStartBingoSize);
        }
        to.campCurseRevealShownThisCycle |=
            from.campCurseRevealShownThisCycle
            && from.campRunStartBlessSeed != 0
            && from.campRunStartBlessSeed == to.campRunStartBlessSeed;
        to.campReturnedFromDungeonThisRun |= from.campReturnedFromDungeonThisRun;
        if (from.pendingNormalRunCampBlessing is { } chosen && to.pendingNormalRunCampBlessing is null)
        {
            to.pendingNormalRunCampBlessing = BlessSaveDataUtility.CloneList([chosen])[0];
            to.pendingNormalRunCampBlessingBoardSize = BoardSize.Of(from.pendingNormalRunCampBlessingBoardSize);
            to.pendingNormalRunCampBlessingQueue = BlessSaveDataUtility.CloneList(
                from.pendingNormalRunCampBlessingQueue
            );
        }
        if (to.pendingCampBossBlessingUnlockNotificationItemIds.Count == 0)
            to.pendingCampBossBlessingUnlockNotificationItemIds =
            [
                .. from.pendingCampBossBlessingUnlockNotificationItemIds,
            ];
    }

    /// <summary>Blessings that the statue offers first. What was paid for waits there as well.</summary>
    static void KeepWaiting(ProgressSave from, ProgressSave to, bool keepsBought)
    {
        List<int> paid = from.paidCampPriorityBlessItemIds;
        if (to.pendingCampPriorityBlessItemIds.Count == 0)
            to.pendingCampPriorityBlessItemIds = [.. from.pendingCampPriorityBlessItemIds.Except(paid)];
        if (!keepsBought)
            return;
        to.pendingCampPriorityBlessItemIds = [.. to.pendingCampPriorityBlessItemIds.Union(paid)];
        to.paidCampPriorityBlessItemIds = [.. to.paidCampPriorityBlessItemIds.Union(paid)];
    }
}
