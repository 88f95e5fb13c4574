/// <summary>Newly unlocked blessings, which the altar of the camp offers before all others.</summary>
public sealed class CampPriorities(SaveLoadDataManager save)
{
    /// <summary>
    /// The player has won a boss's blessing that he should be told about, perhaps long after the fight.
    /// </summary>
    public event Action? Won;

    public IReadOnlyList<int> Waiting => save.Progress.pendingCampPriorityBlessItemIds;

    /// <summary>
    /// Blessings that were unlocked with karma at Hazel's, the latest first. Each waits until it was placed on the
    /// board itself.
    /// </summary>
    public IEnumerable<int> Paid => save.Progress.paidCampPriorityBlessItemIds.AsEnumerable().Reverse();

    /// <summary>Blessings won from bosses that the player hasn't been told about yet, the oldest first.</summary>
    public IReadOnlyList<int> Untold => save.Progress.pendingCampBossBlessingUnlockNotificationItemIds;

    /// <summary>
    /// Whatever the server tells while the player tries a hero, or is asked about his old run, must also be known in
    /// the run that comes back then.
    /// </summary>
    IEnumerable<ProgressSave> Runs =>
        save.Checkpoints.Untouched is { progress: var other } ? [save.Progress, other] : [save.Progress];

    /// <summary>Adds blessings that were won from bosses.</summary>
    public void Add(IReadOnlyCollection<int> itemIds)
    {
        List<int> won = [.. itemIds.Where(BossBlessingCatalog.IsBossBlessing)];
        if (won.Count == 0)
            return;
        foreach (int itemId in won)
            save.TryRecordBossBlessingUnlock(itemId);
        foreach (ProgressSave run in Runs)
        {
            run.pendingCampPriorityBlessItemIds.AddRange(won.Except(run.pendingCampPriorityBlessItemIds));
            run.pendingCampBossBlessingUnlockNotificationItemIds.AddRange(
                won.Except(run.pendingCampBossBlessingUnlockNotificationItemIds)
            );
        }
        Keep();
        Won?.Invoke();
    }

    /// <summary>Adds a blessing that was unlocked for good. The caller must save.</summary>
    public void AddOpened(int itemId)
    {
        if (!Waiting.Contains(itemId))
            save.Progress.pendingCampPriorityBlessItemIds.Add(itemId);
    }

    /// <summary>As <see cref="AddOpened"/>, for a blessing that was unlocked with karma.</summary>
    public void AddPaid(int itemId)
    {
        AddOpened(itemId);
        save.Progress.paidCampPriorityBlessItemIds.Add(itemId);
    }

    public void MarkTold(int itemId)
    {
        if (Runs.Count(run => run.pendingCampBossBlessingUnlockNotificationItemIds.Remove(itemId)) > 0)
            Keep();
    }

    /// <summary>
    /// Called when the game is started again in the camp. That takes the blessing of the temple off the board, so it
    /// waits again if it did so before.
    /// </summary>
    public void TakeBackGiven()
    {
        int given = save.Progress.givenCampPriorityBlessItemId;
        save.Progress.givenCampPriorityBlessItemId = 0;
        if (BossBlessingCatalog.IsBossBlessing(given))
            AddOpened(given);
        // Perhaps he has paid for it, which nothing tells any more. Another one that he has paid for would come first,
        // and this one would be dropped.
        else if (given > 0)
            AddPaid(given);
    }

    /// <summary>Called when a boss's blessing was placed on the board. All others go on waiting.</summary>
    public void ConsumeOfBoss(int itemId)
    {
        save.Progress.givenCampPriorityBlessItemId = itemId;
        if (BossBlessingCatalog.IsBossBlessing(itemId) && save.Progress.pendingCampPriorityBlessItemIds.Remove(itemId))
            Keep();
    }

    /// <summary>
    /// Called when another of the waiting blessings was placed on the board. All others are dropped, except those that
    /// were paid for, and those of bosses that haven't been in a run yet.
    /// </summary>
    public void Consume(int laid)
    {
        save.Progress.givenCampPriorityBlessItemId = laid;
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
    /// Called for each blessing that is placed on the board, wherever it comes from. All others go on waiting. The
    /// caller must save.
    /// </summary>
    public void ConsumePaid(int laid)
    {
        if (save.Progress.paidCampPriorityBlessItemIds.Remove(laid))
            save.Progress.pendingCampPriorityBlessItemIds.Remove(laid);
    }

    /// <summary>
    /// Bosses' blessings that lie on the board of a run have been in a run now, and wait no more. The caller must save.
    /// </summary>
    public void RecordCarried()
    {
        bool isInNormalRun =
            save.ActiveRun.runInProgress
            && save.CurrentGameMode == GameModeType.Normal
            && save.CurrentStage is not (StageType.None or StageType.Camp or StageType.Tutorial);
        if (!isInNormalRun)
            return;
        PlayerSave hero = save.Player1;
        string?[] board = hero.bingoSize == BoardSize.Large ? hero.bingoBoard : hero.bingoBoard3x3;
        foreach (BlessSaveData owned in hero.ownedBlessings)
        {
            bool isOnBoard = !string.IsNullOrEmpty(owned.instanceId) && board.Contains(owned.instanceId);
            if (
                !isOnBoard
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
