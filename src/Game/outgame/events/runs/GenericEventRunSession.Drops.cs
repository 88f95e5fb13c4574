/// <summary>Counts the coins that were collected in this run, within the day's limit.</summary>
public sealed partial class GenericEventRunSession
{
    /// <summary>Whether drops count in this run at all, even if today's limit is reached.</summary>
    public bool HasMonsterDropProgress =>
        IsUnderWay
        && status is { active: true, monsterDropEnabled: true, dailyDropCap: > 0 }
        && EventRunKeeper.Registry.CountsDrops(status.resourceId, modeId);

    public bool CanCollectMonsterDrops => HasMonsterDropProgress && Room(dropCount) > 0;

    public int CurrentDailyDropCount => DailyDropCountAt(EventToday.Key);

    /// <summary>How many drops the server has counted today: 0 if its last count is from another day.</summary>
    public int DailyDropCountAt(string nowDayKey) =>
        statusDayKey.Length > 0 && nowDayKey.Length > 0 && statusDayKey != nowDayKey
            ? 0
            : Math.Max(0, status.dailyDropCount);

    public int GetMonsterDropDisplayCount(List<GenericEventRunSession> runs) =>
        GetMonsterDropDisplayCount(runs, EventToday.Key);

    /// <param name="runs">
    /// All runs of the account. The server's count lacks those that aren't settled, so they are added.
    /// </param>
    public int GetMonsterDropDisplayCount(List<GenericEventRunSession> runs, string nowDayKey) =>
        (int)Math.Clamp(DailyDropCountAt(nowDayKey) + CountUnsettled(runs), 0, Math.Max(0, status.dailyDropCap));

    /// <summary>How many more the player can collect today, in this run or in any other.</summary>
    /// <inheritdoc cref="GetMonsterDropDisplayCount(List{GenericEventRunSession}, string)"/>
    public long RoomToday(List<GenericEventRunSession> runs) => Room(CountUnsettled(runs));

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
        // CanCollectMonsterDrops says that at least one more is allowed.
        dropCount += (int)Math.Min(amount, Room(dropCount));
        return true;
    }

    /// <param name="unsettled">What the server hasn't counted yet.</param>
    long Room(long unsettled) => status.dailyDropCap - CurrentDailyDropCount - unsettled;
}
