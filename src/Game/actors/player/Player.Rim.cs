using Engine;

/// <summary>The light around the hero.</summary>
public partial class Player
{
    /// <summary>
    /// The colour of his rim while red lies on his cell: in a fight eyes rest on the hero or on his foe, not on the
    /// floor. The ring of a charge has it, too.
    /// </summary>
    public Color dangerColor = Color.Parse("#ff3b52");

    /// <summary>The same just before the blow, when the cell is white.</summary>
    public Color blowColor = Color.Parse("#fff6e0");

    /// <summary>In units of the canvas. Wider than that of a foe who is about to strike.</summary>
    public float dangerWidth = 10;

    static readonly Color _noLight = new(0, 0, 0);

    Color _rim = _noLight;

    /// <summary>
    /// Whether the player sees red under the hero. It goes just before its blow lands: until that is over, the hero
    /// <see cref="IsEndangered"/>.
    /// </summary>
    public bool IsWarned => CurrentHp >= 1 && ThisGrid is { } cell && Red.LiesOn(cell);

    protected virtual Color Rim =>
        IsWarned ? dangerColor
        : IsChargingActiveSkill && thisController.IsChargeSkillReadyToRelease() ? chargeBar.readyColor
        : _noLight;

    protected override void LateUpdate()
    {
        base.LateUpdate();
        LookAround();
        Color rim = Rim;
        // Shown in each step, since a hero who is stunned or saved gets his own colours back, without a rim.
        if (rim == _noLight && _rim == _noLight)
            return;
        _rim = rim;
        bool isWarning = rim == dangerColor;
        SetLightingColorInstant(isWarning && ThisGrid is { } cell && Red.IsWhite(cell) ? blowColor : rim);
        if (isWarning)
            Renderer.outlineWidth = dangerWidth;
    }
}
