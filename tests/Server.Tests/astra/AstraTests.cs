using Xunit;

/// <summary>What the server sells for star seeds, also to somebody who lies.</summary>
public sealed class AstraTests
{
    [Fact]
    public async Task Both_stats_climb_together_and_each_level_has_its_price()
    {
        await using OneAccount account = await OneAccount.Start();
        int owned = (await account.Ask<AstraGetStateResponse>("gameAstraGetState")).starSeedBalance,
            paid = 0;
        for (int level = 1; level <= 3; level++)
        {
            AstraUpgradeStatResponse answer = await Raise(account, "attack", $"{level}");
            if (owned - paid < 150 * level)
                Assert.Equal((false, "ERR_NOT_ENOUGH_STAR_SEED"), (answer.ok, answer.error));
            else
                Assert.Equal(
                    (true, level, owned - (paid += 150 * level)),
                    (answer.ok, answer.newAttackLevel, answer.newStarSeedBalance)
                );
        }
    }

    [Fact]
    public async Task Nobody_raises_what_he_has_not_earned_or_what_waits_for_the_other_stat()
    {
        await using OneAccount account = await OneAccount.Start(content: OneAccount.Content);
        Assert.Equal("ERR_INVALID_STAT", (await Raise(account, "speed", "x")).error);
        int left = (await account.Ask<AstraGetStateResponse>("gameAstraGetState")).starSeedBalance;
        for (int i = 0; i < 40; i++)
            await Raise(account, "attack", $"a{i}");
        AstraGetStateResponse now = await account.Ask<AstraGetStateResponse>("gameAstraGetState");
        Assert.InRange(now.attackLevel, 0, 10);
        Assert.Equal(left - 75 * now.attackLevel * (now.attackLevel + 1), now.starSeedBalance);
    }

    static Task<AstraUpgradeStatResponse> Raise(OneAccount account, string stat, string key) =>
        account.Ask<AstraUpgradeStatResponse>(
            "gameAstraUpgradeStat",
            new AstraUpgradeStatRequest { statType = stat, idempotencyKey = key }
        );
}
