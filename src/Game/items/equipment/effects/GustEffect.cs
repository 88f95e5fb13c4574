/// <summary>A critical hit begins the <see cref="CriticalGust"/>.</summary>
sealed class GustEffect(WornOptions worn) : WornEffect(worn)
{
    const float UsualSeconds = 3;

    /// <summary>
    /// The durations of all options add up, so 2 and 1.5 give 3.5 seconds; a sum of 0 or less falls
    /// back to UsualSeconds.
    /// </summary>
    readonly float _bonus = worn.Value,
        _seconds = worn.Sum(static option => option.duration) is > 0 and var seconds ? seconds : UsualSeconds;

    public override void StruckCritically(in DamageInfo hit)
    {
        if (_bonus <= 0 || !Hero.IsActive)
            return;
        Wearer.Gust.Begin(_bonus, _seconds);
        Flash();
    }
}
