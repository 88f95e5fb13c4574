/*
 * Reads the boost when enabled, as a change may have come while it was not subscribed, and after
 * that only when the change event is raised.
 */
using Engine;

/// <summary>How long the hero stays faster.</summary>
public sealed class BoostBadge : Component
{
    public required Box actionSpeedBoostRoot;
    public required Text actionSpeedBoostTimerText;

    protected override void Enabled()
    {
        ActionSpeedBoostManager.OnBoostStateChanged += Refresh;
        Refresh();
    }

    protected override void Disabled() => ActionSpeedBoostManager.OnBoostStateChanged -= Refresh;

    void Refresh()
    {
        bool isFaster = ActionSpeedBoostManager.IsBoostActive();
        actionSpeedBoostRoot.Object.IsOn = isFaster;
        // Without a boost the text keeps its last value.
        if (isFaster)
            actionSpeedBoostTimerText.Value = ActionSpeedBoostManager.GetRemainingTimeText();
    }
}
