using Xunit;

public sealed class StaminaTests
{
    /// <summary>The stamina that everybody begins with, which is also the most that grows back.</summary>
    const int FirstStamina = 50;

    const string LastRun = "last";

    [Fact]
    public async Task Stamina_grows_back_with_time()
    {
        await using OneAccount account = await SpendAllStamina();
        WalletSatietyResponse broke = await account.Enter(0);
        Assert.Equal((false, "ERR_NOT_ENOUGH_SATIETY"), (broke.ok, broke.error));
        // In eleven minutes two have grown back.
        Assert.Equal((2, FirstStamina, 3), (broke.satiety, broke.maxSatiety, broke.goldenKey));
        account.WaitDays(1);
        Assert.Equal(FirstStamina, (await account.Satiety()).satiety);
    }

    [Fact]
    public async Task Stamina_comes_back_from_a_run_that_could_not_begin()
    {
        await using OneAccount account = await SpendAllStamina();
        RunAbortRoomInstantiateFailureResponse refund = await account.GiveBack(LastRun);
        Assert.True(refund.runAborted);
        Assert.Equal((OneAccount.RunPrice, 2 + OneAccount.RunPrice), (refund.refundedSatiety, refund.satiety));
        // It doesn't count as food that he has eaten.
        Assert.Equal(4 * OneAccount.RunPrice, (await account.Satiety()).achievementLifetimeSatietySpent);
    }

    /// <summary>
    /// Pays for five runs, the last one of them eleven minutes later. All that is left are the two that grew back.
    /// </summary>
    static async Task<OneAccount> SpendAllStamina()
    {
        OneAccount account = await OneAccount.Start();
        for (int run = 0; run < 4; run++)
            await account.Enter(0);
        account.WaitMinutes(11);
        WalletSatietyResponse last = await account.Enter(0, LastRun);
        Assert.Equal((true, 2), (last.ok, last.satiety));
        return account;
    }
}
