using Engine;

/// <summary>A tag at the window of a mode, with the keys that the player has for it.</summary>
public sealed class KeyTag : Component
{
    public required Text costText;
    public required Picture payable,
        spent;

    /// <summary>Something else writes the number, as for pickaxes, which come back with time.</summary>
    public bool isCountedElsewhere;

    public void Show(GameModeType mode, bool isOpen, bool canEnter)
    {
        Object.IsOn = isOpen && (isCountedElsewhere || EventModeData.GetCostForMode(mode).HasCost);
        if (isCountedElsewhere)
            return;
        Object.Need<Image>().picture = canEnter ? payable : spent;
        KeysLeft.Show(costText, mode, canEnter);
    }
}
