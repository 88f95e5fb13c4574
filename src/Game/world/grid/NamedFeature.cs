using Engine;

/// <summary>
/// A thing that does something when the hero touches it. Its name appears when he stands near it, in the same row or
/// column, or when the mouse points at it.
/// </summary>
public abstract class NamedFeature : GridFeature, IInteractable
{
    /// <summary>
    /// The height for a name that would otherwise lie over the hero, in cells above the middle of the thing's own cell.
    /// </summary>
    protected const float Below = -0.65f;

    /// <summary>The same, for a hero who stands below the thing.</summary>
    const float Above = 1.36f;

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

    /// <summary>The words that are shown now, by their key, and at which height; null while none are.</summary>
    (string Words, float Height)? _shown;

    public virtual bool IsLow => false;
    public virtual bool OpensInPassing => true;

    /// <summary>The mouse points at the thing.</summary>
    internal bool IsPointedAt { get; set; }

    /// <summary>There is something new here, so the name is shown however far away the hero is.</summary>
    protected virtual bool HasNews => false;

    /// <summary>The key of the words over the thing: mostly its name.</summary>
    protected virtual string Words => nameLocalizationKey;

    public virtual void Interact(Player player) { }

    protected override void Update()
    {
        string words = Words;
        if (
            words.Length == 0 && _shown is null
            || ThisGrid is not { } cell
            || GameManager.Instance.ActivePlayer?.ThisGrid is not { } hero
        )
            return;
        InGameMessageManager messages = InGameMessageManager.Instance;
        // A speech bubble would lie over the name of whoever speaks, and a warning would rise over the names near it.
        bool isSeen =
            words.Length > 0
            && (HasNews || IsPointedAt || ObjectRangeDetector.Plus(cell, hero, detectionRange))
            && WorldSpaceCanvasRoot.Instance.CurrentSpeechBubble?.Speaker != Object
            && !messages.IsWarning;
        (string Words, float Height)? due = isSeen ? (words, HeightBeside(hero.pos - cell.pos)) : null;
        if (due == _shown)
            return;
        _shown = due;
        if (due is { Height: var height })
            messages.ShowPersistentLocalizedMessage(words, Object, nameColor, height);
        else
            messages.HidePersistentMessage(Object);
    }

    protected override void Disabled()
    {
        base.Disabled();
        if (_shown is not null && InGameMessageManager.TryGetInstance(out InGameMessageManager? messages))
            messages.HidePersistentMessage(Object);
        _shown = null;
        IsPointedAt = false;
    }

    /// <summary>The usual height, unless the hero would be in the way there.</summary>
    /// <param name="hero">His cell, counted from the thing's own.</param>
    protected virtual float HeightBeside(Vector2Int hero)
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
