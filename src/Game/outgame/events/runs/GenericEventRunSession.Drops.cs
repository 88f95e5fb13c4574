/// <summary>What foes have dropped in this run, against what the day allows.</summary>
public sealed partial class GenericEventRunSession
{
    /// <summary>The moon festival counts drops in two modes only.</summary>
    internal const string MoonCollect = "moon_collect";

    /// <summary>Drops count here, whether or not the day still allows one.</summary>
    public bool HasMonsterDropProgress =>
        IsUnderWay
        && status is { active: true, monsterDropEnabled: true, dailyDropCap: > 0 }
        && (status.resourceId != MoonCollect || modeId is nameof(GameModeType.Normal) or nameof(GameModeType.Classic));

    public bool CanCollectMonsterDrops =>
        HasMonsterDropProgress && (long)dropCount + CurrentDailyDropCount < status.dailyDropCap;

    public int CurrentDailyDropCount => DailyDropCountAt(EventToday.Key);

    /// <summary>How many drops the server has counted today. Its count of another day is 0 today.</summary>
    public int DailyDropCountAt(string nowDayKey) =>
        statusDayKey.Length > 0 && nowDayKey.Length > 0 && statusDayKey != nowDayKey
            ? 0
            : Math.Max(0, status.dailyDropCount);

    public int GetMonsterDropDisplayCount(List<GenericEventRunSession> runs) =>
        GetMonsterDropDisplayCount(runs, EventToday.Key);

    /// <param name="runs">All runs of the account. Those that aren't settled are added to the server's count.</param>
    public int GetMonsterDropDisplayCount(List<GenericEventRunSession> runs, string nowDayKey) =>
        (int)Math.Clamp(DailyDropCountAt(nowDayKey) + CountUnsettled(runs), 0, Math.Max(0, status.dailyDropCap));

    public long CountUnsettled(List<GenericEventRunSession> runs)
    {
        long sum = 0;
        foreach (GenericEventRunSession run in runs)
            if (!run.settled && run.eventId == eventId)
                sum += run.dropCount;
        return sum;
    }

    /// <returns>False when the drop doesn't count, or was counted before.</returns>
    public bool TryRecordMonsterDrop(int amount, string pickupKey)
    {
        if (!CanCollectMonsterDrops || amount <= 0 || pickupKey.Length == 0 || pickupKeys.Contains(pickupKey))
            return false;
        pickupKeys.Add(pickupKey);
        // There is room for at least one.
        dropCount += Math.Min(amount, status.dailyDropCap - CurrentDailyDropCount - dropCount);
        return true;
    }
}
