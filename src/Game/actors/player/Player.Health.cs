using Audio.BGM;
using Engine;

/// <summary>What a hit does to a hero, and how its health is seen and heard.</summary>
public partial class Player
{
    public const float BaseHitInvincibilityDuration = 0.5f;
    public const float StoneHitInvincibilityBonusDuration = 1;

    bool? _bgmLowPassActive;
    int _lastShieldForHealFlashEffect;

    // A hero blinks for long, and the player must still see which way he looks.
    protected override float HitBlinkStrength => 0.6f;

    /// <param name="chance">For the longer time, from 0 to 1.</param>
    public static float CalculateHitInvincibilityDuration(float chance, float randomValue) =>
        BaseHitInvincibilityDuration
        + (ShouldExtendHitInvincibility(chance, randomValue) ? StoneHitInvincibilityBonusDuration : 0);

    public static bool ShouldExtendHitInvincibility(float chance, float randomValue) =>
        Math.Clamp(randomValue, 0, 1) < Math.Clamp(chance, 0, 1);

    /// <summary>The hero blinks for as long as nothing can hurt it, unless another time is given.</summary>
    public void ApplyInvincibilityWithBlink(float duration, float? blinkDuration = null)
    {
        StartBlinkEffect(blinkDuration ?? duration, HIT_BLINK_INTERVAL);
        HealthSystem.ApplyImmortal(duration);
    }

    /// <summary>The music is told only when it changes.</summary>
    public void ApplyBgmLowPass(bool active)
    {
        if (_bgmLowPassActive == active)
            return;
        _bgmLowPassActive = active;
        Bgm.Raise(active ? BgmEvent.LowHp : BgmEvent.HpRecovered);
    }

    protected override void HandleDamaged(DamageInfo info)
    {
        float seconds = BaseHitInvincibilityDuration;
        if (StoneManager.Instance.GetEquippedInvincibilityOnHitChance() is > 0 and float chance)
            seconds = CalculateHitInvincibilityDuration(chance, (float)Game.Of<IChance>().NextDouble());
        ApplyInvincibilityWithBlink(seconds, seconds - BaseHitInvincibilityDuration + INVULNERABLE_DURATION_ON_HIT);
        TryPlayHitSound();
    }

    void ListenToHealth()
    {
        HealthSystem.OnHealthChanged += UpdateRuntimeHealth;
        HealthSystem.OnHealthChanged += HandleHitEffectHeal;
        HealthSystem.OnHealthChanged += HandleHpAlert;
        HealthSystem.OnShieldChanged += UpdateRuntimeShield;
        HealthSystem.OnShieldChanged += HandleShieldRecoverHitEffect;
        HealthSystem.OnDamaged += HandleHitEffectDamage;
        HealthSystem.OnDamaged += TellHit;
        _lastShieldForHealFlashEffect = HealthSystem.CurrentShield;
        HandleHpAlert(HealthSystem.CurrentHp, HealthSystem.CurrentHp, HealthSystem.MaxHp);
    }

    void StopListeningToHealth()
    {
        HealthSystem.OnHealthChanged -= UpdateRuntimeHealth;
        HealthSystem.OnHealthChanged -= HandleHitEffectHeal;
        HealthSystem.OnHealthChanged -= HandleHpAlert;
        HealthSystem.OnShieldChanged -= UpdateRuntimeShield;
        HealthSystem.OnShieldChanged -= HandleShieldRecoverHitEffect;
        HealthSystem.OnDamaged -= HandleHitEffectDamage;
        HealthSystem.OnDamaged -= TellHit;
    }

    void HandleHpAlert(int newHp, int prevHp, int maxHp)
    {
        bool isLow = HealthSystem.IsLow;
        FixedCanvasManager.InstanceOrNone?.SetHpAlertActive(isLow);
        // Music is muffled for the dead too, but not for a hero whose life hasn't begun yet.
        ApplyBgmLowPass(newHp >= 1 ? isLow : maxHp > 0);
    }

    static void HandleHitEffectDamage(DamageInfo info) => FixedCanvasManager.InstanceOrNone?.FlashHitEffectDamage();

    static void TellHit(DamageInfo info)
    {
        CampaignRunObjectiveTracker.RecordPlayerHit();
        EventManager.Instance.OnPlayerHit?.Invoke(info);
    }

    static void HandleHitEffectHeal(int newHp, int prevHp, int maxHp)
    {
        if (newHp > prevHp)
            FixedCanvasManager.InstanceOrNone?.FlashHitEffectHeal();
    }

    void HandleShieldRecoverHitEffect(int newShield)
    {
        if (newShield > _lastShieldForHealFlashEffect)
            FixedCanvasManager.InstanceOrNone?.FlashHitEffectShieldRecover();
        _lastShieldForHealFlashEffect = newShield;
    }
}
