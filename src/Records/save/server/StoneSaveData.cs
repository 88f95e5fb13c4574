/// <summary>One stone that the account owns.</summary>
public sealed class StoneSaveData
{
    public int itemId;
    public string? instanceId;
    public int rarity;
    public bool isEquipped;

    /// <summary>-1 while the stone is in no slot.</summary>
    public int equipSlotIndex = -1;
    public bool isProtected;
    public int rerollCount;
    public bool[] optionLocks = new bool[StoneSettings.LockedOptions];
    public List<StoneSubOptionSave> subOptions = [];
}
