/// <inheritdoc/>
public sealed class ArrivalGifts : IDailyGifts
{
    public bool IsOpen => Board is { Stage: not PopupStage.Closed } or { Controller.IsRewardAwaited: true };

    /// <summary>Null as long as nobody has asked for the board.</summary>
    static DailyGiftPopup? Board => PopupCanvasManager.Instance.FindPopup<DailyGiftPopup>();

    public void Open(DailyService.DailyGiftStatus season) =>
        Popups.Get<DailyGiftPopup>().Controller.OpenFromPreloadedStatus(season);

    public void Close() => Board?.Close();
}
