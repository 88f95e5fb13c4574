/*
 * Checks how chocolate is eaten, thrown away and spoiled, where some of it lasts for a week and
 * the rest for good. StartWithChocolate prepares three of the first kind and four of the second,
 * and Eat and Use send the wishes. Each answer tells what is left of both kinds and how full the
 * player is, so one request shows whether the right heap shrank.
 */
using Xunit;

public sealed class ChocolateTests
{
    [Fact]
    public async Task Chocolate_that_spoils_first_is_eaten_first()
    {
        const int OfChocolate = 10;
        await using OneAccount account = await StartWithChocolate();
        // Taken after the account is prepared, so that the differences below come from eating
        // alone.
        int satiety = (await account.Satiety()).satiety;
        ChocolateUseResponse one = await Eat(account, 1, "one");
        Assert.Equal((2, 4), (one.timedChocolateBatches[0].count, one.normalChocolateCount));
        Assert.Equal(satiety + OfChocolate, one.satietyState.satiety);
        ChocolateUseResponse four = await Eat(account, 4, "four");
        // Of the four, two come from the batch that spoils and empty it, and the other two from
        // the four that keep: 4 - 2 = 2.
        Assert.Equal((0, 2), (four.timedChocolateBatches.Count, four.normalChocolateCount));
        Assert.Equal(satiety + 5 * OfChocolate, four.satietyState.satiety);
        // The first answer was lost, and much has happened since.
        ChocolateUseResponse again = await Eat(account, 1, "one");
        // The repeated key eats nothing more, but the answer shows the present stock and not the
        // one after the first chocolate.
        Assert.Equal((0, 2), (again.timedChocolateBatches.Count, again.normalChocolateCount));
        Assert.Equal(satiety + 5 * OfChocolate, again.satietyState.satiety);
    }

    [Fact]
    public async Task Chocolate_that_is_thrown_away_fills_nobody()
    {
        await using OneAccount account = await StartWithChocolate();
        int satiety = (await account.Satiety()).satiety;
        // Without the name of a batch it is the chocolate that never spoils.
        ChocolateUseResponse plain = await Use(account, 1, "discard");
        Assert.Equal((3, 3), (plain.timedChocolateBatches[0].count, plain.normalChocolateCount));
        // Naming the batch takes from the three that spoil and leaves the others at 3.
        ChocolateUseResponse timed = await Use(account, 1, "discard", batch: "1");
        Assert.Equal((2, 3), (timed.timedChocolateBatches[0].count, timed.normalChocolateCount));
        Assert.Equal(satiety, timed.satietyState.satiety);
    }

    [Fact]
    public async Task Nobody_eats_chocolate_that_he_does_not_have()
    {
        await using OneAccount account = await StartWithChocolate();
        // Everything has to be gone first, so that the wishes for one chocolate fail for want of
        // it.
        await Eat(account, 3 + 4, "all");
        foreach (
            string lie in (string[])
                [
                    """{"count":1,"mode":"auto"}""",
                    """{"count":-1,"mode":"auto"}""",
                    """{"count":1,"mode":"batch"}""",
                    """{"count":1,"mode":"batch","batchId":"1"}""",
                ]
        )
            Assert.Equal((lie, 400), (lie, (await account.Player.Send("walletUseChocolate", lie)).Status));
    }

    [Fact]
    public async Task Chocolate_keeps_for_a_week()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.ClaimLetter("welcome");
        // 7 * 24 * 60 - 1 = 10079 minutes, the last minute in which the chocolate is still good.
        // One more completes the week, and the batch is gone at that very moment.
        account.WaitMinutes(7 * 24 * 60 - 1);
        Assert.Equal(3, Assert.Single((await account.Bag()).timedChocolateBatches).count);
        account.WaitMinutes(1);
        Assert.Empty((await account.Bag()).timedChocolateBatches);
    }

    /// <summary>An account that has paid for a run, with three chocolates that spoil and four that don't.</summary>
    static async Task<OneAccount> StartWithChocolate()
    {
        // Not disposed here, because the account goes to the caller, who does that with await
        // using.
        OneAccount account = await OneAccount.Start();
        await account.Enter(0);
        Assert.Equal(4, (await account.Collect("chocolate", 4)).chocolate);
        await account.ClaimLetter("welcome");
        return account;
    }

    /// <summary>
    /// With "auto" the server picks the chocolate itself, the kind that spoils before the other.
    /// </summary>
    static Task<ChocolateUseResponse> Eat(OneAccount account, int count, string key) =>
        Use(account, count, "auto", key: key);

    static Task<ChocolateUseResponse> Use(
        OneAccount account,
        int count,
        string mode,
        string batch = "",
        string key = ""
    ) =>
        account.Ask<ChocolateUseResponse>(
            "walletUseChocolate",
            new ChocolateUseRequest
            {
                count = count,
                mode = mode,
                batchId = batch,
                idempotencyKey = key,
            }
        );
}
