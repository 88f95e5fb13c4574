using Engine;

/// <summary>
/// A thing that does something when the hero touches it. Its name appears when he stands near it, in the same row or
/// column, or when the mouse points at it.
/// </summary>
public abstract class NamedFeature : GridFeature, IInteractable
{
    /// <summary>
    /// Heights for a name that would otherwise lie over the hero, in cells above the middle of the thing's own cell.
    /// </summary>
    const float Below = -0.65f,
        Above = 1.36f;

    /// <summary>
    /// In cells: how high a name is, and how far the hero reaches below and above the middle of his cell.
    /// </summary>
    const float NameHeight = 0.4f,
        HeroFeet = 0.4f,
        HeroHead = 0.9f;

    /// <summary>Empty for something without a name.</summary>
    public string nameLocalizationKey = "";
    public Color nameColor = Color.White;

    /// <summary>The usual height of the name, in cells above the middle of the thing's own cell.</summary>
    public float messageYOffset = 1.2f;

    /// <summary>From how many cells away the hero reads the name.</summary>
    public int detectionRange = 1;

    /// <summary>The height at which the name is shown now; null while it isn't.</summary>
    float? _shownAt;

    public virtual bool IsLow => false;
    public virtual bool OpensInPassing => true;

    /// <summary>The mouse points at the thing.</summary>
    internal bool IsPointedAt { get; set; }

    /// <summary>There is something new here, so the name is shown however far away the hero is.</summary>
    protected virtual bool HasNews => false;

    public virtual void Interact(Player player) { }

    protected override void Update()
    {
        if (
            nameLocalizationKey.Length == 0
            || ThisGrid is not { } cell
            || GameManager.Instance.ActivePlayer?.ThisGrid is not { } hero
        )
            return;
        InGameMessageManager messages = InGameMessageManager.Instance;
        // A speech bubble would lie over the name of whoever speaks, and a warning would rise over the names near it.
        bool isSeen =
            (HasNews || IsPointedAt || ObjectRangeDetector.Plus(cell, hero, detectionRange))
            && WorldSpaceCanvasRoot.Instance.CurrentSpeechBubble?.Speaker != Object
            && !messages.IsWarning;
        float? due = isSeen ? HeightBeside(hero.pos - cell.pos) : null;
        if (due == _shownAt)
            return;
        _shownAt = due;
        if (due is { } height)
            messages.ShowPersistentLocalizedMessage(nameLocalizationKey, Object, nameColor, height);
        else
            messages.HidePersistentMessage(Object);
    }

    protected override void Disabled()
    {
        base.Disabled();
        if (_shownAt is not null && InGameMessageManager.TryGetInstance(out InGameMessageManager? messages))
            messages.HidePersistentMessage(Object);
        _shownAt = null;
        IsPointedAt = false;
    }

    /// <summary>The usual height, unless the hero would be in the way there.</summary>
    /// <param name="hero">His cell, counted from the thing's own.</param>
    float HeightBeside(Vector2Int hero)
    {
        bool isCovered =
            Math.Abs(hero.x) <= 1
            && messageYOffset < hero.y + HeroHead
            && messageYOffset + NameHeight > hero.y - HeroFeet;
        return !isCovered || hero.y == 0 ? messageYOffset
            : hero.y > 0 ? Below
            : Above;
    }
}
