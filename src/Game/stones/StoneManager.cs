/// <summary>The stones that a player has found and set.</summary>
public partial class StoneManager : Singleton<StoneManager>
{
    public void ApplyPermanentUpgradesTo(AttributeSystem stats) { }
    /// <summary>From 0 to 1.</summary>
    public float GetEquippedInvincibilityOnHitChance() => 0;
    /// <summary>0.1 for a tenth more.</summary>
    public float GetEquippedKarmaGainBonusFraction() => 0;

    /// <summary>All stones, as the server has just counted them.</summary>
    public void ApplyServerList(List<StoneEntryFb> items, bool save, bool markNewInventoryPin) { }

    /// <summary>Asks the server for all stones.</summary>
    public Task SyncFromServerAsync(bool markNewInventoryPin) => Task.CompletedTask;

    public bool IsStableCombatPowerSource(object source) => false;
}
