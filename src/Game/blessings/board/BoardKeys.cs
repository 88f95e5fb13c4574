using Engine;

/// <summary>Says what the keys do at a board at this moment, for players who use them.</summary>
public static class BoardKeys
{
    /// <param name="isReady">The board can be confirmed.</param>
    /// <returns>The key of the text.</returns>
    public static string Tell(bool isReady)
    {
        const string Move = "board.keys";
        if (DraggableIcon.Instance.IsShown)
            return Move;
        if (KeyCursor.Instance.At is BingoSlotUI slot)
            return slot.GetCurrentBless() is null ? Move : "board.keys.lift";
        return isReady ? "board.keys.done" : Move;
    }
}
