using System.Numerics;
using Engine;

/// <summary>How it looks and sounds. No rule ever waits for any of it.</summary>
public abstract partial class Character
{
    public const float INVULNERABLE_DURATION_ON_HIT = 0.6f;
    public const float HIT_BLINK_INTERVAL = 0.1f;

    public Vector3 damageNumberOffset;
    public Vector3 shieldNumberOffset = new(0, -0.25f, 0);
    public string idleStateName = "Idle";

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

    public bool TryStartDamageHitBlink() => false;
    public void StartBlinkEffect(float duration, float interval) { }
    protected virtual void HandleDamageNumbers(DamageInfo info) { }

    public void ResetColorInstant() { }
    public void SetLightingColorInstant(Color color) { }
    public void ChangeOutLineColorForEnemy(Color startColor, Color endColor, float duration, bool restore) { }
    public void CaptureCurrentAsInitialColor() { }

    /// <summary>A negative time back is the same as the time there.</summary>
    public void TintTo(Color targetColor, float duration, bool restoreToInitial = false, float restoreDuration = -1) { }
    public void FadeOut(float duration, bool restoreToInitial = false, float restoreDuration = -1) { }
    public void FadeIn(float duration) { }

    public void LookAtCharacter(Character? character) { }
    public void SetGroggyAnimation(bool isGroggy) { }
    public void ResetAnimatorToIdle(bool hardReset) { }
    public virtual void ResetToIdleAnimation() { }

    public bool TryPlayHitSound() => false;
    public bool TryPlayDeathSound() => false;
    public bool TryPlayAttackSound() => false;
    public bool TryPlaySkillChargeSound() => false;
    public bool TryPlayChargeReadySound() => false;
    public bool TryPlaySkillSound() => false;
    public bool TryPlaySkillHitSound() => false;
    public bool TryPlayMoveSound() => false;
    public bool TryPlayDropSound() => false;
}
