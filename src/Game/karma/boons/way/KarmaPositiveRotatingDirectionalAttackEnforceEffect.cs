/// <summary>Normal attacks hurt more in one direction, and soon after in another one.</summary>
public sealed class KarmaPositiveRotatingDirectionalAttackEnforceEffect : KarmaPositiveEffect
{
    /// <summary>The pictures by which the pad shows the direction.</summary>
    public required KarmaDirectionalEnforceSpriteSet enforceSprites;

    public override void Begin(WorkingCard card) =>
        card.Listen(
            () => KarmaDirectionalEnforceRunner.StartEnforcement(enforceSprites),
            KarmaDirectionalEnforceRunner.StopEnforcement
        );

    public override object[] GetDescriptionArguments() =>
        [
            Percent(KarmaDirectionalEnforceRunner.BasicAttackPercent),
            (int)KarmaDirectionalEnforceRunner.RotateIntervalSeconds,
        ];
}
