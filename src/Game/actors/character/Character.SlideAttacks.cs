/*
 * Starts an attack and moves the character over cells while it lasts. Both entry methods refuse
 * without an attack or when CanSetOut says no; otherwise they stop the running action, call
 * onStart and go on to StartSlideAttack. That makes Co_SlideAttack the new action, which raises
 * the attack and runs Co_Slide beside it. The attack's time decides when everything ends, however
 * far the slide has come. AttackOriginGridOverride is set before the start and must be cleared on
 * each way out.
 */
using System.Collections;
using Engine;

/// <summary>Attacks during which the character slides over some cells, ahead or back.</summary>
public abstract partial class Character
{
    /// <summary>
    /// Floor in seconds for the divisor in Co_Slide, so that a tiny step time can't give an endless
    /// speed.
    /// </summary>
    const float ShortestSlideStep = 0.01f;

    public enum EnemyDashClipKind
    {
        Other = 0,
        DashReady = 1,
        Dash = 2,
        DashAttackHit = 3,
    }

    /// <summary>Attacks while sliding ahead.</summary>
    public virtual bool PerformAnimDrivenDashAttackAction(
        AttackData? attackData,
        float moveStartDelay,
        float dashDuration,
        int maxTiles,
        Action? onStart = null,
        Action? onComplete = null
    )
    {
        if (attackData is null || !CanSetOut())
            return false;
        StopAction();
        // If onStart began or cancelled an action, or the character died in it, nothing starts
        // here and onComplete isn't called, yet the result is still true.
        if (GoesOnAfter(onStart))
            StartSlideAttack(attackData, Direction, maxTiles, moveStartDelay, dashDuration, onComplete);
        return true;
    }

    /// <summary>
    /// Attacks while sliding back. The attack comes from where the character stood, or from where it will land.
    /// </summary>
    public virtual bool PerformAttackWithBackstepAction(
        AttackData? attackData,
        Direction backDir,
        int maxStep,
        float duration,
        float startDelay,
        bool generateAttackFromPreBackstepGrid,
        Action? onStart = null,
        Action? onComplete = null
    )
    {
        if (attackData is null || !CanSetOut())
            return false;
        StopAction();
        if (!GoesOnAfter(onStart) || ThisGrid is not { } start)
            return true;
        // Walks ahead in thought to find the last free cell: with maxStep 3 and the second cell
        // taken, landing is the first; with 0 it stays the start. Co_Slide checks the cells again
        // when it moves.
        Grid landing = start;
        for (
            int step = 0;
            step < maxStep && Ahead(landing, backDir) is { IsWalkable: true } next && !next.HasMainObject();
            step++
        )
            landing = next;
        // Set only after StopAction, because an earlier slide attack clears the same property as
        // it ends.
        AttackOriginGridOverride = generateAttackFromPreBackstepGrid ? start : landing;
        StartSlideAttack(attackData, backDir, maxStep, startDelay, duration, onComplete);
        return true;
    }

    /// <summary>
    /// Whether the character slides during the clip of its attack: it has a clip for the blow of a dash, but none for
    /// the dash before it.
    /// </summary>
    public static bool ShouldUseAnimDrivenDashAttack(Animator? animator)
    {
        if (animator is null)
            return false;
        bool hits = false;
        foreach ((string source, string clip) in animator.Replaced)
        {
            // An empty name counts as having no clip, so such an entry neither allows nor forbids
            // the slide.
            if (clip.Length == 0)
                continue;
            EnemyDashClipKind kind = ClassifyEnemyDashClipName(source);
            // One such clip settles it, even if a clip for the blow was found before, so the order
            // of the entries doesn't matter.
            if (kind is EnemyDashClipKind.DashReady or EnemyDashClipKind.Dash)
                return false;
            hits |= kind == EnemyDashClipKind.DashAttackHit;
        }
        return hits;
    }

    static EnemyDashClipKind ClassifyEnemyDashClipName(string name)
    {
        const StringComparison AnyCase = StringComparison.OrdinalIgnoreCase;
        if (name.Contains("DashAttackHit", AnyCase))
            return EnemyDashClipKind.DashAttackHit;
        if (name.Contains("DashReady", AnyCase))
            return EnemyDashClipKind.DashReady;
        // Only the whole name or the beginning counts here: "Dash_Up" is a dash, "Dashing" and
        // "Enemy_Dash" are Other.
        bool isDash = name.Equals("Dash", AnyCase) || name.StartsWith("Dash_", AnyCase);
        return isDash ? EnemyDashClipKind.Dash : EnemyDashClipKind.Other;
    }

    void StartSlideAttack(AttackData attack, Direction way, int cells, float delay, float duration, Action? onComplete)
    {
        if (!TryUse(attack))
        {
            // No Co_SlideAttack will run to clear what the backstep has set.
            AttackOriginGridOverride = null;
            // The action ends all the same, or whoever waits for its end would wait for ever.
            CompleteAction(onComplete);
            return;
        }
        // Delay and duration shrink with speed: at velocity 2, 0.2 and 0.4 seconds become 0.1 and
        // 0.2.
        float seconds = SecondsOf(attack),
            velocity = UsableVelocity(EffectiveAttackVelocity);
        TimeInCurrentAction = 0;
        CurrentState = CharacterState.Attacking;
        CurrentActionDuration = seconds;
        StartAction(
            Co_SlideAttack(
                attack,
                seconds,
                Co_Slide(way, cells, SecondsToSlide(attack, delay / velocity), duration / velocity),
                onComplete
            )
        );
    }

    /// <summary>When the slide begins, in seconds since the start of the attack.</summary>
    protected virtual float SecondsToSlide(AttackData attack, float seconds) => seconds;

    IEnumerator Co_SlideAttack(AttackData attack, float seconds, IEnumerator slide, Action? onComplete)
    {
        RaiseAttack(attack, seconds, null);
        // A routine of its own, so that a blocked or short slide doesn't shorten the attack.
        Routine sliding = Run(slide);
        try
        {
            yield return Wait.Seconds(seconds);
        }
        finally
        {
            // Needed also when the action is cut short, or the slide would go on without it.
            // CompleteAction stands after the block, so a cancelled attack doesn't call
            // onComplete.
            sliding.Stop();
            LowerAttack(attack);
            AttackOriginGridOverride = null;
        }
        CompleteAction(onComplete);
    }

    IEnumerator Co_Slide(Direction way, int cells, float delay, float duration)
    {
        if (delay > 0)
            yield return Wait.Seconds(delay);
        if (duration <= 0)
            yield break;
        // Three cells in 0.3 seconds give 0.1 each. With no cells the float division doesn't
        // throw, and the loop doesn't run.
        float stepSeconds = duration / cells;
        // Checked anew before each step, so a root that comes during the slide ends it at the next
        // cell.
        for (int step = 0; step < cells && !IsRooted && ThisGrid is { } from; step++)
        {
            if (Ahead(from, way) is not { IsWalkable: true } next || next.HasMainObject())
                yield break;
            // DashTo gets a speed, not a time: a usual step of 0.2 seconds done in 0.1 gives 2.
            MoveSystem.DashTo(next, MoveSystem.StepSeconds / Math.Max(stepSeconds, ShortestSlideStep));
            yield return Wait.Seconds(stepSeconds);
            LiftSprite(0);
        }
    }
}
