/// <summary>Newly unlocked blessings, which the altar of the camp offers before all others.</summary>
public sealed class CampPriorities(SaveLoadDataManager save)
{
    /// <summary>There is one more blessing of a boss to tell about, perhaps long after the boss fell.</summary>
    public event Action? Won;

    public IReadOnlyList<int> Waiting => save.Progress.pendingCampPriorityBlessItemIds;

    /// <summary>
    /// What Hazel has sold, the last one first. Each waits until it was laid, whatever is laid before.
    /// </summary>
    public IEnumerable<int> Paid => save.Progress.paidCampPriorityBlessItemIds.AsEnumerable().Reverse();

    /// <summary>Won from bosses that nobody has told about yet, the first one first.</summary>
    public IReadOnlyList<int> Untold => save.Progress.pendingCampBossBlessingUnlockNotificationItemIds;

    /// <summary>Adds blessings that bosses have left.</summary>
    public void Add(IReadOnlyCollection<int> itemIds)
    {
        List<int> won = [.. itemIds.Where(BossBlessingCatalog.IsBossBlessing)];
        if (won.Count == 0)
            return;
        foreach (int itemId in won)
            save.TryRecordBossBlessingUnlock(itemId);
        save.Progress.pendingCampPriorityBlessItemIds.AddRange(won.Except(Waiting));
        save.Progress.pendingCampBossBlessingUnlockNotificationItemIds.AddRange(won.Except(Untold));
        Keep();
        Won?.Invoke();
    }

    /// <summary>A blessing was opened for good. Whoever calls this saves it.</summary>
    public void AddOpened(int itemId)
    {
        if (!Waiting.Contains(itemId))
            save.Progress.pendingCampPriorityBlessItemIds.Add(itemId);
    }

    /// <summary>As <see cref="AddOpened"/>, for a blessing that was opened with karma.</summary>
    public void AddPaid(int itemId)
    {
        AddOpened(itemId);
        save.Progress.paidCampPriorityBlessItemIds.Add(itemId);
    }

    public void MarkTold(int itemId)
    {
        if (save.Progress.pendingCampBossBlessingUnlockNotificationItemIds.Remove(itemId))
            Keep();
    }

    /// <summary>A blessing of a boss was laid: the others go on waiting.</summary>
    public void ConsumeOfBoss(int itemId)
    {
        if (BossBlessingCatalog.IsBossBlessing(itemId) && save.Progress.pendingCampPriorityBlessItemIds.Remove(itemId))
            Keep();
    }

    /// <summary>
    /// A blessing was laid. Of the others only those wait on that were paid for, and what bosses have left until it was
    /// in a run.
    /// </summary>
    public void Consume(int laid)
    {
        List<int> paid = save.Progress.paidCampPriorityBlessItemIds;
        paid.Remove(laid);
        if (
            save.Progress.pendingCampPriorityBlessItemIds.RemoveAll(itemId =>
                BossBlessingCatalog.IsBossBlessing(itemId)
                    ? save.Local.bossBlessingRewardsCarriedIntoRun.Contains(itemId)
                    : !paid.Contains(itemId)
            ) > 0
        )
            Keep();
    }

    /// <summary>
    /// A blessing was laid that may come from anywhere, and the others go on waiting. Whoever calls this saves.
    /// </summary>
    public void ConsumePaid(int laid)
    {
        if (save.Progress.paidCampPriorityBlessItemIds.Remove(laid))
            save.Progress.pendingCampPriorityBlessItemIds.Remove(laid);
    }

    /// <summary>
    /// Bosses' blessings that lie on the board of a run have been brought there, and wait no more. Whoever calls this
    /// saves.
    /// </summary>
    public void RecordCarried()
    {
        if (
            !save.ActiveRun.runInProgress
            || save.CurrentGameMode != GameModeType.Normal
            || save.CurrentStage is StageType.None or StageType.Camp or StageType.Tutorial
        )
            return;
        PlayerSave hero = save.Player1;
        string?[] board = hero.bingoSize == BoardSize.Large ? hero.bingoBoard : hero.bingoBoard3x3;
        foreach (BlessSaveData owned in hero.ownedBlessings)
        {
            if (
                string.IsNullOrEmpty(owned.instanceId)
                || !board.Contains(owned.instanceId)
                || save.HasCarriedBossBlessingRewardIntoRun(owned.itemId)
                || !BossBlessingCatalog.IsBossBlessing(owned.itemId)
            )
                continue;
            save.Local.bossBlessingRewardsCarriedIntoRun.Add(owned.itemId);
            save.Progress.pendingCampPriorityBlessItemIds.Remove(owned.itemId);
        }
    }

    void Keep() => save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
}
