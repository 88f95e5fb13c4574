/// <summary>Whatever blessings wait for comes sooner, and what they give ends sooner.</summary>
public sealed class KarmaPositiveCosmicClockEffect : KarmaPositiveEffect
{
    public float timeAccelerationPercent = 0.2f;

    public override void Apply(Player player) => BlessingTimeHelper.SetTimeScale(this, 1 + Math.Max(0, timeAccelerationPercent));

    public override void CleanUp(Player player)
    {
        BlessingTimeHelper.ReleaseTimeScale(this);
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() => [Percent(timeAccelerationPercent)];
}
