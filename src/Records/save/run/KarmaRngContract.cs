/// <summary>What makes the karma cards of a run repeatable, on the server too.</summary>
public sealed class KarmaRngContract
{
    /// <summary>The versions for runs that begin now.</summary>
    public const string CurrentCatalog = "v3.2026-07-10",
        CurrentAlgorithm = "karma.optimistic.v4";

    public long seed;
    public string catalogVersion = "";
    public string algorithmVersion = "";
    public int playerType;

    public bool IsIssued => seed != 0 && catalogVersion.Length > 0 && algorithmVersion.Length > 0;
}
