/// <summary>How often the account has beaten the boss of each stage. Nobody has asked the server for it yet.</summary>
public static class StageBossKillService
{
    public static void InvalidateCache() { }
}
