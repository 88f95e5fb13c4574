/// <summary>
/// The boards with a gift for each day: the usual one, and Dudi's for new players. A game without an implementation of
/// this opens neither by itself.
/// </summary>
public interface IDailyGifts
{
    /// <summary>
    /// Whether the usual board is open, or has just been closed and the gift that was taken from it is still to be
    /// shown.
    /// </summary>
    bool IsOpen { get; }

    /// <summary>The same for Dudi's board.</summary>
    bool IsWelcomeOpen { get; }

    void OpenFromPreloadedStatus(DailyService.DailyGiftStatus status);

    /// <summary>Opens Dudi's board if there is something to take, and tells whether it has opened.</summary>
    Task<bool> TryAutoOpenWelcomePopupAsync(bool allowServerFallback);

    /// <summary>Closes both boards.</summary>
    void Close();
}
