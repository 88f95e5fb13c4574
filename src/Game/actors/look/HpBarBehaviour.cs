using Engine;

/// <summary>The health of an enemy, shown for a while after each hit.</summary>
public sealed class HpBarBehaviour : Component
{
    const float OverHead = 0.1f;

    public required Bar hpBar,
        hpBarBack,
        frame,
        backGround;

    /// <summary>The part of the way that the back bar catches up in a second.</summary>
    public float lerpSpeed = 1;
    public float visibilityTime = 3;

    HealthSystem? _health;
    float _usualHeight;
    bool _isAway;
    double _hideAt = double.PositiveInfinity;

    Character Owner => field ??= Object.NeedInParents<Character>();

    /// <summary>
    /// Whether the hero stands right below. His hat would hide a bar at the foe's feet, so it goes over the foe's head.
    /// </summary>
    bool IsOverHero =>
        Owner.ThisGrid is { } stands && GridRepository.Instance.GetGridAt(stands.x, stands.y - 1)?.GridEntity is Player;

    public void Initialize(HealthSystem? targetHealthSystem)
    {
        StopListening();
        _health = targetHealthSystem;
        if (_health is null)
            return;
        ShowPart((float)_health.HealthRatio);
        // The foe's last life may have left it empty, and then it couldn't show what the first hit takes.
        hpBarBack.size.X = hpBar.size.X;
        _health.OnHealthChanged += ShowHealth;
        _health.OnExtendedBossHealthChanged += ShowLongHealth;
        _health.OnDamaged += Show;
        SetAlpha(0);
    }

    protected override void Created() => _usualHeight = Object.LocalPosition.Y;

    /// <summary>When its room is switched on again, the bar is hidden until the next hit.</summary>
    protected override void Enabled() => Initialize(_health);

    protected override void Update()
    {
        Follow();
        HideWithOwner();
        // No routine, or each of a hundred hits a second would start one.
        if (Clock.IsOver(_hideAt))
            SetAlpha(0);
        hpBarBack.size.X += (hpBar.size.X - hpBarBack.size.X) * Math.Clamp(Clock.Delta * lerpSpeed, 0, 1);
    }

    protected override void Disabled() => StopListening();

    void Follow()
    {
        // The bar is drawn with its owner's row, or it would lie across the eyes of a character who stands below.
        Sprite body = Owner.Renderer;
        if (frame.order != body.order)
            SetOrder(body.order);
        float height = IsOverHero ? body.Bounds.Most.Y - Owner.Object.Position.Y + OverHead : _usualHeight;
        if (Object.LocalPosition.Y != height)
            Object.LocalPosition = Object.LocalPosition with { Y = height };
    }

    /// <summary>The bar of an enemy who dives away would lie on the floor alone.</summary>
    void HideWithOwner()
    {
        if (Owner is not Enemy { IsVanished: var isAway } || isAway == _isAway)
            return;
        _isAway = isAway;
        ShowAll(!isAway && double.IsFinite(_hideAt) ? 1 : 0);
    }

    void StopListening()
    {
        if (_health is null)
            return;
        _health.OnHealthChanged -= ShowHealth;
        _health.OnExtendedBossHealthChanged -= ShowLongHealth;
        _health.OnDamaged -= Show;
    }

    void ShowHealth(int current, int previous, int most) => ShowPart(most > 0 ? (float)current / most : 0);

    void ShowLongHealth(long current, long previous, long most) =>
        ShowPart(most > 0 ? (float)((double)current / most) : 0);

    void ShowPart(float part)
    {
        hpBar.size.X = part;
        // An empty bar over somebody who falls says nothing.
        if (part <= 0)
            SetAlpha(0);
    }

    void Show(DamageInfo hit)
    {
        if (_health is not { HealthRatio: > 0 })
            return;
        SetAlpha(1);
        _hideAt = Clock.Time + visibilityTime;
    }

    void SetOrder(int order)
    {
        foreach (Bar bar in (ReadOnlySpan<Bar>)[hpBar, hpBarBack, frame, backGround])
            bar.order = order;
    }

    void SetAlpha(float alpha)
    {
        _hideAt = double.PositiveInfinity;
        ShowAll(alpha);
    }

    void ShowAll(float alpha) => Bar.Show(alpha, hpBar, hpBarBack, frame, backGround);
}
