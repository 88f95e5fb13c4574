using Engine;

/// <summary>The health of an enemy, shown for a while after each hit.</summary>
public sealed class HpBarBehaviour : Component
{
    public Bar? hpBar, hpBarBack, frame, backGround;

    /// <summary>The part of the way that the back bar catches up in a second.</summary>
    public float lerpSpeed = 1;
    public float visibilityTime = 3;

    HealthSystem? _health;
    float _initialWidth = 1;
    double _hideAt = double.PositiveInfinity;

    public void Initialize(HealthSystem? targetHealthSystem)
    {
        StopListening();
        _health = targetHealthSystem;
        if (_health is null) return;
        _initialWidth = 1;
        ShowPart((float)_health.HealthRatio);
        _health.OnHealthChanged += ShowHealth;
        _health.OnExtendedBossHealthChanged += ShowLongHealth;
        _health.OnDamaged += Show;
        SetAlpha(0);
    }

    /// <summary>After its room was off, hidden until the next hit.</summary>
    protected override void Enabled() => Initialize(_health);

    protected override void Update()
    {
        // No routine, or each of a hundred hits a second would start one.
        if (Clock.IsOver(_hideAt)) SetAlpha(0);
        if (hpBar is not null && hpBarBack is not null) hpBarBack.size.X += (hpBar.size.X - hpBarBack.size.X) * Math.Clamp(Clock.Delta * lerpSpeed, 0, 1);
    }

    protected override void Disabled() => StopListening();

    void StopListening()
    {
        if (_health is null) return;
        _health.OnHealthChanged -= ShowHealth;
        _health.OnExtendedBossHealthChanged -= ShowLongHealth;
        _health.OnDamaged -= Show;
    }

    void ShowHealth(int current, int previous, int most) => ShowPart(most > 0 ? (float)current / most : 0);
    void ShowLongHealth(long current, long previous, long most) => ShowPart(most > 0 ? (float)((double)current / most) : 0);

    void ShowPart(float part)
    {
        if (hpBar is not null) hpBar.size.X = part * _initialWidth;
    }

    void Show(DamageInfo hit)
    {
        SetAlpha(1);
        _hideAt = Clock.Time + visibilityTime;
    }

    void SetAlpha(float alpha)
    {
        _hideAt = double.PositiveInfinity;
        SetAlpha(hpBar, alpha);
        SetAlpha(hpBarBack, alpha);
        SetAlpha(frame, alpha);
        SetAlpha(backGround, alpha);
    }

    static void SetAlpha(Bar? bar, float alpha)
    {
        if (bar is not null) bar.tint = bar.tint.WithAlpha(alpha);
    }
}
