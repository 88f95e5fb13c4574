using System.Collections;
using System.Numerics;
using Engine;

/// <summary>How a hero steps and slides, and how it is stopped.</summary>
public partial class Player
{
    /// <summary>The foot that goes first: 0 or 1.</summary>
    protected int moveStepType;
    Routine? _crouching;

    /// <summary>Something has ended a step, such as a pause, but it still carries the hero to this cell.</summary>
    Grid? _carriedTo;

    /// <summary>Whether something is about to hit the hero where he stands, or does so now.</summary>
    internal bool IsEndangered => ThisGrid is { } cell && Red.Endangers(cell);

    /// <summary>Whoever has pressed in time to step out of the red counts as gone.</summary>
    internal override Grid? StruckGrid => thisController.Flight.CountsAsOn ?? ThisGrid;

    /// <summary>Whether something keeps the hero on his cell, however much he wants to leave.</summary>
    internal bool IsHeldFast => IsRooted || ConditionHandler.IsHelpless || MoveSystem.IsSticky;

    /// <summary>
    /// Whether he can step now. All else has to wait until his last blow is over. Whoever is still carried on arrives
    /// first, or what lies on that cell would never hear of him.
    /// </summary>
    internal bool IsFreeToStep => !IsCarriedOn && (IsActionEnable() || CanInterruptAttackWithMove());

    bool IsCarriedOn => MoveSystem.IsMoving && _carriedTo is { } cell && cell == ThisGrid;

    internal override void LoseWay() => thisController.Wishes.LoseWay();

    protected virtual string MoveTypeAnimID => PlayerAnimID.MoveType;

    /// <summary>
    /// A blow may be cut short by a step once it has lasted as long as one, and has struck as often as it will. A skill
    /// never.
    /// </summary>
    public bool CanInterruptAttackWithMove() =>
        CurrentState == CharacterState.Attacking
        && activeMainAttack is { } attack
        && IsNormalAttackData(attack)
        && attackTimingIndex >= BlowsOf(attack)
        && TimeInCurrentAction >= MoveSeconds - Clock.Slack
        && !IsRooted
        && !ConditionHandler.IsHelpless;

    /// <summary>
    /// Shows a press at once, whatever comes of it: the hero's picture turns that way and crouches.
    /// </summary>
    public void Gather(Direction way)
    {
        const float Cells = 0.1f;
        if (way == Direction.Common || !IsActionEnable())
            return;
        TurnPicture(way);
        Vector3 back = -Cells * DirUtil.DirectionToVector3(way);
        Lean(new(back.X, back.Y));
        if (_crouching is null or { HasEnded: true })
            _crouching = Run(Co_Crouch());
    }

    /// <summary>
    /// Shows that something stands in the hero's way. His hat may hide it, and then the player would think that the key
    /// wasn't noticed.
    /// </summary>
    public void Bump(Direction way)
    {
        const float Cells = 0.22f;
        Vector3 ahead = Cells * DirUtil.DirectionToVector3(way);
        Lean(new(ahead.X, ahead.Y));
    }

    /// <summary>
    /// Shows that the hero doesn't take a step though nothing stands in his way. A bump alone may be missed in a fight,
    /// and then the player would think that his press was lost.
    /// </summary>
    public void Refuse(Direction way)
    {
        Bump(way);
        ShowInVain();
    }

    /// <summary>Onto its own cell it is a hop on the spot.</summary>
    public override bool PerformMoveAction(Grid targetGrid, Action? onStart = null, Action? onComplete = null)
    {
        if (ThisGrid is not { } from || !MoveSystem.CanMoveTo(targetGrid))
            return false;
        bool interrupts = CanInterruptAttackWithMove();
        if (IsRooted || !interrupts && !IsActionEnable())
            return false;
        if (targetGrid != from && !targetGrid.Reserve(this))
            return false;
        if (interrupts)
            CancelCurrentActionAndIdle(false, true);
        // A blow can also be cut short on ice, where no step can begin.
        if (!IsActionEnable())
        {
            targetGrid.ReleaseReservation(this);
            return false;
        }
        KarmaManager.Instance.NotifyPlayerAboutToMove(from, targetGrid);
        float seconds = MoveSeconds;
        BeginAction(
            CharacterState.Moving,
            seconds,
            () =>
            {
                ShowStep(seconds);
                MoveSystem.MoveTo(targetGrid, seconds);
                onStart?.Invoke();
            },
            () =>
            {
                LiftSprite(0);
                Run(Co_StopWalking());
                onComplete?.Invoke();
            }
        );
        GameManager.Instance.TryAdvanceCombatRoomFromEntryToActive("Move");
        return true;
    }

    /// <summary>
    /// Slides the hero over ice, whatever it was doing. The caller looks after the cells and ends the slide.
    /// </summary>
    public bool PerformSlipAction(Grid targetGrid, Action? onComplete = null)
    {
        const float Quicker = 0.8f,
            PartOnTheWay = 0.98f;
        if (IsDie || IsRooted || !MoveSystem.CanMoveTo(targetGrid))
            return false;
        float seconds = MoveSeconds * Quicker;
        StopAction();
        CurrentActionDuration = seconds;
        TimeInCurrentAction = 0;
        CurrentState = CharacterState.Moving;
        Animate(MoveAnimID, false);
        Animate(CharacterAnimID.Slip, true);
        MoveSystem.SlipTo(targetGrid, seconds * PartOnTheWay);
        StartAction(ActionRoutine(seconds, () =>
            {
                LiftSprite(0);
                CompleteAction(onComplete);
            }));
        return true;
    }

    /// <summary>Ends whatever the hero does. A step that has begun still carries it to its cell.</summary>
    /// <param name="hardResetAnimator">Also forgets all that the animator was told.</param>
    /// <param name="cleanupChannelActions">Also ends what the hero keeps up by holding.</param>
    public void CancelCurrentActionAndIdle(bool hardResetAnimator, bool cleanupChannelActions)
    {
        if (cleanupChannelActions)
            OnForcedActionCleanup();
        _carriedTo = IsCarriedOn || CurrentState == CharacterState.Moving ? ThisGrid : null;
        StopAction();
        if (CurrentState == CharacterState.Casting)
            CancelCasting();
        ThisGrid?.ReleaseReservation(this);
        LiftSprite(0);
        if (hardResetAnimator)
            ResetAnimatorToIdle(true);
        else
            ClearAnimatorParameters();
        ConditionHandler.ShowHelplessness();
        ClearAttackSequence();
        CurrentActionDuration = 0;
        TimeInCurrentAction = 0;
        CurrentState = CharacterState.Idle;
        HideChargeBar(true);
    }

    public override void CancelCurrentAction()
    {
        if (CurrentState == CharacterState.Casting)
            CancelCasting();
        base.CancelCurrentAction();
    }

    /// <summary>Here heroes stop what they do for as long as a press is held.</summary>
    protected virtual void OnForcedActionCleanup() { }

    /// <summary>Shows a step in which the other foot goes first than in the one before.</summary>
    void ShowStep(float seconds)
    {
        ObjectPoolManager.Instance.Get<Effect>(
            (int)PlayerEffectType.PlayerJump,
            Object.Position,
            category: EffectCategory.Player
        );
        TryPlayMoveSound();
        moveStepType = 1 - moveStepType;
        Animate(MoveAnimID, true);
        Animate(MoveTypeAnimID, moveStepType);
        Animate(CharacterAnimID.MoveSpeed, moveClipLength / seconds);
        Animator.Play("Move", moveStepType * StepOfClip);
    }

    /// <summary>The picture goes down in the very step of the press, and up again as the hero sets out.</summary>
    IEnumerator Co_Crouch()
    {
        const float Low = 0.8f,
            Seconds = 0.2f;
        double start = Clock.Time;
        try
        {
            while (!Clock.IsOver(start + Seconds))
            {
                Bend(float.Lerp(Low, 1, Ease.InQuad.At((float)(Clock.Time - start) / Seconds)));
                yield return null;
            }
        }
        finally
        {
            Bend(1);
        }
    }

    /// <summary>Squashes the picture to that part of its usual height, in which both scales are equal.</summary>
    void Bend(float tall) =>
        ChildTransform.LocalScale = ChildTransform.LocalScale with
        {
            Y = MathF.Abs(ChildTransform.LocalScale.X) * tall,
        };
}
