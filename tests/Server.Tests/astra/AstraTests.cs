/*
 * Tests, with one developer account, what raising a stat costs and when the server refuses it.
 * `Raise` sends the stat and a key and returns the answer, from which the tests read error, level
 * and balance. The keys differ from call to call, except where a repeated press is meant.
 */
using Xunit;

/// <summary>What the server sells for star seeds, also to somebody who lies.</summary>
public sealed class AstraTests
{
    [Fact]
    public async Task Each_level_costs_more_than_the_one_before_and_a_repeated_press_nothing()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        await account.Earn("StarSeed", 1000, "tryout");
        // Level n costs n times 150 here, so three levels take 150 + 300 + 450 = 900 of the 1000
        // seeds.
        Assert.Equal((true, 1, 1000 - 150), Told(await Raise(account, "attack", "a")));
        Assert.Equal((true, 2, 1000 - 150 - 300), Told(await Raise(account, "attack", "b")));
        Assert.Equal((true, 3, 1000 - 150 - 300 - 450), Told(await Raise(account, "attack", "c")));
        // Key "c" comes a second time, so level and balance stay at 3 and 100. The new key "d"
        // asks for a further level, which 100 seeds can't pay.
        Assert.Equal((true, 3, 100), Told(await Raise(account, "attack", "c")));
        AstraUpgradeStatResponse poor = await Raise(account, "attack", "d");
        Assert.Equal((false, "ERR_NOT_ENOUGH_STAR_SEED", 3), (poor.ok, poor.error, poor.newAttackLevel));

        static (bool, int, int) Told(AstraUpgradeStatResponse answer) =>
            (answer.ok, answer.newAttackLevel, answer.newStarSeedBalance);
    }

    [Fact]
    public async Task After_ten_levels_one_stat_waits_for_the_other()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        await account.Earn("StarSeed", 1_000_000, "tryout");
        Assert.Equal("ERR_INVALID_STAT", (await Raise(account, "speed", "x")).error);
        for (int level = 0; level < AstraLevels.Together; level++)
            Assert.True((await Raise(account, "attack", $"attack {level}")).ok);
        // Attack is `AstraLevels.Together` levels ahead of hp here. Once hp has caught up, the
        // same request passes.
        Assert.Equal("ERR_ASTRA_LOCKED", (await Raise(account, "attack", "too early")).error);
        for (int level = 0; level < AstraLevels.Together; level++)
            Assert.True((await Raise(account, "hp", $"hp {level}")).ok);
        Assert.True((await Raise(account, "attack", "now")).ok);
    }

    static Task<AstraUpgradeStatResponse> Raise(OneAccount account, string stat, string key) =>
        account.Ask<AstraUpgradeStatResponse>(
            "gameAstraUpgradeStat",
            new AstraUpgradeStatRequest { statType = stat, idempotencyKey = key }
        );
}
