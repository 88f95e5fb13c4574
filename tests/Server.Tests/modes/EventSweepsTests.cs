/*
 * Checks that a special mode can be paid without playing it only at a level that the account has
 * won, and only for a ticket and keys. A single test walks one account through the conditions in
 * turn, with the local function Sweep sending the request. Its order matters, since each step
 * relies on the win, the tickets and the keys left by those before it.
 */
using Xunit;
using static PaidEntries;

public sealed class EventSweepsTests
{
    [Fact]
    public async Task Only_what_was_won_is_paid_without_a_run()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        await account.Enter(0);
        account.WaitMinutes(10);
        // There are no tickets yet either, so this also fixes that the missing victory is reported
        // first.
        Assert.Equal("ERR_NOT_CLEARED", (await Sweep("a")).error);
        await Begin(account, "a");
        account.WaitMinutes(1);
        await Claim(account, "a");
        Assert.Equal("ERR_NOT_ENOUGH_TICKETS", (await Sweep("b")).error);
        await account.Find("acceleration_ticket", 3);
        EventSweepResponse swept = await Sweep("c");
        // One of 3 tickets is used. Of the 3 golden keys the played entry took one and the sweep
        // another, which leaves 1.
        Assert.Equal(
            (true, 2, 1, 2000),
            (swept.ok, swept.accelerationTicketBalanceAfter, swept.goldenKey, Assert.Single(swept.grantedRewards).count)
        );
        EventSweepResponse again = await Sweep("c");
        Assert.Equal((true, true, 1), (again.ok, again.idempotent, again.goldenKey));
        Assert.Equal("ERR_NOT_CLEARED", (await Sweep("d", level: 2)).error);
        // Three rewards cost three keys, and only 1 is left.
        Assert.Equal("ERR_NOT_ENOUGH_CURRENCY", (await Sweep("e", multiplier: 3)).error);

        Task<EventSweepResponse> Sweep(string key, int level = 1, int multiplier = 1) =>
            account.Ask<EventSweepResponse>(
                "gameEventSweep",
                new EventSweepRequest
                {
                    idempotencyKey = key,
                    mode = "GoldenGhoul",
                    level = level,
                    rewardMultiplier = multiplier,
                }
            );
    }
}
