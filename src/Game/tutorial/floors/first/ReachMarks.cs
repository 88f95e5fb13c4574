using Engine;

/// <summary>
/// Marks the cells that a charged blow reaches, while the player learns to charge. The marks brighten as he charges,
/// and shine when he may let go.
/// </summary>
public sealed class ReachMarks : Component
{
    const float FadeSeconds = 0.15f,
        PromisedAlpha = 0.3f,
        ChargingAlpha = 0.55f;

    readonly List<Sprite> _cells = [];
    Ref<Player> _hero;
    float _alpha;

    /// <summary>Marks the cells above the hero.</summary>
    public static ReachMarks? Make(Player? hero)
    {
        if (hero?.ThisGrid is not { } cell)
            return null;
        Template template = Game.Of<Content>().Get<Template>("reach-marks");
        ReachMarks marks = template.Copy(null, new(cell.x, cell.y)).Need<ReachMarks>();
        marks._hero = hero;
        return marks;
    }

    protected override void Created()
    {
        Object.GetAllInChildren(_cells);
        Show();
    }

    protected override void Update()
    {
        float wanted = _hero.Now is not { IsHoldingActiveSkill: true } hero ? PromisedAlpha
            : hero.thisController.IsChargeSkillReadyToRelease() ? 1
            : ChargingAlpha,
            step = Clock.StepSeconds / FadeSeconds;
        if (_alpha == wanted)
            return;
        _alpha = wanted > _alpha ? Math.Min(wanted, _alpha + step) : Math.Max(wanted, _alpha - step);
        Show();
    }

    void Show()
    {
        foreach (Sprite cell in _cells)
            cell.tint = cell.tint.WithAlpha(_alpha);
    }
}
