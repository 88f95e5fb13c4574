/*
 * Keeps two limits in the save: a flag on the run, set by MarkUsed, and a dated count for the day,
 * raised by Count. IsLeft needs both to allow it.
 */
using Engine;

/// <summary>Getting up again without paying: once in a run, and only so often a day.</summary>
public sealed class ReviveAds(SaveLoadDataManager save)
{
    static int MostADay => Game.Of<Content>().Get<Economy>(Economy.ResourceName).adRevivesADay;

    public bool IsLeft => save.ActiveRun is not { runInProgress: true, adReviveUsed: true } && CountToday < MostADay;

    /// <summary>
    /// A count under another day's key reads as 0, so no reset is needed. After 3 yesterday, Count
    /// stores 1 with today's key.
    /// </summary>
    int CountToday => save.Server.lastReviveAdDate == DailyResetPolicy.DayKey() ? save.Server.dailyReviveAdCount : 0;

    public void MarkUsed()
    {
        if (save.ActiveRun.adReviveUsed) return;
        save.ActiveRun.adReviveUsed = true;
        save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: false);
    }

    public void Count()
    {
        (save.Server.dailyReviveAdCount, save.Server.lastReviveAdDate) = (Math.Min(CountToday + 1, MostADay), DailyResetPolicy.DayKey());
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
    }
}
