/// <summary>The popup that lets a fallen hero rise again.</summary>
public sealed partial class PopupCanvasManager
{
    /// <summary>True from the question until the player's answer has taken effect.</summary>
    public bool IsRevivalOffered =>
        FindPopup<ResurrectPopupUI>()?.Object.Need<ResurrectPopupController>() is { IsUnderWay: true };

    public void OpenResurrectPopup() => GetPopup<ResurrectPopupUI>().Object.Need<ResurrectPopupController>().Open();
}
