using Engine;

/// <summary>The upgrades that an account buys for all its heroes.</summary>
public partial class AstraManager : Singleton<AstraManager>
{
    public event Action? OnAstraChanged;

    public void NotifyAstraChanged() => OnAstraChanged?.Invoke();
    public void ApplyPermanentUpgradesTo(AttributeSystem stats) { }
    public bool IsStableCombatPowerSource(object source) => false;
    public int ApplyHealingReceivedBonus(Player? player, int healAmount) => healAmount;
}
