/// <summary>The boards with a gift for each day: the usual one, and Dudi's for those who are new. Whoever has them adds itself to the game.</summary>
public interface IDailyGifts
{
    bool IsOpen { get; }
    bool IsWelcomeOpen { get; }

    void OpenFromPreloadedStatus(DailyStatusResponse status);

    /// <summary>Whether there was something to take, so that it opened.</summary>
    Task<bool> TryAutoOpenWelcomePopupAsync(bool allowServerFallback);

    /// <summary>Both.</summary>
    void Close();
}
