using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// How a character looks and sounds. No rule ever waits for any of it. The numbers over its head have a file of their
/// own.
/// </summary>
public abstract partial class Character
{
    public const float INVULNERABLE_DURATION_ON_HIT = 0.6f;
    public const float HIT_BLINK_INTERVAL = 0.1f;

    public string idleStateName = "Idle";

    double _nextDamageHitBlinkTime = double.NegativeInfinity;

    protected virtual string MoveAnimID => CharacterAnimID.Move;
    protected virtual string JumpAnimID => CharacterAnimID.Jump;
    protected virtual string DashAnimID => CharacterAnimID.Dash;
    protected virtual string AttackAnimID => CharacterAnimID.Attack;
    protected virtual string HitAnimID => CharacterAnimID.Hit;
    protected virtual string DieAnimID => CharacterAnimID.Die;

    // In seconds.
    protected virtual float HitBlinkDurationOnDamaged => INVULNERABLE_DURATION_ON_HIT;
    protected virtual float HitBlinkIntervalOnDamaged => HIT_BLINK_INTERVAL;
    protected virtual float HitBlinkRetriggerCooldownOnDamaged => 0;

    /// <summary>How white the character gets, from 0 to 1.</summary>
    protected virtual float HitBlinkStrength => 0.75f;

    /// <summary>
    /// The way in which the character looks. Pictures are drawn from the side, so up and down don't turn them.
    /// </summary>
    public override Direction Direction
    {
        get => direction;
        set
        {
            direction = value;
            TurnPicture(value);
            Animate(CharacterAnimID.Direction, (float)value);
        }
    }

    BodyColors Colors => field ??= new(this);
    BodySway Sway => field ??= new(this);

    protected CharacterAudio Voice => field ??= Object.Need<CharacterAudio>();

    /// <summary>Makes the character blink as after a hit. False if it has done so too recently.</summary>
    public bool TryStartDamageHitBlink()
    {
        if (!Clock.IsRealOver(_nextDamageHitBlinkTime))
            return false;
        StartBlinkEffect(HitBlinkDurationOnDamaged, HitBlinkIntervalOnDamaged);
        _nextDamageHitBlinkTime = Clock.RealTime + HitBlinkRetriggerCooldownOnDamaged;
        return true;
    }

    public void StartBlinkEffect(float duration, float interval) => Colors.Flash(HitBlinkStrength, duration, interval);

    /// <summary>Gives the character its own colours back at once, whatever was fading.</summary>
    public void ResetColorInstant() => Colors.Reset();

    /// <summary>Shows a rim of light around the character; black for none.</summary>
    public void SetLightingColorInstant(Color color) => Colors.ShowRim(color);

    /// <summary>
    /// Changes the rim of light from one colour to another. With <paramref name="restore"/> the first one comes back at
    /// the end.
    /// </summary>
    public void ChangeOutLineColorForEnemy(Color startColor, Color endColor, float duration, bool restore)
    {
        if (!IsDie)
            Colors.ChangeRim(startColor, endColor, duration, restore);
    }

    public void CaptureCurrentAsInitialColor() => Colors.Remember();

    /// <param name="restoreDuration">Negative: as long as the way there.</param>
    public void TintTo(Color targetColor, float duration, bool restoreToInitial = false, float restoreDuration = -1) =>
        Colors.Tint(targetColor, duration, SecondsBack(duration, restoreToInitial, restoreDuration));

    /// <inheritdoc cref="TintTo"/>
    public void FadeOut(float duration, bool restoreToInitial = false, float restoreDuration = -1) =>
        Colors.FadeOut(duration, SecondsBack(duration, restoreToInitial, restoreDuration));

    public void FadeIn(float duration) => Colors.FadeIn(duration);

    /// <summary>Turns towards another character; the sides count first. On the same cell it doesn't turn.</summary>
    public void LookAtCharacter(Character? character)
    {
        if (ThisGrid is { } own && character?.ThisGrid is { } other && other != own)
            Direction = WayTo(other);
    }

    public void SetGroggyAnimation(bool isGroggy) => Animate(CharacterAnimID.Groggy, isGroggy);

    /// <param name="hardReset">Also resets all parameters of the animator.</param>
    public void ResetAnimatorToIdle(bool hardReset)
    {
        Animator.IsOn = true;
        Animator.IsFrozen = false;
        if (hardReset)
            Animator.Rebind();
        if (Animator.HasState(idleStateName))
            Animator.Play(idleStateName);
    }

    public virtual void ResetToIdleAnimation()
    {
        Animate(MoveAnimID, false);
        Animate(AttackAnimID, false);
        Animate(JumpAnimID, false);
        Animate(DashAnimID, false);
    }

    public bool TryPlayHitSound() => Voice.PlayHitSound();

    public bool TryPlayDeathSound() => Voice.PlayDeathSound();

    public bool TryPlayAttackSound() => Voice.PlayAttackSound();

    public bool TryPlaySkillChargeSound() => Voice.PlaySkillChargeSound();

    public bool TryPlayChargeReadySound() => Voice.PlayChargeReadySound();

    public bool TryPlaySkillSound() => Voice.PlaySkillSound();

    public bool TryPlaySkillHitSound() => Voice.PlaySkillHitSound();

    public bool TryPlayMoveSound() => Voice.PlayMoveSound();

    public bool TryPlayDropSound() => Voice.PlayDropSound();

    /// <summary>Turns only what is seen. For up and down the picture stays as it is.</summary>
    protected void TurnPicture(Direction way)
    {
        float wide = MathF.Abs(ChildTransform.LocalScale.X);
        if (way is Direction.Left or Direction.UpLeft or Direction.DownLeft)
            ChildTransform.LocalScale = ChildTransform.LocalScale with { X = wide };
        if (way is Direction.Right or Direction.UpRight or Direction.DownRight)
            ChildTransform.LocalScale = ChildTransform.LocalScale with { X = -wide };
    }

    protected void ClearAnimatorParameters()
    {
        foreach (AnimatorParameter parameter in Animator.machine.parameters)
            if (parameter.kind == AnimatorParameterKind.Bool)
                Animator.SetBool(parameter.name, false);
            else if (parameter.kind == AnimatorParameterKind.Trigger)
                Animator.ResetTrigger(parameter.name);
        Animator.Speed = 1;
    }

    /// <summary>Sets a parameter of the animator, if it has that one.</summary>
    protected internal void Animate(string parameter, bool value)
    {
        if (Animator.HasParameter(parameter))
            Animator.SetBool(parameter, value);
    }

    protected void Animate(string parameter, float value)
    {
        if (Animator.HasParameter(parameter))
            Animator.SetFloat(parameter, value);
    }

    /// <summary>Draws the character that high above the ground.</summary>
    internal void LiftSprite(float height) => Sway.Lift(height);

    /// <summary>Draws the character that far from its place until it is told otherwise.</summary>
    protected void Shift(Vector2 cells) => Sway.Shift(cells);

    /// <summary>The picture leans that far at once, and comes softly back.</summary>
    protected void Lean(Vector2 cells) => Sway.Lean(cells);

    /// <summary>The character flinches from a blow.</summary>
    void Recoil(DamageInfo hit)
    {
        const float Cells = 0.2f,
            HeavyCells = 0.05f;
        if (!hit.IsBlow)
            return;
        // Turned away it would flinch or fall, and nobody would see from whom the blow came.
        if (MathF.Abs(hit.IncomingDirection.X) > MathF.Abs(hit.IncomingDirection.Y))
            TurnPicture(hit.IncomingDirection.X > 0 ? Direction.Left : Direction.Right);
        Lean(new Vector2(hit.IncomingDirection.X, hit.IncomingDirection.Y) * (CanBePushed() ? Cells : HeavyCells));
        // A character who walks or strikes goes on with that, and would flinch much later.
        if (Animator.State.name == idleStateName && Animator.HasParameter(HitAnimID))
            Animator.SetTrigger(HitAnimID);
    }

    static float? SecondsBack(float secondsThere, bool comesBack, float seconds) =>
        !comesBack ? null
        : seconds < 0 ? secondsThere
        : seconds;
}
