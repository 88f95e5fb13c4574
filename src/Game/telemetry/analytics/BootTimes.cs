namespace OutGame.Analytics;

/// <summary>
/// When each step between the start of the program and the camp was reached, in <see cref="AnalyticsJournal.Now"/>.
/// </summary>
public sealed class BootTimes
{
    TimeSpan? _title,
        _camp;

    public (TimeSpan? Start, TimeSpan? End) Services { get; set; }
    public (TimeSpan? Start, TimeSpan? End) CloudSave { get; set; }

    public TimeSpan? TitleToCamp => _camp - _title;

    public void ReachTitle(TimeSpan now) => (_title, _camp) = (now, null);

    /// <summary>Later arrivals come from a run and say nothing about the start.</summary>
    public void ReachCamp(TimeSpan now) => _camp ??= now;
}
