using OutGame.Backend;

/// <summary>What the game knows of the player's purse.</summary>
public static class Balances
{
    /// <summary>
    /// The game has failed to read the purse, as it does on a bad line. So the player may own more than it knows.
    /// </summary>
    public static void ForgetBalances(this GameDriver driver)
    {
        driver.Server.Instead = new Dictionary<string, string>
        {
            ["walletGetBalances"] = """{"ok":false,"error":{"code":"INTERNAL"}}""",
        };
        driver.Ask(static _ => RewardSettlement.RequestRefresh(RewardSettlement.Domain.Wallet));
        driver.Server.Instead = null;
        if (!RewardSettlement.HasPendingSettlement("StarGem"))
            throw new InvalidOperationException("The purse is still known.");
    }

    /// <summary>The player spends star gems on another device. The game hears of it when it reads the purse.</summary>
    public static void SpendElsewhere(this GameDriver driver, int gems) =>
        driver.Ask(ct =>
            BackendClients.Wallet.MutateCurrencyAsync(
                new()
                {
                    currency = "StarGem",
                    delta = -gems,
                    reason = "spent",
                    idempotencyKey = $"{Guid.NewGuid():N}",
                },
                ct
            )
        );
}
