using static EventAttemptPendingStore;

/// <summary>
/// A mode that is entered for keys. The server takes them, pays the victory for them, and gives them back otherwise.
/// </summary>
public abstract class KeyMode : LevelMode
{
    public abstract override string Title { get; }
    public override string LeaveQuestion => "run.leave_fight";
    public override PopupUI EntryPopup => Popups.Get<DoubleEntryConfirmPopupUI>();

    /// <summary>What its level says. On some days the server pays more for the same keys.</summary>
    public override List<RewardPopup.RewardItemData> Prize()
    {
        int boost =
            Find(Save.Progress.currentEventAttemptId) is { useServerEntryRefundV2: true } entry
            && entry.mode == $"{Type}"
                ? entry.eventRewardMultiplier
                : 1;
        return RunRewards.OfStage(
            Stages.GetStageSetting(Save.CurrentStage)?.clearRewards,
            Math.Clamp(boost * Save.ActiveRun.runRewardMultiplier, 1, ModeBoost.HighestMultiplier)
        );
    }

    public override PendingEventAttempt? FindEntry() => PaidEntry.Find();

    public override void BossFell()
    {
        if (Play.Counts)
            MarkCleared(Save.Progress.currentEventAttemptId);
    }

    /// <summary>Called when the server has paid a level that was won before, without a run.</summary>
    public virtual void Swept() { }
}
