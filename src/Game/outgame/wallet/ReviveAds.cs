/*
 * Allows a free revival while the run's own mark is unset and the day's count is below the limit.
 * MarkUsed sets the mark, Count raises the number and queues a message, and Take replaces that
 * number with the server's.
 */
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Getting up again without paying: once in a run, and only so often a day.</summary>
public sealed class ReviveAds(SaveLoadDataManager save)
{
    static int MostADay => UserCurrencyManager.Rules.adRevivesADay;

    public bool IsLeft => save.ActiveRun is not { runInProgress: true, adReviveUsed: true } && CountToday < MostADay;

    /// <summary>
    /// A count stored under another day reads as 0, so nothing has to reset it at midnight.
    /// </summary>
    int CountToday => save.Server.lastReviveAdDate == DailyResetPolicy.DayKey() ? save.Server.dailyReviveAdCount : 0;

    public void MarkUsed()
    {
        if (save.ActiveRun.adReviveUsed)
            return;
        save.ActiveRun.adReviveUsed = true;
        save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: false);
    }

    public void Count()
    {
        // Must come before the date is written: otherwise yesterday's 2 would pass for today's and
        // become 3 instead of 1.
        save.Server.dailyReviveAdCount = Math.Min(CountToday + 1, MostADay);
        save.Server.lastReviveAdDate = DailyResetPolicy.DayKey();
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
        if (AuthRuntimeContext.Uid.Length == 0)
            return;
        string run = save.ActiveRun.runId;
        // The run's id makes the key the same each time, so a repeat for one run can be
        // recognised; without an id each call gets a new key.
        DurableOutboundQueue.Leave(
            QueueItemType.WalletUseReviveAd,
            string.IsNullOrEmpty(run) ? PurseCalls.KeyOf("reviveAdLocal") : "reviveAd:run:" + run,
            payload: null
        );
    }

    /// <summary>Takes the count that the server tells.</summary>
    public void Take(WalletReviveAdResponse answer)
    {
        if (!answer.ok)
            return;
        save.Server.dailyReviveAdCount = answer.dailyReviveAdCount;
        save.Server.lastReviveAdDate = answer.lastReviveAdDate;
        save.Server.lastSaveTimeTicks = answer.lastSaveTimeTicks;
        save.SaveAccountSoon();
    }
}
