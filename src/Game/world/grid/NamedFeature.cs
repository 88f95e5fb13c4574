using Engine;

/// <summary>
/// Opens something for whoever touches it. Who stands before it in line, or points at it, reads its name.
/// </summary>
public abstract class NamedFeature : GridFeature, IInteractable
{
    /// <summary>The places for the name where the hero's face isn't, in cells above the middle of its own.</summary>
    const float Below = -0.65f,
        Above = 1.36f;

    /// <summary>In cells: what a name takes, and how far the hero reaches down and up.</summary>
    const float NameHeight = 0.4f,
        HeroFeet = 0.4f,
        HeroHead = 0.9f;

    /// <summary>Empty for something without a name.</summary>
    public string nameLocalizationKey = "";
    public Color nameColor = Color.White;

    /// <summary>How high the name stands, in cells above the middle of its own.</summary>
    public float messageYOffset = 1.2f;

    /// <summary>From how many cells away the hero reads the name.</summary>
    public int detectionRange = 1;

    bool _isNamed;
    float _nameHeight;

    public virtual bool IsLow => false;
    public virtual bool OpensInPassing => true;

    /// <summary>The mouse lies on the thing.</summary>
    internal bool IsPointedAt { get; set; }

    /// <summary>There is something new here, so the name is shown to a hero who is far away, too.</summary>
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
        // While somebody speaks, his words would lie over his name. A warning rises to the names of other things, too.
        bool isSeen =
            (HasNews || IsPointedAt || ObjectRangeDetector.Plus(cell, hero, detectionRange))
            && WorldSpaceCanvasRoot.Instance.CurrentSpeechBubble?.Speaker != Object
            && !messages.IsWarning;
        float height = HeightBeside(hero.pos - cell.pos);
        if (isSeen == _isNamed && (!isSeen || height == _nameHeight))
            return;
        _isNamed = isSeen;
        _nameHeight = height;
        if (_isNamed)
            messages.ShowPersistentLocalizedMessage(nameLocalizationKey, Object, nameColor, height);
        else
            messages.HidePersistentMessage(Object);
    }

    protected override void Disabled()
    {
        base.Disabled();
        if (_isNamed && InGameMessageManager.TryGetInstance(out InGameMessageManager? messages))
            messages.HidePersistentMessage(Object);
        _isNamed = IsPointedAt = false;
    }

    /// <summary>How high the name stands: at its own height, unless the hero would cover it.</summary>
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
