/// <summary>The blessings that may be offered in a run, and those that the player has seen.</summary>
public sealed class BlessUnlockResponseFb
{
    public bool ok;
    public string error = "";
    public List<int> unlockedBlessItemIds = [];
    public List<int> discoveredBlessItemIds = [];
    public bool idempotent;
}
