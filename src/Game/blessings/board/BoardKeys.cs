using Engine;

/// <summary>What keys do at a board just now, for whoever plays with them.</summary>
public static class BoardKeys
{
    /// <param name="isReady">Confirming would be the end of it.</param>
    /// <returns>The key of the text.</returns>
    public static string Tell(bool isReady) =>
        DraggableIcon.Instance.IsShown ? "board.keys"
        : KeyCursor.InstanceOrNone?.At is BingoSlotUI slot
            ? slot.GetCurrentBless() is null ? "board.keys"
                : "board.keys.lift"
        : isReady ? "board.keys.done"
        : "board.keys";
}
