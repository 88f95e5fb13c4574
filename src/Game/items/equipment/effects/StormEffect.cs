/// <summary>A critical hit calls the <see cref="CriticalStorm"/>.</summary>
sealed class StormEffect(WornOptions worn) : WornEffect(worn)
{
    const float UsualRestSeconds = 2;

    /// <summary>How long the storm rests. The cooldown of an option makes that shorter.</summary>
    readonly float _restSeconds = Math.Max(
        0,
        worn.Auxiliary(UsualRestSeconds) - Math.Max(0, worn.Sum(static option => option.cooldown))
    );

    public override void StruckCritically(in DamageInfo hit)
    {
        if (Wearer.Storm.TryCall(hit, _restSeconds))
            Flash();
    }
}
