using OutGame.Backend;

/// <summary>Reviving the hero for an advertisement: once in a run, and only a certain number of times a day.</summary>
public static class ReviveAds
{
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static int MostADay => UserCurrencyManager.Rules.adRevivesADay;

    public static bool IsLeft =>
        Save.ActiveRun is not { runInProgress: true, adReviveUsed: true } && CountToday < MostADay;

    static int CountToday =>
        Save.Server.lastReviveAdDate == DailyResetPolicy.DayKey() ? Save.Server.dailyReviveAdCount : 0;

    /// <summary>Notes that the present run has used its revive.</summary>
    public static void MarkUsed()
    {
        if (Save.ActiveRun.adReviveUsed)
            return;
        Save.ActiveRun.adReviveUsed = true;
        Save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: false);
    }

    /// <summary>Counts a revive for the run and for today, and tells the server.</summary>
    public static void Use()
    {
        MarkUsed();
        UserCurrencyManager.Instance.UpdateLastSaveTime();
        // Another device may have used the last one during the advertisement.
        Save.Server.dailyReviveAdCount = Math.Min(CountToday + 1, MostADay);
        Save.Server.lastReviveAdDate = DailyResetPolicy.DayKey();
        Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
        string run = Save.ActiveRun.runId;
        DurableOutboundQueue.Leave(
            QueueItemType.WalletUseReviveAd,
            run.Length == 0 ? PurseCalls.KeyOf("reviveAdLocal") : "reviveAd:run:" + run,
            payload: null
        );
    }

    /// <summary>Takes over the count from an answer of the server.</summary>
    public static void Take(WalletReviveAdResponse answer)
    {
        if (!answer.ok)
            return;
        Save.Server.dailyReviveAdCount = answer.dailyReviveAdCount;
        Save.Server.lastReviveAdDate = answer.lastReviveAdDate;
        Save.Server.lastSaveTimeTicks = answer.lastSaveTimeTicks;
        Save.SaveAccountSoon();
    }
}
