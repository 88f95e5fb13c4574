using Engine;

/// <summary>A tag at the window of a mode, with the keys that the player has for it.</summary>
public sealed class KeyTag : Component
{
    public required Text costText;
    public required Picture payable,
        spent;

    public void Show(GameModeType mode, bool isOpen, bool canEnter)
    {
        // Pickaxes come back with time, so the mine's window has a counter that writes their number.
        bool countsItself = mode == GameModeType.StoneDaily;
        Object.IsOn = isOpen && (countsItself || EventModeData.GetCostForMode(mode).HasCost);
        if (countsItself)
            return;
        Object.Need<Image>().picture = canEnter ? payable : spent;
        KeysLeft.Show(costText, mode, canEnter);
    }
}
