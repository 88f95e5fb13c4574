namespace OutGame.Backend;

/// <summary>Chocolates that must be eaten in time. There are none yet.</summary>
public static class TimedChocolateService
{
    /// <summary>The inventory says which there are.</summary>
    public static void ApplyInventoryResponse(InventoryResponse response) { }
}
