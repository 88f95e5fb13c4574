/// <summary>The offer to rise again.</summary>
public sealed partial class PopupCanvasManager
{
    /// <summary>True also while an answer is on its way.</summary>
    public bool IsRevivalOffered =>
        FindPopup<ResurrectPopupUI>()?.Object.Get<ResurrectPopupController>() is { IsUnderWay: true };

    public void OpenResurrectPopup() => GetPopup<ResurrectPopupUI>().Object.Get<ResurrectPopupController>()?.Open();
}
