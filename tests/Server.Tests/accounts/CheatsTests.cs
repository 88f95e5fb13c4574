/*
 * Checks that gifts marked as cheats reach developers only. The test sends four rounds of five
 * requests, with the mark in the reason or in the key, and expects all of them to succeed for a
 * developer and all to fail for a guest. Then it compares the balances, and finally finds the gems
 * of the floors to show that cheated ones don't count against them.
 */
using Xunit;

public sealed class CheatsTests
{
    /// <summary>A minute after his first run began he could have found at least one of each but the keys.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task Only_developers_take_what_they_like_and_they_still_find_as_much_as_others(bool isDeveloper)
    {
        await using OneAccount account = isDeveloper ? await OneAccount.StartAsDeveloper() : await OneAccount.Start();
        await account.Enter(0);
        account.WaitMinutes(1);
        // A guest asks for just one, which he could nearly always have found by then, so that the
        // refusal comes from the mark and not from the amount.
        int amount = isDeveloper ? 100_000 : 1;
        // The second and third reasons try a longer name and capitals. The last has a harmless
        // reason and carries the mark only in its key. The keys differ, so no round passes for a
        // repetition of another.
        foreach (
            (string reason, string key) in new[]
            {
                ("cheat", "a"),
                ("cheat_meta_fill", "b"),
                ("Cheat_HiddenMine", "c"),
                ("found", "cheat:StarGem:1:2"),
            }
        )
            Assert.All(await Take(account, amount, reason, key), isGiven => Assert.Equal(isDeveloper, isGiven));
        // Four rounds of 100,000 make 400,000 of each kind for a developer and nothing for a
        // guest.
        int given = isDeveloper ? 4 * amount : 0;
        InventoryResponse bag = await account.Bag();
        // Only the gems start above zero. Food is left out here; its answers were checked in the
        // loop.
        Assert.Equal(
            (OneAccount.FirstGems + given, given, given, given),
            (
                await account.Balance("StarGem"),
                (await account.Ask<WalletPersistentStateResponse>("walletGetPersistentState")).chocolate,
                (await account.Ask<WalletKeyResponse>("walletGetKeys")).rootKey,
                bag.entries.Sum(static entry => entry.count)
            )
        );
        // The ten floors hold 50 gems for him, as for everybody.
        await account.FindAll("StarGem", 50);
    }

    /// <summary>Gems, chocolate, keys, food and tickets, each in its own way.</summary>
    static async Task<bool[]> Take(OneAccount account, int amount, string reason, string key)
    {
        WalletMutateCurrencyResponse gems = await account.Ask<WalletMutateCurrencyResponse>(
            "gameWalletMutateCurrency",
            new WalletMutateCurrencyRequest
            {
                currency = "StarGem",
                delta = amount,
                reason = reason,
                idempotencyKey = key,
            }
        );
        WalletPersistentStateResponse chocolate = await account.Ask<WalletPersistentStateResponse>(
            "gameWalletMutatePersistentCurrency",
            new WalletMutatePersistentCurrencyRequest
            {
                field = "chocolate",
                delta = amount,
                reason = reason,
                idempotencyKey = key,
            }
        );
        WalletKeyResponse keys = await account.Ask<WalletKeyResponse>(
            "gameWalletAddKey",
            new WalletKeyMutationRequest
            {
                keyType = "rootKey",
                amount = amount,
                source = reason,
                idempotencyKey = key,
            }
        );
        WalletSatietyResponse food = await account.Ask<WalletSatietyResponse>(
            "gameWalletAddSatiety",
            new WalletAddSatietyRequest
            {
                amount = amount,
                source = reason,
                idempotencyKey = key,
            }
        );
        (int tickets, _) = await account.Player.Send(
            "gameInventoryGrantItems",
            $$"""{"grants":[{"itemId":"equipment_ticket_normal","count":{{amount}}}]"""
                + $$""","reason":"{{reason}}","idempotencyKey":"{{key}}"}"""
        );
        // The grant goes through Send because a refusal is expected and Ask would throw. Any
        // status but 200 or 400, such as 500, is a failure of the server and must not pass for a
        // refusal.
        Assert.True(tickets is 200 or 400);
        return [gems.ok, chocolate.ok, keys.ok, food.ok, tickets == 200];
    }
}
