/// <summary>Healing, shields, and health that is set from a save.</summary>
public partial class HealthSystem
{
    /// <summary>Changes an amount before it counts. Each is given the same one, and the last answer counts.</summary>
    public event Func<int, int>? OnHealing, OnShieldRestoring;

    /// <summary>Listeners that react to healing leave saved health out.</summary>
    public bool IsRestoringSavedVitals { get; private set; }

    public void Heal(int amount) { }

    /// <summary>A negative amount takes shield away.</summary>
    public void AddShield(int amount) { }
    public void RestoreShield(int amount) => AddShield(amount);

    /// <summary>At least 1 for any part above 0.</summary>
    public int GetAmountFromMaxHpPercent(float percent) => 0;

    public void SetCurrentHealth(float hp, float shield, int? bingoClampedHp = null) { }
    public void RestoreFullHealth() { }
    public void SetEnemyKarmaScaledHealth(int scaledHp) { }
}
