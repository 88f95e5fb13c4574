using Engine;

/// <summary>The upgrades that an account buys for all its heroes.</summary>
public partial class AstraManager : Singleton<AstraManager>
{
    public event Action? OnAstraChanged;

    public void NotifyAstraChanged() => OnAstraChanged?.Invoke();
    /// <summary>What the server says to an upgrade.</summary>
    public void ApplyAstraUpgradeServerResult(AstraUpgradeStatResponse response) { }
    public void SyncFromServerInBackground(string reason) { }

    // Whether the next level is there and can be paid.
    public bool CanExecuteAttackUpgrade() => false;
    public bool CanExecuteHpUpgrade() => false;

    public void ApplyPermanentUpgradesTo(AttributeSystem stats) { }
    public bool IsStableCombatPowerSource(object source) => false;
    /// <summary>0.1 for a tenth more.</summary>
    public float GetKarmaGainBonusFraction() => 0;
    public int ApplyHealingReceivedBonus(Player? player, int healAmount) => healAmount;
}
