/// <summary>One stone.</summary>
public sealed class StoneEntryFb
{
    public string instanceId = "";
    public int itemId;
    public int rarity;

    /// <summary>-1 when it is in none.</summary>
    public int equipSlotIndex = -1;
    public bool isEquipped;
    public bool isProtected;
    public int rerollCount;

    /// <summary>One lock for each option.</summary>
    public List<bool> optionLocks = [];
    public List<StoneSubOptionEntryFb> subOptions = [];
}

public sealed class StoneSubOptionEntryFb
{
    public string optionKey = "";
    public int statType;
    public int modifierType;
    public int optionRarity;
    public float value;
}
