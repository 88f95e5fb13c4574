/// <summary>All stones of the account.</summary>
public sealed class StoneStateResponse
{
    public List<StoneEntryFb> items = [];
    public string updatedAtUtc = "";
}
