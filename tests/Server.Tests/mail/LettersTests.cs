/*
 * Tests the welcome letter through the calls that a device makes: listing, claiming, deleting and
 * the badge. Each test starts an account of its own, so no test sees what another has claimed. The
 * second argument of ClaimLetter is the key of the wish, and the tests tell a repeated wish from a
 * new one by it.
 */
using Xunit;

public sealed class LettersTests
{
    [Fact]
    public async Task A_letter_pays_once_and_says_what_there_is_then()
    {
        await using OneAccount account = await OneAccount.Start();
        MailboxBackendEntry letter = Assert.Single(await account.Letters());
        Assert.Equal(("unclaimed", "letter.welcome"), (letter.status, letter.subject));
        Assert.Equal(("StarGem", 100), (letter.rewards[0].id, letter.rewards[0].count));
        MailClaimResponse first = await account.ClaimLetter(letter.mailId, "a"),
            again = await account.ClaimLetter(letter.mailId, "a"),
            other = await account.ClaimLetter(letter.mailId, "b");
        // The count after the plus is what this letter gave, and finalCount is what the account
        // then owns: 100 gems on top of the first ones make 400.
        Assert.Equal(
            "StarGem +100 = 400 in the wallet, timed_chocolate +3 = 3 in the inventory",
            string.Join(
                ", ",
                first.rewards.Select(reward =>
                    $"{reward.itemId} +{reward.count} = {reward.finalCount} in the {reward.channel}"
                )
            )
        );
        // The same key gets the first answer again, with both rewards, so a device that lost the
        // answer can still show them. Another key is told that all is done, and gets no rewards.
        Assert.Equal((true, true, 2), (again.ok, again.idempotent, again.rewards.Count));
        Assert.Equal((true, true, 0), (other.ok, other.idempotent, other.rewards.Count));
        // Three claims were answered with ok, but the balance has grown by 100 only once.
        Assert.Equal(OneAccount.FirstGems + 100, await account.Balance("StarGem"));
    }

    [Fact]
    public async Task The_mailbox_has_a_badge_until_its_gifts_are_taken()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.True(await HasBadge());
        await account.ClaimLetter("welcome");
        Assert.False(await HasBadge());

        async Task<bool> HasBadge() =>
            (
                await account.Ask<StartupBadgeSummaryResponse>(
                    "startupGetBadgeSummary",
                    new StartupBadgeSummaryRequest()
                )
            ).mailHasClaimable;
    }

    [Fact]
    public async Task A_letter_that_was_thrown_away_is_gone()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.ClaimLetter("welcome", "a");
        Assert.Equal(1, await Delete());
        // The second call finds nothing to delete, and that is a count of 0 and not an error.
        Assert.Equal(0, await Delete());
        Assert.Empty(await account.Letters());
        Assert.Equal("ERR_MAIL_NOT_FOUND", (await account.ClaimLetter("welcome", "b")).error);

        async Task<int> Delete() =>
            (
                await account.Ask<MailDeleteResponse>(
                    "mailDeleteMails",
                    new MailDeleteRequest { mailIds = ["welcome"] }
                )
            ).deletedCount;
    }

    [Fact]
    public async Task A_letter_that_has_expired_is_gone_with_its_gifts()
    {
        Content content = SteadyContent.Read();
        // Must be set before the server starts with this content, so that the welcome letter is
        // sent with two days to live.
        content.All<MailOffer>().Single(static letter => letter.isForAll).days = 2;
        await using OneAccount account = await OneAccount.Start(content: content);
        MailboxBackendEntry letter = Assert.Single(await account.Letters());
        Assert.Equal(2 * GameDays.DayMs, letter.expiresAt - letter.receivedAt);
        // The wait is as long as the letter's whole life, so it's already gone at the limit
        // itself.
        account.WaitDays(2);
        Assert.Equal(
            (0, "ERR_MAIL_NOT_FOUND"),
            ((await account.Letters()).Count, (await account.ClaimLetter(letter.mailId)).error)
        );
        Assert.Empty(
            (
                await account.Ask<MailClaimAllResponse>(
                    "gameMailClaimAll",
                    new MailClaimAllRequest { mailIds = [letter.mailId] }
                )
            ).rewards
        );
    }
}
