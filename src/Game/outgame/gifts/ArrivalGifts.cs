/// <inheritdoc/>
public sealed class ArrivalGifts : IDailyGifts
{
    public bool IsOpen => Find<DailyGiftPopup>() is { IsOpen: true };
    public bool IsWelcomeOpen => Find<DailyGiftDudiPopup>() is { IsOpen: true };

    public void OpenFromPreloadedStatus(DailyService.DailyGiftStatus status) => Popups.Get<DailyGiftPopup>().Controller.OpenFromPreloadedStatus(status);
    public Task<bool> TryAutoOpenWelcomePopupAsync(bool allowServerFallback) => Popups.Get<DailyGiftDudiPopup>().Controller.TryAutoOpenWelcomePopupAsync(allowServerFallback);

    public void Close()
    {
        Find<DailyGiftPopup>()?.Close();
        Find<DailyGiftDudiPopup>()?.Close();
    }

    static T? Find<T>() where T : PopupUI => PopupCanvasManager.InstanceOrNone?.FindPopup<T>();
}
