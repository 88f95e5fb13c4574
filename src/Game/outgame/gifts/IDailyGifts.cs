/// <summary>
/// The board with a gift for each day, as the camp opens it by itself. A game without an implementation of this never
/// does.
/// </summary>
public interface IDailyGifts
{
    /// <summary>
    /// Whether the board can be seen, or has been closed and the gift that was taken from it is still to be shown.
    /// </summary>
    bool IsOpen { get; }

    /// <summary>Opens the board for a season, unless there is nothing to take.</summary>
    void Open(DailyService.DailyGiftStatus season);

    void Close();
}
