using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Fills the mailbox of the player who has signed in: with a welcome, the first lessons, and keys for entries that
/// never began.
/// </summary>
public static class LetterBag
{
    static readonly IReadOnlyList<(GameModeType Mode, string Key)> _entries =
    [
        (GameModeType.GoldenGhoul, "goldenKey"),
        (GameModeType.Stardust, "rootKey"),
        (GameModeType.BorderBlockade, "dimensionKey"),
    ];

    /// <summary>How many letters it holds: the welcome, the first lessons and seven entries.</summary>
    public const int AllLetters = 9;

    /// <summary>The star gems of somebody who has opened them all.</summary>
    public const int AllGems = 400;

    /// <summary>All that he owns then: these gems, crystal stones and three keys of each kind.</summary>
    public const string AllGifts = "400 20 3 3 3";

    public static void Earn(GameDriver driver, OwnServer server)
    {
        // Players would have to clear five stages first.
        Task opened = server.MarkDeveloper(AuthRuntimeContext.Uid);
        driver.StepUntil(() => opened.IsCompletedSuccessfully, maxSeconds: 40);
        driver.Ask(static ct =>
            BackendClients.Wallet.AddKeyAsync(
                new()
                {
                    keyType = "rootKey",
                    amount = 3,
                    source = "cheat",
                    idempotencyKey = "letters",
                },
                ct
            )
        );
        if (driver.Ask(static _ => MailService.SendTutorialClearRewardMailAsync()).Length == 0)
            throw new InvalidOperationException("The lessons brought no letter.");
        for (int entry = 0; entry < AllLetters - 2; entry++)
        {
            (GameModeType mode, string key) = _entries[entry % _entries.Count];
            driver.Ask(ct =>
                BackendClients.Save.BeginPaidEventEntryAsync(
                    new()
                    {
                        attemptId = $"{entry}",
                        mode = $"{mode}",
                        level = 1,
                        rewardMultiplier = 1,
                        expectedEntryCostType = key,
                        expectedEntryCostAmount = 1,
                    },
                    ct
                )
            );
            if (!driver.Ask(_ => MailService.SendEventModeKeyRefundMailAsync(mode, key, 1, 1, $"{entry}")))
                throw new InvalidOperationException("An entry brought no letter.");
        }
    }

    /// <summary>Star gems, crystal stones and the three keys, as the server counts them.</summary>
    public static string Gifts(GameDriver driver)
    {
        List<WalletBalanceEntry> purse = driver.Ask(BackendClients.Wallet.GetBalancesAsync).entries;
        WalletKeyResponse keys = driver.Ask(BackendClients.Wallet.GetKeysAsync);
        return $"{Of("StarGem")} {Of("CrystalStone")} {keys.goldenKey} {keys.rootKey} {keys.dimensionKey}";

        long Of(string currency) => purse.Find(one => one.currency == currency)?.amount ?? 0;
    }
}
