namespace OutGame.Analytics;

public static class RtResource
{
    /// <summary>What has no name of its own. Here everything has one.</summary>
    public const string Other = "other";
}
