/*
 * Follows an account from the wish to delete it to its end, with a clock that the tests move.
 * AskForEnd makes the request and returns the promised day, Wait moves the clock and then runs the
 * deletion that is due, and Status reads what the player is told. The tests stay clear of the
 * exact moment: after 28 days the account must still be there, after 31 it must be gone.
 */
using Xunit;

public sealed class AccountEndsTests
{
    [Fact]
    public async Task An_account_is_still_there_four_weeks_after_its_owner_has_asked_for_its_end()
    {
        await using OneAccount account = await OneAccount.Start();
        string day = await AskForEnd(account);
        // To ask again doesn't put off the end, and until then he can play.
        account.WaitMinutes(60);
        Assert.Equal(day, await AskForEnd(account));
        await account.Ask<WalletBalancesResponse>("walletGetBalances");
        await Wait(account, days: 28);
        Assert.Equal((AccountStatusValues.DeletionRequested, day), await Status(account));
    }

    [Fact]
    public async Task Who_thinks_again_in_time_keeps_his_account()
    {
        await using OneAccount account = await OneAccount.Start();
        await AskForEnd(account);
        // Late but still in time: 28 days have passed, and the request can be taken back.
        await Wait(account, days: 28);
        Assert.Equal(
            AccountStatusValues.Normal,
            (await account.Ask<AccountCancelDeletionResponse>("accountCancelDeletion")).status
        );
        // Makes 33 days since the request, past the day on which the account would have gone had
        // the request still stood.
        await Wait(account, days: 5);
        Assert.Equal((AccountStatusValues.Normal, ""), await Status(account));
    }

    [Fact]
    public async Task After_a_month_an_account_is_gone_for_good()
    {
        await using OneAccount account = await OneAccount.Start();
        await AskForEnd(account);
        await Wait(account, days: 31);
        Assert.Equal((AccountStatusValues.Deleted, ""), await Status(account));
        // Once the account is deleted the request can't be taken back, so the call is refused.
        await Assert.ThrowsAsync<InvalidOperationException>(() =>
            account.Ask<AccountCancelDeletionResponse>("accountCancelDeletion")
        );
    }

    [Fact]
    public async Task A_suspension_does_not_cancel_the_request_for_deletion()
    {
        await using OneAccount account = await OneAccount.Start();
        string day = await AskForEnd(account);
        await account.Server.SetStatus(
            account.Player.Identity.uid,
            AccountStatusValues.Suspended,
            OneAccount.Begin.AddDays(7),
            "Tricks"
        );
        // The suspension hides the request while it lasts: neither the status nor the day of
        // deletion is told.
        Assert.Equal((AccountStatusValues.Suspended, ""), await Status(account));
        // The suspension ends 7 days after the beginning, so on day 8 the request shows again,
        // with its day unchanged.
        await Wait(account, days: 8);
        Assert.Equal((AccountStatusValues.DeletionRequested, day), await Status(account));
        // The reason belonged to the suspension.
        Assert.Equal("", (await account.Ask<AccountStatusGetResponse>("accountStatusGet")).reason);
        Assert.Equal(day, await AskForEnd(account));
        // 8 and 23 days make 31 since the first request. Had the suspension or the second request
        // begun a new month, the account would still be there.
        await Wait(account, days: 23);
        Assert.Equal((AccountStatusValues.Deleted, ""), await Status(account));
    }

    [Fact]
    public async Task Only_a_developer_loses_his_account_at_once()
    {
        await using OneAccount account = await OneAccount.Start();
        // Makes the account first, so that created being true at the end can only mean that the
        // old one had gone.
        await account.Ask<BootstrapUserResponse>("gameAuthBootstrapUser");
        await Assert.ThrowsAsync<InvalidOperationException>(() =>
            account.Ask<AuthDeleteCurrentUserResponse>("authDeleteCurrentUser")
        );
        await account.Server.MarkDeveloper(account.Player.Identity.uid);
        Assert.True((await account.Ask<AuthDeleteCurrentUserResponse>("authDeleteCurrentUser")).deletedUserDoc);
        Assert.True((await account.Ask<BootstrapUserResponse>("gameAuthBootstrapUser")).created);
    }

    /// <returns>The day on which the account goes.</returns>
    static async Task<string> AskForEnd(OneAccount account)
    {
        AccountRequestDeletionResponse told = await account.Ask<AccountRequestDeletionResponse>(
            "accountRequestDeletion"
        );
        Assert.Equal(AccountStatusValues.DeletionRequested, told.status);
        return told.deletionScheduledAt;
    }

    /// <summary>
    /// The deletion is run after the clock has moved, since it compares the promised day with the
    /// time it finds then.
    /// </summary>
    static async Task Wait(OneAccount account, int days)
    {
        account.WaitDays(days);
        await account.Server.DeleteAccountsDue(TestContext.Current.CancellationToken);
    }

    static async Task<(string Status, string Day)> Status(OneAccount account)
    {
        AccountStatusGetResponse told = await account.Ask<AccountStatusGetResponse>("accountStatusGet");
        return (told.status, told.deletionScheduledAt);
    }
}
