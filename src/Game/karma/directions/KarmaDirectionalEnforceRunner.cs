using System.Collections;
using Engine;

/// <summary>
/// Normal attacks hurt more in one direction, and in another one soon after. The pad shows it, also to those who play
/// with keys.
/// </summary>
public sealed class KarmaDirectionalEnforceRunner(VirtualController pad, KarmaDirectionalEnforceSpriteSet pictures)
    : Component
{
    public const float RotateIntervalSeconds = 3,
        BasicAttackPercent = 0.3f;

    static IReadOnlyList<Direction> RotationOrder { get; } =
    [Direction.Up, Direction.Left, Direction.Down, Direction.Right];

    /// <summary>Begins with the first direction, also when the directions change already.</summary>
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
        ClearDirection();
    }

    protected override void Enabled()
    {
        KarmaRuntimeModifiers.EnforcedBasicAttackPercent = BasicAttackPercent;
        Run(Co_Rotate());
    }

    protected override void Disabled()
    {
        ClearDirection();
        pad.ClearDirectionalEnforceVisual();
    }

    static void ClearDirection()
    {
        KarmaRuntimeModifiers.EnforcedBasicAttackDirection = null;
        KarmaRuntimeModifiers.EnforcedBasicAttackPercent = 0;
    }

    IEnumerator Co_Rotate()
    {
        while (true)
            foreach (Direction direction in RotationOrder)
            {
                KarmaRuntimeModifiers.EnforcedBasicAttackDirection = direction;
                pad.SetDirectionalEnforceVisual(direction, pictures.GetSprite(direction));
                yield return Wait.RealSeconds(RotateIntervalSeconds);
            }
    }
}
