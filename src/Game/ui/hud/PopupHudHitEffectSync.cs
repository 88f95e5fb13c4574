/*
 * Flashes an image in a colour for each cause when the bound hero is hurt, healed or gains shield,
 * and when satiety rises. Enabling subscribes to the managers and binds the active hero; Bind
 * moves the health subscriptions from one hero to the next, and disabling undoes both. The
 * handlers only decide whether a change counts, and leave the fade to Flash.
 */
using Engine;

/// <summary>
/// For a popup that hides the HUD while the fight goes on: hits and healing light up its own edges. This game has no
/// such popup; the class is there for others who build on it.
/// </summary>
public sealed class PopupHudHitEffectSync : Component
{
    public Image? hitEffectImage;
    public float hitEffectDuration = 0.5f;

    Routine? _hitEffectRoutine;
    Ref<Player> _player;
    HealthSystem? _health;
    int _lastShieldForHealFlash,
        _lastSatietyForHealFlash;

    protected override void Enabled()
    {
        hitEffectImage ??= Object.FindBelow("HitEffect")?.Get<Image>();
        EventManager events = EventManager.Instance;
        events.OnPlayerSpawned += Bind;
        events.OnPlayerDespawned += HeroLeft;
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        purse.OnSatietyChanged += SatietyChanged;
        _lastSatietyForHealFlash = purse.Satiety;
        // A hero who spawned before this was enabled is not announced again, so he is fetched
        // here.
        Bind(GameManager.Instance.ActivePlayer);
    }

    protected override void Disabled()
    {
        EventManager events = EventManager.Instance;
        events.OnPlayerSpawned -= Bind;
        events.OnPlayerDespawned -= HeroLeft;
        UserCurrencyManager.Instance.OnSatietyChanged -= SatietyChanged;
        Bind(null);
    }

    void HeroLeft(Player player)
    {
        if (_player.Now == player)
            Bind(null);
    }

    void Bind(Player? player)
    {
        // The old hero is let go first, so binding the same one again doesn't subscribe twice.
        // With null, nothing follows.
        if (_health is { } old)
        {
            old.OnDamaged -= Damaged;
            old.OnHealthChanged -= HealthChanged;
            old.OnShieldChanged -= ShieldChanged;
        }
        (_player, _health) = (player, player?.HealthSystem);
        if (_health is not { } health)
            return;
        health.OnDamaged += Damaged;
        health.OnHealthChanged += HealthChanged;
        health.OnShieldChanged += ShieldChanged;
        // The shield he already has is the baseline, and doesn't flash.
        _lastShieldForHealFlash = health.CurrentShield;
    }

    void Damaged(DamageInfo hit)
    {
        if (hit.Taken > 0)
            Flash(HudHitFlash.DamageRgb);
    }

    void HealthChanged(int now, int before, int most)
    {
        if (now > before)
            Flash(HudHitFlash.HealRgb);
    }

    void ShieldChanged(int shield)
    {
        if (shield > _lastShieldForHealFlash)
            Flash(HudHitFlash.ShieldRecoverRgb);
        // Kept after losses, too: 30 to 10 shows nothing, but 10 to 15 flashes, though 15 is less
        // than 30.
        _lastShieldForHealFlash = shield;
    }

    void SatietyChanged(int satiety)
    {
        if (satiety > _lastSatietyForHealFlash)
            Flash(HudHitFlash.SatietyRecoverRgb);
        _lastSatietyForHealFlash = satiety;
    }

    void Flash(Color color)
    {
        // Two fades at once would both write to the same image.
        _hitEffectRoutine?.Stop();
        _hitEffectRoutine = Run(
            HudHitFlash.CoFade(hitEffectImage, color, HudHitFlash.DefaultPeakAlpha, hitEffectDuration)
        );
    }
}
