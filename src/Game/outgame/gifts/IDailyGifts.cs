/// <summary>The boards with a gift for each day: the usual one, and Dudi's for those who are new. Without one in the game, none opens by itself.</summary>
public interface IDailyGifts
{
    bool IsOpen { get; }
    bool IsWelcomeOpen { get; }

    void OpenFromPreloadedStatus(DailyService.DailyGiftStatus status);

    /// <summary>Whether there was something to take, so that it opened.</summary>
    Task<bool> TryAutoOpenWelcomePopupAsync(bool allowServerFallback);

    /// <summary>Both.</summary>
    void Close();
}
