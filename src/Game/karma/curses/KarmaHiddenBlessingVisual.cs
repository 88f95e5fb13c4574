using Engine;

/// <summary>
/// Under a karma curse the player doesn't see what a new blessing is until it lies on the board for good.
/// </summary>
public static class KarmaHiddenBlessingVisual
{
    /// <summary>Shown in place of a hidden blessing.</summary>
    public static Picture? ReplacementSprite =>
        GameManager.Instance.ActivePlayer?.Object.Get<KarmaNegativeRuntimeState>()?.HiddenBlessingSprite;

    /// <summary>The board without its hidden blessings, whose complete lines would give them away.</summary>
    public static BlessInstance?[,] VisibleBoard(BlessInstance?[,] board)
    {
        BlessInstance?[,] visible = board;
        for (int slot = 0; slot < board.Length; slot++)
        {
            if (board.At(slot) is not { HiddenUntilPlacement: true })
                continue;
            if (visible == board)
                visible = (BlessInstance?[,])board.Clone();
            visible.Put(slot, null);
        }
        return visible;
    }
}
