/// <summary>
/// What the account has collected, and what the karma shop has raised for good or keeps for the next run.
/// </summary>
public class WalletPersistentStateResponse
{
    public bool ok;
    public string error = "";
    public int crystalFragments;
    public int shineCrystals;
    public int preservedFood;
    public int chocolate;
    public int universalFragment;
    public int eventCoin;
    public int equipmentFragmentNormal;
    public int equipmentFragmentAdvanced;
    public int equipmentFragmentRare;
    public int equipmentFragmentEpic;
    public int equipmentFragmentLegend;
    public List<WalletPermanentLevelEntry>? permanentLevels;
    public List<WalletPendingGrantEntry>? pendingGrants;

    /// <summary>The grants that the next run has just been given.</summary>
    public List<WalletPendingGrantEntry>? consumedPendingGrants;
}

public sealed class WalletPermanentLevelEntry
{
    public string id = "";
    public string type = "";
    public int level;
}

public sealed class WalletPendingGrantEntry
{
    public string grantId = "";
    public string type = "";
    public int quantity;
}
