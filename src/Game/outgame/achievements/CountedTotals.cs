/// <summary>
/// What only devices see, such as fights and finds. It is counted here and kept in the save, so it always belongs to
/// the account that plays. The server hears of it in reports, and answers with what it believes.
/// </summary>
sealed class CountedTotals
{
    /// <summary>
    /// The server's totals where it has accepted less than was counted here. It may accept the rest once it has the
    /// reports of all runs.
    /// </summary>
    readonly Dictionary<AchievementTriggerType, int> _doubted = [];

    /// <summary>Whether the server hasn't heard yet of everything that was counted here.</summary>
    public bool IsUntold { get; private set; }

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static List<AchievementProgressEntry> Kept => Save.Server.achievementProgressEntries;

    /// <summary>As much as the server believes.</summary>
    public int Of(AchievementTriggerType counts) =>
        Math.Min(KeptOf(counts), _doubted.GetValueOrDefault(counts, int.MaxValue));

    /// <returns>The total before and after it.</returns>
    public (int Before, int Now) Add(AchievementTriggerType counts, int amount)
    {
        int before = KeptOf(counts),
            now = (int)Math.Min((long)before + amount, int.MaxValue);
        if (Raise(counts, now))
            Save.SaveAccountSoon();
        IsUntold = true;
        return (before, now);
    }

    /// <summary>All of them, as the server hears of them.</summary>
    public static List<AchievementProgressEntryFb> Report() =>
        [
            .. Kept.Where(static entry => entry.progress > 0)
                .Select(static entry => new AchievementProgressEntryFb
                {
                    triggerType = (int)entry.triggerType,
                    progress = entry.progress,
                }),
        ];

    /// <summary>Called when a report that can't get lost has been left for the server.</summary>
    public void MarkTold() => IsUntold = false;

    /// <summary>
    /// Takes over the server's totals. They may be older than what was counted here, so none ever goes down.
    /// </summary>
    /// <param name="sent">The report that the server has answered; null if it had none.</param>
    /// <returns>Whether any total has grown.</returns>
    public bool Take(AchievementStateResponse state, IReadOnlyList<AchievementProgressEntryFb>? sent)
    {
        bool hasNews = false;
        // A server that refuses a report hasn't kept the totals in it.
        IsUntold = !state.ok;
        foreach (Achievement achievement in AchievementManager.Instance.All)
        {
            AchievementTriggerType counts = achievement.counts;
            if (AchievedTotals.Has(counts))
                continue;
            int told = ProgressIn(state.progressEntries, counts);
            IsUntold |= KeptOf(counts) > told;
            if (sent is not null && ProgressIn(sent, counts) > told)
                _doubted[counts] = told;
            else if (sent is not null)
                _doubted.Remove(counts);
            hasNews |= Raise(counts, told);
        }
        return hasNews;
    }

    /// <summary>Forgets what the server has said, because another account plays from now on.</summary>
    public void Forget()
    {
        _doubted.Clear();
        IsUntold = false;
    }

    static int ProgressIn(IEnumerable<AchievementProgressEntryFb> entries, AchievementTriggerType counts) =>
        entries.FirstOrDefault(entry => entry.triggerType == (int)counts)?.progress ?? 0;

    static int KeptOf(AchievementTriggerType counts) => Kept.Find(entry => entry.triggerType == counts)?.progress ?? 0;

    static bool Raise(AchievementTriggerType counts, int total)
    {
        if (total <= KeptOf(counts))
            return false;
        if (Kept.Find(entry => entry.triggerType == counts) is { } known)
            known.progress = total;
        else
            Kept.Add(new() { triggerType = counts, progress = total });
        return true;
    }
}
