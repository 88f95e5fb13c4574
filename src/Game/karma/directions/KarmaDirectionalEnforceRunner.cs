using System.Collections;
using Engine;

/// <summary>
/// Makes normal attacks stronger in one direction, which changes every few seconds. The pad on the screen shows it,
/// also to players who use keys.
/// </summary>
public sealed class KarmaDirectionalEnforceRunner(VirtualController pad, KarmaDirectionalEnforceSpriteSet pictures)
    : Component
{
    public const float RotateIntervalSeconds = 3,
        BasicAttackPercent = 0.3f;

    static IReadOnlyList<Direction> RotationOrder { get; } =
    [Direction.Up, Direction.Left, Direction.Down, Direction.Right];

    /// <summary>Starts with the first direction, even if it was running already.</summary>
    public static void StartEnforcement(KarmaDirectionalEnforceSpriteSet? spriteSet)
    {
        if (spriteSet is null || !TakenCards.AreAllowed)
            return;
        StopEnforcement();
        if (Game.Current.Scenes.Find<VirtualController>(alsoInactive: true) is { } pad)
            pad.Object.Add(new KarmaDirectionalEnforceRunner(pad, spriteSet));
    }

    public static void StopEnforcement()
    {
        if (Game.Current.Scenes.Find<KarmaDirectionalEnforceRunner>(alsoInactive: true) is { } runner)
            runner.Object.Remove(runner);
    }

    protected override void Enabled() => Run(Co_Rotate());

    protected override void Disabled()
    {
        KarmaRuntimeModifiers.Release(this);
        pad.ClearDirectionalEnforceVisual();
    }

    IEnumerator Co_Rotate()
    {
        while (true)
            foreach (Direction direction in RotationOrder)
            {
                KarmaRuntimeModifiers.Tune(this, run =>
                    (run.EnforcedBasicAttackDirection, run.EnforcedBasicAttackPercent) = (direction, BasicAttackPercent)
                );
                pad.SetDirectionalEnforceVisual(direction, pictures.GetSprite(direction));
                yield return Wait.RealSeconds(RotateIntervalSeconds);
            }
    }
}
