/// <summary>How far each slot was raised.</summary>
public sealed class EquipmentSlotLevelsFb
{
    public int Earring;
    public int Necklace;
    public int Ring;
    public int Bracelet;
}
