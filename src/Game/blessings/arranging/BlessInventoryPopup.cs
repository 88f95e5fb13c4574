using Engine;

/// <summary>The board of the run, to look at.</summary>
public sealed class BlessInventoryPopup : PopupUI
{
    public override void InitializeIfNeeded()
    {
        base.InitializeIfNeeded();
        pausesTime = true;
    }

    /// <summary>From the pause, the button leads back there and not into the fight.</summary>
    protected override void Shown() =>
        closeButton
            ?.Object.NeedInChildren<Text>()
            .Show(
                PopupCanvasManager.Instance.FindPopup<SettingsPopupUI>() is { IsOpen: true }
                    ? "settings.done"
                    : "settings.go_on"
            );

    protected override void Dismissed() => Object.Need<BlessInventoryController>().PrepareCloseSequence();
}
