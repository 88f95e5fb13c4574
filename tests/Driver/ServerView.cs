using OutGame.Auth;
using OutGame.Backend;

/// <summary>What the server knows of the player.</summary>
public static class ServerView
{
    /// <summary>Whether the game has told the server everything.</summary>
    public static bool KnowsAll => DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Count == 0;

    /// <summary>Plays until the server knows all.</summary>
    public static void TellAll(this GameDriver driver)
    {
        // After a line that was cut for long, the next try comes minutes later.
        const float LongestSeconds = 900;
        driver.StepUntil(static () => KnowsAll, LongestSeconds, what: "The last word to the server");
    }

    /// <summary>How much of the currency he has, as the server counts it.</summary>
    public static int Balance(this GameDriver driver, string currency) =>
        (int)
            driver
                .Ask(BackendClients.Wallet.GetBalancesAsync)
                .entries.Single(entry => entry.currency == currency)
                .amount;
}
