/// <summary>The offer to rise again.</summary>
public sealed partial class PopupCanvasManager
{
    /// <summary>True also while an answer is on its way.</summary>
    public bool IsRevivalOffered =>
        FindPopup<ResurrectPopupUI>()?.Object.Need<ResurrectPopupController>() is { IsUnderWay: true };

    public void OpenResurrectPopup() => GetPopup<ResurrectPopupUI>().Object.Need<ResurrectPopupController>().Open();
}
