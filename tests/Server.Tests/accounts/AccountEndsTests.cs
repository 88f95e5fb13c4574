using Xunit;

public sealed class AccountEndsTests
{
    [Theory]
    [InlineData(28, false, AccountStatusValues.DeletionRequested)]
    [InlineData(28, true, AccountStatusValues.Normal)]
    [InlineData(31, true, AccountStatusValues.Deleted)]
    public async Task An_account_goes_a_month_after_its_owner_has_asked(int days, bool thinksAgain, string status)
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Earn("StarGem", 5);
        AccountRequestDeletionResponse first = await account.Ask<AccountRequestDeletionResponse>(
            "accountRequestDeletion"
        );
        account.Wait(60);
        // To ask again is no new beginning, and until it goes he can play.
        Assert.Equal(
            (AccountStatusValues.DeletionRequested, first.deletionScheduledAt),
            (
                first.status,
                (await account.Ask<AccountRequestDeletionResponse>("accountRequestDeletion")).deletionScheduledAt
            )
        );
        await account.Ask<WalletBalancesResponse>("walletGetBalances");
        account.Wait(days * 24 * 60 - 60);
        await account.Server.DeleteAccountsDue();
        account.Wait(24 * 60);
        await account.Server.DeleteAccountsDue();
        if (thinksAgain && days < 30)
            Assert.Equal(status, (await account.Ask<AccountCancelDeletionResponse>("accountCancelDeletion")).status);
        AccountStatusGetResponse told = await account.Ask<AccountStatusGetResponse>("accountStatusGet");
        Assert.Equal(
            (status, status == AccountStatusValues.DeletionRequested ? first.deletionScheduledAt : ""),
            (told.status, told.deletionScheduledAt)
        );
        if (status == AccountStatusValues.Deleted)
            await Assert.ThrowsAsync<InvalidOperationException>(() =>
                account.Ask<AccountCancelDeletionResponse>("accountCancelDeletion")
            );
    }

    [Fact]
    public async Task Only_a_developer_loses_his_account_at_once()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Ask<BootstrapUserResponse>("gameAuthBootstrapUser");
        await Assert.ThrowsAsync<InvalidOperationException>(() =>
            account.Ask<AuthDeleteCurrentUserResponse>("authDeleteCurrentUser")
        );
        await account.Server.MarkDeveloper(account.Player.Identity.uid);
        Assert.True((await account.Ask<AuthDeleteCurrentUserResponse>("authDeleteCurrentUser")).deletedUserDoc);
        Assert.True((await account.Ask<BootstrapUserResponse>("gameAuthBootstrapUser")).created);
    }
}
