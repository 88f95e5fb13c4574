/// <summary>What equipment adds to the hero's shield.</summary>
public partial class EquipmentManager
{
    /// <summary>The part of the hero's shield that is granted anew at each load.</summary>
    public int GetEquipmentShieldContributionForSave() => 0;
}
