namespace Server;

/// <summary>The passes whose premium side the player has bought.</summary>
sealed class PremiumPasses
{
    public List<string> passes = [];

    public static bool Has(Account account, string pass) => account.Get<PremiumPasses>().passes.Contains(pass);

    public static void Open(Account account, string pass) => account.Get<PremiumPasses>().passes.Add(pass);

    /// <summary>The id of the purchase, as the game knows it.</summary>
    public static string EntitlementOf(string pass) => $"pass_{pass}_premium";
}
