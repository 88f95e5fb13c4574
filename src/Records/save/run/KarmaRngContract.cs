/// <summary>What makes the karma cards of a run repeatable, on the server too.</summary>
public sealed class KarmaRngContract
{
    public long seed;
    public string catalogVersion = "";
    public string algorithmVersion = "";
    public int playerType;

    public bool IsIssued =>
        seed != 0 && !string.IsNullOrEmpty(catalogVersion) && !string.IsNullOrEmpty(algorithmVersion);
}
