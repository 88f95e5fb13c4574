using System.Collections;
using System.Numerics;
using Engine;

/// <summary>How an enemy winds up for its blow, and how long that takes.</summary>
public partial class Enemy
{
    /// <summary>How long the last part of the wind-up takes, which is played at full speed.</summary>
    const float StrikeSeconds = 0.07f;

    /// <summary>
    /// A clip that draws back more quickly is slowed down to this. Any slower, and it would look like slow motion.
    /// </summary>
    const float DrawSeconds = 0.24f;

    /// <summary>How long after its blow it hops back, if it does.</summary>
    const float HopSeconds = 0.04f;

    /// <summary>An ordinary hand doesn't press again any sooner.</summary>
    const float NextPressSeconds = 0.3f;

    /// <summary>A hero who charges has to let go of his key before he can press another one.</summary>
    const float LettingGoSeconds = 0.2f;

    Routine? _windUp;

    /// <summary>By how much the present warning lasts longer, since the hero needs more than one press.</summary>
    float _furtherSeconds;

    /// <summary>How long the present wind-up takes; 0 while there is none.</summary>
    public float CurrentWindUpSeconds { get; private set; }

    protected override float SecondsOf(AttackData attack)
    {
        _furtherSeconds = FurtherSeconds(attack);
        return WindUpSeconds(attack) is > 0 and var windUp && ClipOf(attack) is { } clip
            ? windUp + (clip.Length - BlowAt(clip)) / UsableVelocity(EffectiveAttackVelocity)
            : base.SecondsOf(attack);
    }

    /// <summary>Whoever strikes and hops back does so only after the blow, however long it warns.</summary>
    protected override float SecondsToSlide(AttackData attack, float seconds) =>
        attack.movementType == AIMovementType.AttackThenBackstep
            ? Math.Max(seconds, WindUpSeconds(attack) + HopSeconds)
            : seconds;

    /// <summary>It draws back, stays so and trembles until the blow is near, and then strikes at full speed.</summary>
    IEnumerator Co_WindUp(Clip clip, float seconds)
    {
        const float Back = 0.07f,
            Tremor = 0.02f,
            TremorsPerSecond = 13;
        float velocity = Animator.Speed,
            strike = Math.Min(StrikeSeconds, Math.Min(seconds, BlowAt(clip) / velocity) / 2),
            drawn = BlowAt(clip) - strike * velocity,
            draw = Math.Min(seconds - strike, Math.Max(drawn / velocity, DrawSeconds));
        double start = Clock.Time;
        Animator.Speed = drawn / draw;
        yield return Wait.Seconds(draw);
        Animator.Speed = 0;
        Vector3 ahead = DirUtil.DirectionToVector3(Direction);
        try
        {
            while (!Clock.IsOver(start + seconds - strike))
            {
                float held = (float)(Clock.Time - start) - draw,
                    part = held / (seconds - strike - draw);
                Shift(
                    new Vector2(ahead.X, ahead.Y) * (-Back * part)
                        + new Vector2(Tremor * MathF.Sin(held * TremorsPerSecond * MathF.Tau), 0)
                );
                yield return null;
            }
        }
        finally
        {
            Shift(default);
        }
        Animator.Speed = velocity;
    }

    /// <summary>
    /// The time from the start of the warning until the attack is let go; 0 for none, since a dash has already warned.
    /// A thrower winds up however long his missile flies, or nothing would mark where that lands.
    /// </summary>
    float WindUpSeconds(AttackData attack) =>
        attack.movementType != AIMovementType.Dash && WarningSeconds(attack) is > 0 and var warning
            ? Math.Max(StrikeSeconds, warning + _furtherSeconds - FlightSeconds(attack))
            : 0;

    /// <summary>
    /// How long the hero takes for more steps, when a single one wouldn't lead him out of the red: with his back to a
    /// wall he couldn't leave a broad blow in time. Whoever is charging needs a moment more.
    /// </summary>
    float FurtherSeconds(AttackData attack) =>
        attack.warningSeconds > 0
        && aiMachine.blackBoard.nearEenmyCharacter is Player { ThisGrid: { } cell } hero
        && FindMarked(attack) is { } marked
        && marked.Contains(cell)
            ? (WayOut.FurtherSteps(cell, marked, LeavesWayOut) ?? WayOut.FurtherSteps(cell, marked, false) ?? 1)
                * Math.Max(hero.MoveSystem.StepSeconds, NextPressSeconds)
                + (hero.thisController.Skill.IsHeld ? LettingGoSeconds : 0)
            : 0;

    /// <summary>
    /// Things that are thrown in a high arc can be seen coming, so their flight counts as part of the warning.
    /// </summary>
    static float FlightSeconds(AttackData attack) =>
        attack.behaviorModule is ParabolicBehaviorModule ? attack.behaviorDuration : 0;

    static float BlowAt(Clip clip)
    {
        foreach (ClipEvent moment in clip.Events)
            if (moment.Raise == BlowWord)
                return moment.At;
        return 0;
    }
}
