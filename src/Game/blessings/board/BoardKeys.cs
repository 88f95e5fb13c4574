using Engine;

/// <summary>What keys do at a board just now, for whoever plays with them.</summary>
public static class BoardKeys
{
    /// <param name="isReady">Confirming would be the end of it.</param>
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
