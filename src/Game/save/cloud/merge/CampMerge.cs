/// <summary>
/// Says what stays when the run of another device replaces the one here: between two camps, the preparations for the
/// next run.
/// </summary>
/// <remarks>
/// <see cref="CopiedPlace"/> and <see cref="BoughtGoods"/> make their fingerprints of what is copied here, and saves
/// keep those. So only a new field of the save may be added: an old one would change each fingerprint, and what was
/// used up on another device would come back.
/// </remarks>
static class CampMerge
{
    /// <summary>Adds the preparations for the next run in one save to those in another.</summary>
    /// <param name="camp">Says which of them are brought along; null for all.</param>
    public static void KeepPrepared(ActiveRunData from, ActiveRunData to, CampFacts? camp = null)
    {
        // Things that were found in a run don't belong into another one.
        if (from.runInProgress || to.runInProgress)
            return;
        if (camp?.BringsGoods ?? true)
            KeepBought(from.inventory, to.inventory);
        if (camp?.BringsBoard ?? true)
            SavedBoards.KeepCamp(from, to);
        KeepCamp(from.progress, to.progress);
        KeepWaiting(from.progress, to.progress, keepsPaid: camp?.BringsBlessings ?? true);
    }

    /// <summary>
    /// Copies what was bought in the karma shop for the next run, except the shield of this session.
    /// </summary>
    public static void KeepBought(RunInventory from, RunInventory to)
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
    static void KeepWaiting(ProgressSave from, ProgressSave to, bool keepsPaid)
    {
        List<int> paid = from.paidCampPriorityBlessItemIds;
        if (to.pendingCampPriorityBlessItemIds.Count == 0)
            to.pendingCampPriorityBlessItemIds = [.. from.pendingCampPriorityBlessItemIds.Except(paid)];
        if (keepsPaid)
            KeepPaid(from, to);
    }

    public static void KeepPaid(ProgressSave from, ProgressSave to)
    {
        List<int> paid = from.paidCampPriorityBlessItemIds;
        to.pendingCampPriorityBlessItemIds = [.. to.pendingCampPriorityBlessItemIds.Union(paid)];
        to.paidCampPriorityBlessItemIds = [.. to.paidCampPriorityBlessItemIds.Union(paid)];
    }
}
