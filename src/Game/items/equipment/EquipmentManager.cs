/// <summary>What the heroes wear.</summary>
public partial class EquipmentManager : Singleton<EquipmentManager>
{
    public void ApplyPermanentUpgradesTo(AttributeSystem stats) { }
    public bool IsStableCombatPowerSource(object source) => false;
    public float GetEquippedCombatPowerAllDamageEquivalentSum() => 0;
    public float GetEquippedMaxHpShieldPercentSum() => 0;
}
