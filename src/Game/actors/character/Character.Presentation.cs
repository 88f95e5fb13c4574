using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>How it looks and sounds. No rule ever waits for any of it. Its numbers have a file of their own.</summary>
public abstract partial class Character
{
    public const float INVULNERABLE_DURATION_ON_HIT = 0.6f;
    public const float HIT_BLINK_INTERVAL = 0.1f;

    /// <summary>In units of the canvas, for the rim that warns of an attack.</summary>
    const float RimWidth = 5;

    public string idleStateName = "Idle";

    Color _initialColor = Color.White,
        _lightingColor;
    Vector2 _spritePlace;
    Routine? _blink,
        _tint,
        _lighting;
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

    /// <summary>How white it gets, from 0 to 1.</summary>
    protected virtual float HitBlinkStrength => 0.75f;

    /// <summary>Drawn looking left, so only the sides turn the picture.</summary>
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

    /// <summary>False while the last one is too fresh.</summary>
    public bool TryStartDamageHitBlink()
    {
        if (!Clock.IsRealOver(_nextDamageHitBlinkTime))
            return false;
        StartBlinkEffect(HitBlinkDurationOnDamaged, HitBlinkIntervalOnDamaged);
        _nextDamageHitBlinkTime = Clock.RealTime + Math.Max(HitBlinkRetriggerCooldownOnDamaged, 0);
        return true;
    }

    public void StartBlinkEffect(float duration, float interval)
    {
        _blink?.Stop();
        _blink = Run(Co_Blink(Renderer, HitBlinkStrength, duration, interval));
    }

    /// <summary>As it was made, whatever was fading.</summary>
    public void ResetColorInstant()
    {
        _blink?.Stop();
        _tint?.Stop();
        _lighting?.Stop();
        (Renderer.tint, Renderer.flash) = (_initialColor, 0);
        SetLightingColorInstant(new Color(0, 0, 0));
    }

    /// <summary>The rim around it; black for none.</summary>
    public void SetLightingColorInstant(Color color)
    {
        _lightingColor = color;
        float strength = Math.Max(color.R, Math.Max(color.G, color.B));
        Renderer.outlineWidth = strength > 0 ? RimWidth : 0;
        if (strength > 0)
            Renderer.outlineColor = new Color(
                color.R / strength,
                color.G / strength,
                color.B / strength,
                Math.Min(strength, 1) * color.A
            );
    }

    /// <summary>From one rim to another; restored, the first one is back at the end.</summary>
    public void ChangeOutLineColorForEnemy(Color startColor, Color endColor, float duration, bool restore)
    {
        if (IsDie)
            return;
        _lighting?.Stop();
        _lighting = Run(Co_Lighting(startColor, endColor, duration, restore));
    }

    public void CaptureCurrentAsInitialColor()
    {
        _initialColor = Renderer.tint;
    }

    /// <summary>A negative time back is the same as the time there.</summary>
    public void TintTo(Color targetColor, float duration, bool restoreToInitial = false, float restoreDuration = -1)
    {
        _tint?.Stop();
        _tint = Run(
            Co_Tint(
                Renderer,
                targetColor,
                duration,
                restoreToInitial
                    ? restoreDuration < 0
                        ? duration
                        : restoreDuration
                    : null
            )
        );
    }

    public void FadeOut(float duration, bool restoreToInitial = false, float restoreDuration = -1)
    {
        TintTo(Renderer.tint.WithAlpha(0), duration, restoreToInitial, restoreDuration);
    }

    public void FadeIn(float duration)
    {
        TintTo(Renderer.tint.WithAlpha(_initialColor.A), duration);
    }

    /// <summary>To the side first; on the same cell it stays as it is.</summary>
    public void LookAtCharacter(Character? character)
    {
        if (ThisGrid is { } own && character?.ThisGrid is { } other && other != own)
            Direction = WayTo(other);
    }

    public void SetGroggyAnimation(bool isGroggy) => Animate(CharacterAnimID.Groggy, isGroggy);

    /// <param name="hardReset">Also forgets all that the animator was told.</param>
    public void ResetAnimatorToIdle(bool hardReset)
    {
        Animator.IsOn = true;
        Animator.IsFrozen = false;
        if (hardReset)
            Animator.Rebind();
        if (idleStateName.Length > 0 && Animator.HasState(idleStateName))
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

    CharacterAudio Voice => field ??= Object.Need<CharacterAudio>();

    /// <summary>Only what is seen. Upwards and downwards it stays as it is.</summary>
    protected void TurnPicture(Direction way)
    {
        float wide = MathF.Abs(ChildTransform.LocalScale.X);
        if (way is Direction.Left or Direction.UpLeft or Direction.DownLeft)
            ChildTransform.LocalScale = ChildTransform.LocalScale with { X = wide };
        if (way is Direction.Right or Direction.UpRight or Direction.DownRight)
            ChildTransform.LocalScale = ChildTransform.LocalScale with { X = -wide };
    }

    /// <summary>Not every animator knows every word.</summary>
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

    void RememberLooks()
    {
        CaptureCurrentAsInitialColor();
        _spritePlace = ChildTransform.LocalPosition;
    }

    /// <summary>
    /// Short flashes, at the start of every other interval. Between them the face says that it hurts.
    /// </summary>
    static IEnumerator Co_Blink(Sprite seen, float strength, float duration, float interval)
    {
        const float FlashSeconds = 0.05f;
        float lit = Math.Min(FlashSeconds, interval);
        try
        {
            for (float passed = 0; passed < duration - 1e-4f; passed += 2 * interval)
            {
                seen.flash = strength;
                yield return Wait.Seconds(lit);
                seen.flash = 0;
                yield return Wait.Seconds(2 * interval - lit);
            }
        }
        finally
        {
            seen.flash = 0;
        }
    }

    IEnumerator Co_Lighting(Color from, Color to, float duration, bool restore)
    {
        for (float passed = 0; passed < duration; passed += Clock.Delta)
        {
            SetLightingColorInstant(Color.Mix(from, to, passed / duration));
            yield return null;
        }
        SetLightingColorInstant(restore ? from : to);
    }

    IEnumerator Co_Tint(Sprite seen, Color to, float duration, float? secondsBack)
    {
        yield return Co_Blend(seen, seen.tint, to, duration);
        if (secondsBack is { } back)
            yield return Co_Blend(seen, to, _initialColor, back);
    }

    IEnumerator Co_Blend(Sprite seen, Color from, Color to, float duration)
    {
        for (float passed = Clock.Delta; passed < duration; passed += Clock.Delta)
        {
            seen.tint = Color.Mix(from, to, passed / duration);
            yield return null;
        }
        seen.tint = to;
    }
}
