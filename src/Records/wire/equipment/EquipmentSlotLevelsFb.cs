/// <summary>How far each slot was raised.</summary>
public sealed class EquipmentSlotLevelsFb
{
    public int Earring;
    public int Necklace;
    public int Ring;
    public int Bracelet;

    /// <summary>
    /// Reads and writes the field that belongs to a slot: with Ring at 3, asking for
    /// EquipmentType.Ring gives 3. Whatever isn't named in a case falls through to Bracelet instead
    /// of throwing, so a new slot needs its own case in both the getter and the setter.
    /// </summary>
    public int this[EquipmentType slot]
    {
        get =>
            slot switch
            {
                EquipmentType.Earring => Earring,
                EquipmentType.Necklace => Necklace,
                EquipmentType.Ring => Ring,
                _ => Bracelet,
            };
        set
        {
            switch (slot)
            {
                case EquipmentType.Earring:
                    Earring = value;
                    break;
                case EquipmentType.Necklace:
                    Necklace = value;
                    break;
                case EquipmentType.Ring:
                    Ring = value;
                    break;
                default:
                    Bracelet = value;
                    break;
            }
        }
    }
}
