public sealed class CosmicClockBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveCosmicClockEffect(player, instance);
}

/// <summary>The time of all blessings runs faster.</summary>
public sealed class ActiveCosmicClockEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    const float Acceleration = 1.2f;

    protected override void Begin() =>
        Listen(
            () => BlessingTimeHelper.SetTimeScale(this, Acceleration),
            () => BlessingTimeHelper.ReleaseTimeScale(this)
        );

    protected override void RecalculateStats() { }
}
