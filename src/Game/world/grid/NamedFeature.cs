using Engine;

/// <summary>
/// Opens something for whoever touches it. Who stands before it in line, or points at it, reads its name.
/// </summary>
public abstract class NamedFeature : GridFeature, IInteractable
{
    /// <summary>Empty for something without a name.</summary>
    public string nameLocalizationKey = "";
    public Color nameColor = Color.White;

    /// <summary>Of the name, in cells above the middle of its own.</summary>
    public float messageYOffset = 1.2f;

    /// <summary>In cells.</summary>
    public int detectionRange = 1;

    bool _isNamed;

    public virtual bool IsLow => false;
    public virtual bool OpensInPassing => true;

    /// <summary>The mouse lies on it.</summary>
    internal bool IsPointedAt { get; set; }

    /// <summary>Also for whoever is far away.</summary>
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
        // His own words would lie over it.
        bool isSeen =
            (HasNews || IsPointedAt || ObjectRangeDetector.Plus(cell, hero, detectionRange))
            && WorldSpaceCanvasRoot.Instance.CurrentSpeechBubble?.Speaker != Object;
        if (isSeen == _isNamed)
            return;
        InGameMessageManager messages = InGameMessageManager.Instance;
        _isNamed = !_isNamed;
        if (_isNamed)
            messages.ShowPersistentLocalizedMessage(nameLocalizationKey, Object, nameColor, messageYOffset);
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
}
