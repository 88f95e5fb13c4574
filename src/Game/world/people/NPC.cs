using Engine;

/// <summary>
/// Somebody who lives here. Whoever stands before him in line reads his name, and a tap speaks to him.
/// </summary>
public class NPC : GridFeature, IInteractable
{
    /// <summary>Empty for somebody without a name.</summary>
    public string nameLocalizationKey = "";
    public Color nameColor = Color.White;

    /// <summary>Of the name, in cells above the middle of his own.</summary>
    public float messageYOffset = 1.2f;

    /// <summary>In cells.</summary>
    public int detectionRange = 1;

    bool _isNamed;

    public override BreakType FeatureBreakType => BreakType.Interact;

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
            ObjectRangeDetector.Plus(cell, hero, detectionRange)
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
        _isNamed = false;
    }
}
