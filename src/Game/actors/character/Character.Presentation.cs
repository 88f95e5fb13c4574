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
    Vector2 _spritePlace,
        _shadowScale = Vector2.One;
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
        if (Renderer is { } seen)
            _blink = Run(Co_Blink(seen, HitBlinkStrength, duration, interval));
    }

    /// <summary>As it was made, whatever was fading.</summary>
    public void ResetColorInstant()
    {
        _blink?.Stop();
        _tint?.Stop();
        _lighting?.Stop();
        if (Renderer is not { } seen)
            return;
        (seen.tint, seen.flash) = (_initialColor, 0);
        SetLightingColorInstant(new Color(0, 0, 0));
    }

    /// <summary>The rim around it; black for none.</summary>
    public void SetLightingColorInstant(Color color)
    {
        _lightingColor = color;
        if (Renderer is not { } seen)
            return;
        float strength = Math.Max(color.R, Math.Max(color.G, color.B));
        seen.outlineWidth = strength > 0 ? RimWidth : 0;
        if (strength > 0)
            seen.outlineColor = new Color(
                color.R / strength,
                color.G / strength,
                color.B / strength,
                Math.Min(strength, 1) * color.A
            );
    }

    /// <summary>From one rim to another; restored, the first one is back at the end.</summary>
    public void ChangeOutLineColorForEnemy(Color startColor, Color endColor, float duration, bool restore)
    {
        if (IsDie || Renderer is null)
            return;
        _lighting?.Stop();
        _lighting = Run(Co_Lighting(startColor, endColor, duration, restore));
    }

    public void CaptureCurrentAsInitialColor()
    {
        if (Renderer is { } seen)
            _initialColor = seen.tint;
    }

    /// <summary>A negative time back is the same as the time there.</summary>
    public void TintTo(Color targetColor, float duration, bool restoreToInitial = false, float restoreDuration = -1)
    {
        if (Renderer is not { } seen)
            return;
        _tint?.Stop();
        _tint = Run(
            Co_Tint(
                seen,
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
        if (Renderer is { } seen)
            TintTo(seen.tint.WithAlpha(0), duration, restoreToInitial, restoreDuration);
    }

    public void FadeIn(float duration)
    {
        if (Renderer is { } seen)
            TintTo(seen.tint.WithAlpha(_initialColor.A), duration);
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
        if (Animator is not { } animator)
            return;
        animator.IsOn = true;
        animator.IsFrozen = false;
        if (hardReset)
            animator.Rebind();
        if (idleStateName.Length > 0 && animator.HasState(idleStateName))
            animator.Play(idleStateName);
    }

    public virtual void ResetToIdleAnimation()
    {
        Animate(MoveAnimID, false);
        Animate(AttackAnimID, false);
        Animate(JumpAnimID, false);
        Animate(DashAnimID, false);
    }

    public bool TryPlayHitSound() => Voice?.PlayHitSound() ?? false;

    public bool TryPlayDeathSound() => Voice?.PlayDeathSound() ?? false;

    public bool TryPlayAttackSound() => Voice?.PlayAttackSound() ?? false;

    public bool TryPlaySkillChargeSound() => Voice?.PlaySkillChargeSound() ?? false;

    public bool TryPlayChargeReadySound() => Voice?.PlayChargeReadySound() ?? false;

    public bool TryPlaySkillSound() => Voice?.PlaySkillSound() ?? false;

    public bool TryPlaySkillHitSound() => Voice?.PlaySkillHitSound() ?? false;

    public bool TryPlayMoveSound() => Voice?.PlayMoveSound() ?? false;

    public bool TryPlayDropSound() => Voice?.PlayDropSound() ?? false;

    CharacterAudio? Voice => Object.Get<CharacterAudio>();

    /// <summary>Times its usual size.</summary>
    internal void ScaleShadow(Vector2 scale)
    {
        if (ShadowTransform is { } shadow)
            shadow.LocalScale = _shadowScale * scale;
    }

    /// <summary>Only what is seen. Upwards and downwards it stays as it is.</summary>
    protected void TurnPicture(Direction way)
    {
        if (ChildTransform is not { } sprite)
            return;
        float wide = MathF.Abs(sprite.LocalScale.X);
        if (way is Direction.Left or Direction.UpLeft or Direction.DownLeft)
            sprite.LocalScale = sprite.LocalScale with { X = wide };
        if (way is Direction.Right or Direction.UpRight or Direction.DownRight)
            sprite.LocalScale = sprite.LocalScale with { X = -wide };
    }

    /// <summary>Not every animator knows every word.</summary>
    protected internal void Animate(string parameter, bool value)
    {
        if (Animator is { } animator && animator.HasParameter(parameter))
            animator.SetBool(parameter, value);
    }

    protected void Animate(string parameter, float value)
    {
        if (Animator is { } animator && animator.HasParameter(parameter))
            animator.SetFloat(parameter, value);
    }

    void RememberLooks()
    {
        CaptureCurrentAsInitialColor();
        _spritePlace = ChildTransform?.LocalPosition ?? default;
        _shadowScale = ShadowTransform?.LocalScale ?? Vector2.One;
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
