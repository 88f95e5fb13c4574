/*
 * Mirrors the life and shield of the current hero into three sliders and a text. While enabled, it
 * follows spawns and despawns, and Bind moves its listeners from one HealthSystem to the next. A
 * change of life or shield leads to Refresh, which reads the values anew and leaves hpSubSlider to
 * Drain. A hit also makes hitAlert blink, apart from the bars.
 */
using System.Globalization;
using Engine;

/// <summary>
/// The hero's life, what he has just lost of it, and his shield, on one scale. The largest of them fills the bar.
/// </summary>
public sealed class HealthShieldBarUI : Component
{
    public required Slider hpSlider,
        hpSubSlider,
        shieldSlider;
    public required Text hpText;
    public float hpSubBarAnimDuration = 0.5f;
    public Ease hpSubBarEase = Ease.OutQuad;

    /// <summary>Lights up with each hit.</summary>
    public required Image hitAlert;

    const float BlinkSeconds = 0.15f;

    /// <summary>The text that says what a shield does.</summary>
    const string ShieldNote = "hud.shield";

    Ref<Player> _player;
    HealthSystem? _health;
    Tween? _draining;

    public void Refresh()
    {
        if (_health is not { IsInitialized: true } health)
            return;
        int now = health.CurrentHp;
        int most = health.MaxHp;
        int shield = health.CurrentShield;
        hpText.Value =
            $"{Compact(now)}/{Compact(most)}{(shield > 0 ? $" <sprite=icons/shield>{Compact(shield)}" : "")}";
        // With 80 of 100 life and a shield of 150 the scale is 150, so life fills 53% of the bar.
        // The 1 keeps the range above zero.
        int scale = Math.Max(1, Math.Max(most, shield));
        Set(hpSlider, now, scale);
        Set(shieldSlider, shield, scale);
        // IsOn still holds the state of the last refresh here, so the note is told only when a
        // shield appears. This must stay ahead of the assignment below.
        if (shield > 0 && !shieldSlider.Object.IsOn)
            Game.Own<FirstNotes>().TellInFight(ShieldNote);
        shieldSlider.Object.IsOn = shield > 0;
        Drain(now, scale);
    }

    /// <summary>Shorter than the counters' numbers: 1,500 is 1.5K.</summary>
    static string Compact(int value) =>
        value switch
        {
            >= 1_000_000_000 => (value / 1e9).ToString("0.0B", Texts.Writing),
            >= 1_000_000 => (value / 1e6).ToString("0.0M", Texts.Writing),
            >= 1_000 => (value / 1e3).ToString("0.0K", Texts.Writing),
            _ => value.ToString(CultureInfo.InvariantCulture),
        };

    protected override void Enabled()
    {
        EventManager events = EventManager.Instance;
        events.OnPlayerSpawned += Bind;
        events.OnPlayerDespawned += HeroLeft;
        // The hero may have spawned before this was enabled. Without one, the bar is emptied.
        Bind(GameManager.Instance.ActivePlayer);
    }

    protected override void Disabled()
    {
        EventManager events = EventManager.Instance;
        events.OnPlayerSpawned -= Bind;
        events.OnPlayerDespawned -= HeroLeft;
        StopListening();
    }

    void HeroLeft(Player player)
    {
        // When another hero is already bound, the old one's leaving doesn't empty the bar.
        if (_player.Now == player)
            Bind(null);
    }

    void Bind(Player? player)
    {
        // Has to run while _health is still the old one, or that would go on calling this bar.
        StopListening();
        _player = player;
        _health = player?.HealthSystem;
        if (_health is not { } health)
        {
            Empty();
            return;
        }
        health.OnHealthChanged += HealthChanged;
        health.OnShieldChanged += ShieldChanged;
        health.OnDamaged += Blink;
        Refresh();
        // Other code that hears of the new hero later in this step may still change his health.
        After(0, Refresh);
    }

    void StopListening()
    {
        if (_health is not { } health)
            return;
        health.OnHealthChanged -= HealthChanged;
        health.OnShieldChanged -= ShieldChanged;
        health.OnDamaged -= Blink;
    }

    void HealthChanged(int now, int before, int most) => Refresh();

    void ShieldChanged(int shield) => Refresh();

    void Empty()
    {
        hpText.Value = "";
        // A drain still running would write its value over the zero.
        _draining?.Kill();
        Set(hpSlider, 0, 1);
        Set(hpSubSlider, 0, 1);
        Set(shieldSlider, 0, 1);
        shieldSlider.Object.IsOn = false;
    }

    /// <summary>Lost life stays visible for a moment; gained life is shown at once.</summary>
    void Drain(int now, int scale)
    {
        _draining?.Kill();
        // A second hit goes on from where the bar stands: after 100 to 70, a hit to 50 at a shown
        // 85 drains from 85. Healing to 90 there jumps to 90.
        float shown = Math.Min(hpSubSlider.value, scale);
        bool isLost = now < shown - 0.001f;
        Set(hpSubSlider, isLost ? shown : now, scale);
        if (isLost)
            _draining = Game
                .Tweens.ValueTo(
                    hpSubSlider,
                    () => hpSubSlider.value,
                    value => hpSubSlider.Set(value),
                    now,
                    hpSubBarAnimDuration
                )
                .With(hpSubBarEase);
    }

    void Blink(DamageInfo info)
    {
        // Hits in quick succession restart the blink instead of piling up. One blink takes twice
        // BlinkSeconds, 0.3 seconds.
        Game.Tweens.Kill(hitAlert);
        Tween FadeTo(float alpha) =>
            Game.Tweens.ValueTo(
                hitAlert,
                () => hitAlert.tint.A,
                value => hitAlert.tint = hitAlert.tint.WithAlpha(value),
                alpha,
                BlinkSeconds
            );
        Game.Tweens.Sequence(hitAlert).Append(FadeTo(1)).Append(FadeTo(0));
    }

    static void Set(Slider bar, float value, int most)
    {
        bar.most = most;
        bar.Set(value);
    }
}
