namespace Server;

/// <summary>The passes whose right side this player has opened.</summary>
sealed class PremiumPasses
{
    public List<string> passes = [];

    public static bool Has(Account account, string pass) => account.Get<PremiumPasses>().passes.Contains(pass);

    public static void Open(Account account, string pass)
    {
        if (!Has(account, pass))
            account.Get<PremiumPasses>().passes.Add(pass);
    }

    /// <summary>The name under which the game is told of it.</summary>
    public static string EntitlementOf(string pass) => $"pass_{pass}_premium";
}
