/// <inheritdoc/>
public sealed class ArrivalGifts : IDailyGifts
{
    public bool IsOpen => IsBusy(Find<DailyGiftPopup>());
    public bool IsWelcomeOpen => IsBusy(Find<DailyGiftDudiPopup>());

    public void OpenFromPreloadedStatus(DailyService.DailyGiftStatus status) =>
        Popups.Get<DailyGiftPopup>().Controller.OpenFromPreloadedStatus(status);

    public Task<bool> TryAutoOpenWelcomePopupAsync(bool allowServerFallback) =>
        Popups.Get<DailyGiftDudiPopup>().Controller.TryAutoOpenWelcomePopupAsync(allowServerFallback);

    public void Close()
    {
        Find<DailyGiftPopup>()?.Close();
        Find<DailyGiftDudiPopup>()?.Close();
    }

    static bool IsBusy(DailyGiftPopup? board) => board is { IsOpen: true } or { Controller.IsRewardAwaited: true };

    static T? Find<T>()
        where T : PopupUI => PopupCanvasManager.Instance.FindPopup<T>();
}
