using Engine;

/// <summary>
/// Shows a message when somebody steps into its shape. No room of this game has one; it is there for others who build
/// on it.
/// </summary>
public sealed class InGameMessageTrigger : Component
{
    public string localizationKey = "";

    // These two are never shown: they only appear in the warning about a missing key.
    public string fallbackMessage = "";
    public bool useLocalization = true;

    public Color messageColor = InGameMessageManager.Warning;
    public float verticalOffset = 1.1f;

    /// <summary>The layers of those whose steps count. If it is empty, everybody's do.</summary>
    public string[] triggerLayers = [];
    public bool showOnce;

    bool _hasShown;

    protected override void Enabled()
    {
        if (Object.Get<Shape>() is { } shape)
            shape.ContactBegan += Enter;
    }

    protected override void Disabled()
    {
        if (Object.Get<Shape>() is { } shape)
            shape.ContactBegan -= Enter;
    }

    void Enter(Shape other)
    {
        bool isMeant = triggerLayers.Length == 0 || triggerLayers.Contains(other.layer);
        if (!isMeant || (showOnce && _hasShown))
            return;
        _hasShown = true;
        if (localizationKey.Length > 0)
            InGameMessageManager.Instance.ShowLocalizedMessage(localizationKey, Object, messageColor, verticalOffset);
        else
            Log.Warning(
                "[InGameMessageTrigger] without a localizationKey nothing is said. "
                    + $"gameObject='{Object.Name}' useLocalization={useLocalization} "
                    + $"fallback_present={fallbackMessage.Length > 0}"
            );
    }
}
