using System.Collections;
using Engine;

/// <summary>
/// The actions by which a character goes somewhere: steps, dashes, jumps and teleports. Each says whether it began.
/// Attacks have a file of their own.
/// </summary>
public abstract partial class Character
{
    /// <summary>How long the character rests between two steps that follow each other.</summary>
    protected virtual float SecondsBetweenSteps => 0;

    public virtual bool PerformMoveAction(Grid targetGrid, Action? onStart = null, Action? onComplete = null)
    {
        if (IsRooted || !IsActionEnable())
            return false;
        float seconds = MoveSeconds;
        BeginAction(
            CharacterState.Moving,
            seconds,
            () =>
            {
                Animate(MoveAnimID, true);
                TryPlayMoveSound();
                Animate(
                    CharacterAnimID.MoveSpeed,
                    moveClipLength > 0 ? moveClipLength / seconds : EffectiveMoveVelocity
                );
                MoveSystem.MoveTo(targetGrid, seconds);
                onStart?.Invoke();
            },
            () =>
            {
                LiftSprite(0);
                if (!MoveSystem.noJumpFlag)
                    Run(Co_StopWalking());
                onComplete?.Invoke();
            }
        );
        return true;
    }

    /// <summary>Pushes are done by <see cref="CharacterMove.PushMoveTo"/>.</summary>
    public virtual bool PerformPushMoveAction(Grid targetGrid, Action? onStart = null, Action? onComplete = null)
    {
        Log.Warning(
            $"[Character] PerformPushMoveAction is a stub and not implemented yet. caller={Object.Name}, "
                + $"target={targetGrid}"
        );
        return false;
    }

    /// <summary>Dashes that way. It breaks what can be broken, and ends before anything else.</summary>
    public virtual bool PerformDashAction(
        Direction direction,
        int maxStep,
        float speed,
        Action? onStart = null,
        Action? onComplete = null
    )
    {
        if (!CanSetOut())
            return false;
        StopAction();
        if (!GoesOnAfter(onStart))
            return true;
        CurrentState = CharacterState.Dash;
        StartAction(Co_Dash(direction, maxStep, speed, onComplete));
        return true;
    }

    /// <param name="speedRateByMoveSpeed">
    /// Seconds in the air at speed 1. Unlike a step, a jump lasts longer the quicker its jumper is.
    /// </param>
    /// <param name="jumpForce">Changes nothing: all jumps are equally high.</param>
    public virtual bool PerformJumpAction(
        Grid? targetGrid,
        float speedRateByMoveSpeed,
        float jumpForce,
        Action? onJumpStart = null,
        Action? onJumpComplete = null
    )
    {
        if (IsRooted || !IsActionEnable())
            return false;
        float seconds = UsableVelocity(MoveSpeed) * speedRateByMoveSpeed;
        BeginAction(
            CharacterState.Jumping,
            seconds,
            () =>
            {
                Animate(JumpAnimID, true);
                if (targetGrid is not null)
                    MoveSystem.JumpTo(targetGrid, seconds, jumpForce);
                onJumpStart?.Invoke();
            },
            () =>
            {
                LiftSprite(0);
                Animate(JumpAnimID, false);
                onJumpComplete?.Invoke();
            }
        );
        return true;
    }

    public virtual bool PerformTeleportAction(Grid? targetGrid, Action? onStart = null, Action? onComplete = null)
    {
        if (targetGrid is not { IsWalkable: true } target || target.HasMainObject() || !CanSetOut())
            return false;
        StopAction();
        StartMoveToGrid(target);
        if (ThisGrid != target)
        {
            Land();
            return false;
        }
        CurrentState = CharacterState.TeleportStart;
        StartAction(Co_Teleport(target, onStart, onComplete));
        return true;
    }

    public static Direction GetOppositeDirection(Direction dir) =>
        dir switch
        {
            Direction.Down => Direction.Up,
            Direction.Left => Direction.Right,
            Direction.Right => Direction.Left,
            Direction.UpLeft => Direction.DownRight,
            Direction.UpRight => Direction.DownLeft,
            Direction.DownLeft => Direction.UpRight,
            Direction.DownRight => Direction.UpLeft,
            _ => Direction.Down,
        };

    /// <summary>The next cell that way; null at the edge and for diagonals.</summary>
    protected internal static Grid? Ahead(Grid from, Direction direction) =>
        GridRepository.Instance.GetGridInDirection(from, direction) is { } next && next != from ? next : null;

    /// <summary>
    /// The legs stop only when no further step follows at once, or they would stand still for a moment on every cell.
    /// </summary>
    protected IEnumerator Co_StopWalking()
    {
        double end = Clock.Time + SecondsBetweenSteps;
        do yield return null;
        while (CurrentState != CharacterState.Moving && !Clock.IsOver(end));
        if (CurrentState != CharacterState.Moving)
            Animate(MoveAnimID, false);
    }

    protected bool TryBreakObstacleBlockingDash(Grid dashGrid, Direction direction)
    {
        if (dashGrid.GridEntity is not GridFeature { BreaksByDash: true } obstacle)
            return false;
        Touch(obstacle, direction);
        return !dashGrid.HasMainObject();
    }

    /// <summary>Whether it is free to act, and stands on a cell that it may leave.</summary>
    bool CanSetOut() => !IsDie && ThisGrid is not null && !IsRooted && IsActionEnable();

    IEnumerator Co_Dash(Direction direction, int maxStep, float speed, Action? onComplete)
    {
        Animate(DashAnimID, true);
        try
        {
            for (int step = 0; step < maxStep && ThisGrid is { } from; step++)
            {
                if (
                    Ahead(from, direction) is not { IsWalkable: true } next
                    || next.HasMainObject() && !TryBreakObstacleBlockingDash(next, direction)
                )
                    break;
                MoveSystem.DashTo(next, speed);
                yield return Wait.Seconds(MoveSystem.StepSeconds / speed);
                LiftSprite(0);
            }
        }
        finally
        {
            Animate(DashAnimID, false);
        }
        CompleteAction(onComplete);
    }

    /// <summary>Hits the thing once with the character's body.</summary>
    void Touch(GridFeature feature, Direction direction) =>
        feature.TakeDamage(
            new DamageInfo
            {
                DamageAmount = 1,
                Attacker = Object,
                Target = feature,
                HitPoint = feature.Vector3Pos,
                IncomingDirection = DirUtil.DirectionToVector3(direction),
                AttackData = AttackInHand,
                IsPlayerSkillAttack = this is Player,
            }
        );

    IEnumerator Co_Teleport(Grid target, Action? onStart, Action? onComplete)
    {
        try
        {
            onStart?.Invoke();
            Animate(CharacterAnimID.TeleportStart, true);
            Collider.IsOn = false;
            // Only then has the animator changed its state.
            yield return Wait.EndOfStep;
            if (Animator is { State.name: CharacterAnimID.TeleportStart } vanishing)
            {
                Shadow.Scale(1, 0, vanishing.Length, Ease.InCubic);
                yield return Wait.Seconds(vanishing.Length);
            }
            ReleasePreviousGrid();
            Land();
            CurrentState = CharacterState.TeleportEnd;
            Animate(CharacterAnimID.TeleportEnd, true);
            Collider.IsOn = true;
            yield return Wait.EndOfStep;
            if (Animator is { State.name: CharacterAnimID.TeleportEnd } appearing)
            {
                Shadow.Scale(0, 1, appearing.Length, Ease.OutCubic);
                yield return Wait.Seconds(appearing.Length);
            }
        }
        finally
        {
            // Stunned, killed or sent home on the way, it stands whole on the cell that it has taken.
            Collider.IsOn = true;
            SettleMove();
            Land();
        }
        // What lies on the cell may stun the character.
        if (GoesOnAfter(() => CompleteMoveToGrid(target)))
            CompleteAction(onComplete);
    }
}
