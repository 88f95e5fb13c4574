/// <summary>One direction is the better one, and another one soon after.</summary>
public sealed class KarmaPositiveRotatingDirectionalAttackEnforceEffect : KarmaPositiveEffect
{
    /// <summary>How the pad shows it.</summary>
    public required KarmaDirectionalEnforceSpriteSet enforceSprites;

    public override void Apply(Player player) => KarmaDirectionalEnforceRunner.StartEnforcement(enforceSprites);

    public override void CleanUp(Player player)
    {
        KarmaDirectionalEnforceRunner.StopEnforcement();
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() =>
        [
            Percent(KarmaDirectionalEnforceRunner.BasicAttackPercent),
            (int)KarmaDirectionalEnforceRunner.RotateIntervalSeconds,
        ];
}
