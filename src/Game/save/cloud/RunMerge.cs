using System.Globalization;
using System.Security.Cryptography;
using System.Text;

/// <summary>
/// Compares and merges the runs of two devices. The run of the other device replaces the one here, but between two
/// camps the preparations for the next run are kept.
/// </summary>
static class RunMerge
{
    /// <summary>
    /// Fields that were added to these records later, as JSON writes them while they are empty. Hashes leave them out,
    /// so that the mark of an earlier version still fits the same camp. Each new field belongs here, too.
    /// </summary>
    static readonly IReadOnlyList<string> _newerFields =
    [
        $"\"{nameof(ProgressSave.paidCampPriorityBlessItemIds)}\":[],",
        $",\"{nameof(PlayerSave.isPassiveReviveUsed)}\":false",
        $",\"{nameof(PlayerSave.maxHpBonus)}\":0",
        $",\"{nameof(PlayerSave.lostBlessings)}\":0",
    ];

    /// <summary>Adds the preparations for the next run in one save to those in another.</summary>
    /// <param name="keepsBought">False when the other save has had the bought goods, and may have used them up.</param>
    public static void KeepPrepared(ActiveRunData from, ActiveRunData to, bool keepsBought = true)
    {
        // Things that were found in a run don't belong into another one.
        if (from.runInProgress || to.runInProgress)
            return;
        if (keepsBought)
            KeepBought(from.inventory, to.inventory);
        SavedBoards.KeepCamp(from.player, to.player);
        KeepCamp(from.progress, to.progress);
        KeepWaiting(from.progress, to.progress, keepsBought);
    }

    /// <summary>
    /// Whether the first of two states of a run is the newer one. Neither floors nor seconds ever go back in a run.
    /// </summary>
    public static bool IsFurther(ActiveRunData one, ActiveRunData other) =>
        (Floor(one), one.runtimePlaySeconds).CompareTo((Floor(other), other.runtimePlaySeconds)) > 0;

    public static bool IsSame(ActiveRunData one, ActiveRunData other) =>
        one is { runInProgress: true, runId.Length: > 0 } && other.runInProgress && one.runId == other.runId;

    /// <summary>A text that changes when the run is played on, or when another one is prepared in the camp.</summary>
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
    /// Whether a normal run could still go on after a break at that place, as <see cref="Describe"/> tells it.
    /// </summary>
    public static bool MayGoOn(string place) =>
        int.Parse(place.Split('/')[^1], CultureInfo.InvariantCulture) < Continues.LimitOf(GameModeType.Normal);

    /// <summary>
    /// A text that changes when something is bought for the next run, or when a run begins. The rest of the camp isn't
    /// in it, since that changes while the camp is built.
    /// </summary>
    /// <param name="runs">How many runs the player has begun.</param>
    public static string DescribeBought(ActiveRunData run, int runs)
    {
        var bought = new RunInventory();
        KeepBought(run.inventory, bought);
        return string.Join('/', [runs, Hash(bought), .. run.progress.paidCampPriorityBlessItemIds]);
    }

    /// <summary>
    /// Whether the player has bought nothing since the last copy, as a text of <see cref="DescribeBought"/> tells. A
    /// blessing that was laid since then is no purchase, and neither are goods that were used up in the copied run.
    /// </summary>
    /// <param name="hasRunThere">
    /// Whether another run has begun on the other machine since then. What that one holds was bought after it.
    /// </param>
    public static bool IsNothingNew(CopiedRun copied, string now, bool hasRunThere)
    {
        const int RunsAndGoods = 2;
        string[] known = copied.Bought.Split('/'),
            bought = now.Split('/');
        // In a copied camp only stones of resonance are used up, and they must not come back from the other machine.
        bool hadRun = hasRunThere || copied.Place.Contains('/'),
            isUsedUp = hadRun && known[0] == bought[0] && bought[1] == Hash(new RunInventory());
        return (isUsedUp || known.Take(RunsAndGoods).SequenceEqual(bought.Take(RunsAndGoods)))
            && !bought.Skip(RunsAndGoods).Except(known.Skip(RunsAndGoods)).Any();
    }

    static string Hash(object record)
    {
        string json = new WireJson().Write(record);
        foreach (string empty in _newerFields)
            json = json.Replace(empty, "", StringComparison.Ordinal);
        return Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(json)).AsSpan(0, 8));
    }

    static int Floor(ActiveRunData run) => run.progress.currentFloorInStage;

    /// <summary>
    /// Copies what was bought in the karma shop for the next run, except the shield of this session.
    /// </summary>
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
            to.campRunStartCursedSlots3x3 = SavedBoards.Small(from.campRunStartCursedSlots3x3);
            to.campRunStartCursedSlots4x4 = SavedBoards.Large(from.campRunStartCursedSlots4x4);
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

    /// <summary>Copies the blessings that the statue offers first, and with them those that were paid for.</summary>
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
