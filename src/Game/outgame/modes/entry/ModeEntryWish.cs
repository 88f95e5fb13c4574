using static EventModeData;

/// <summary>
/// The entry that the player has confirmed. Exactly this is paid and played, even if the popup shows something else by
/// then.
/// </summary>
/// <param name="Multiplier">How many times the reward. Only modes for keys offer more than one.</param>
/// <param name="IsFree">Today's free entry is used in place of a key.</param>
public sealed record ModeEntryWish(ModeBannerEntry Entry, int Level, int Multiplier = 1, bool IsFree = false)
{
    /// <summary>
    /// Lays out the run, once it is paid, for a mode with more to choose than a level. False when it can't be played.
    /// </summary>
    public Func<bool> LayOut { get; init; } = static () => true;

    public GameModeType Mode => Entry.mode;
    public EntryPrice Price => EntryPrice.Of(this);
}
