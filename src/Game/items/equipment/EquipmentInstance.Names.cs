/// <summary>Public members that only developers' tools and others call, not the game itself.</summary>
public sealed partial class EquipmentInstance
{
    public void UpgradeRarity()
    {
        if (CurrentRarity > ItemRarity.Legend)
            return;
        CurrentRarity++;
        EnhancementLevel = 0;
    }

    public void Enhance() => EnhancementLevel++;

    public List<EquipmentSubOption> GetUnlockedSubOptions() => Data.subOptions.FindAll(IsSubOptionUnlocked);

    public List<EquipmentSubOption> GetUnlockedAppliedSubOptions() =>
        Data.subOptions.FindAll(option => option.applyStatModifier && IsSubOptionUnlocked(option));
}
