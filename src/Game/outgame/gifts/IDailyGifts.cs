/// <summary>
/// The boards with a gift for each day: the usual one, and Dudi's for those who are new. Without one in the game, none
/// opens by itself.
/// </summary>
public interface IDailyGifts
{
    /// <summary>The board counts as open also while the gift that was taken from it is awaited.</summary>
    bool IsOpen { get; }

    /// <inheritdoc cref="IsOpen"/>
    bool IsWelcomeOpen { get; }

    void OpenFromPreloadedStatus(DailyService.DailyGiftStatus status);

    /// <summary>Opens Dudi's board if there is something to take, and tells whether it has opened.</summary>
    Task<bool> TryAutoOpenWelcomePopupAsync(bool allowServerFallback);

    /// <summary>Closes both boards.</summary>
    void Close();
}
