/// <summary>
/// Holds a faster time scale for blessings while the effect lasts, and releases it under the same
/// key afterwards.
/// </summary>
public sealed class CosmicClockBuff : BlessBuff
{
    public required float speedBonus;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveCosmicClockEffect(player, instance, this);
}

/// <summary>Makes the time of all blessings run faster.</summary>
public sealed class ActiveCosmicClockEffect(Player player, BlessInstance instance, CosmicClockBuff buff)
    : BlessingEffect(player, instance)
{
    /// <summary>
    /// The bonus is added to normal speed: 0.5 gives a scale of 1.5.
    /// </summary>
    protected override void Begin() =>
        Listen(
            () => BlessingTimeHelper.SetTimeScale(this, 1 + buff.speedBonus),
            () => BlessingTimeHelper.ReleaseTimeScale(this)
        );

    protected override void RecalculateStats() { }
}
