using Xunit;

public sealed class EventShellsTests
{
    [Fact]
    public async Task A_day_brings_its_gift_once_and_sixty_shells_of_foes()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal("0 +150, 0 of 60, True", await Status());
        Assert.Equal("150 False, 150 True", $"{await Claim("a")}, {await Claim("b")}");
        Assert.Equal(
            "45 0, 15 30, 0 5",
            $"{await Report("run", 1, 45)}, {await Report("run", 2, 45)}, {await Report("other", 1, 5)}"
        );
        // A report that is told again changes nothing.
        Assert.Equal("45 0", await Report("run", 1, 45));
        Assert.Equal("210 +150, 60 of 60, False", await Status());
        account.WaitDays(1);
        Assert.Equal("210 +150, 0 of 60, True", await Status());
        Assert.Equal(
            "10 False, 0 True, 50 False, 0 False",
            $"{await Grant("x", 10)}, {await Grant("x", 10)}, {await Grant("y", 99)}, {await Grant("z", 1)}"
        );
        account.WaitDays(14);
        Assert.Equal("270 +150, 0 of 60, True", await Status());

        async Task<string> Status()
        {
            EventShellStatusResponse told = await account.Ask<EventShellStatusResponse>(
                "eventShellGetStatus",
                new EventShellStatusRequest()
            );
            Assert.True(
                told is { ok: true, eventActive: true, monsterDropWeight: 60, monsterEmptyWeight: 80 }
                    && told.popupEndsAtUtcMs > account.Clock.GetUtcNow().ToUnixTimeMilliseconds()
            );
            return $"{told.eventCoin} +{told.dailyBonusAmount}, {told.dailyDropCount} of {told.dailyDropCap}, "
                + $"{told.dailyBonusClaimable}";
        }

        async Task<string> Claim(string key)
        {
            EventShellClaimDailyBonusResponse told = await account.Ask<EventShellClaimDailyBonusResponse>(
                "eventShellClaimDailyBonus",
                new EventShellClaimDailyBonusRequest { idempotencyKey = key }
            );
            return $"{told.eventCoin} {told.idempotent}";
        }

        async Task<string> Grant(string key, int amount)
        {
            EventShellGrantMonsterDropResponse told = await account.Ask<EventShellGrantMonsterDropResponse>(
                "eventShellGrantMonsterDrop",
                new EventShellGrantMonsterDropRequest { idempotencyKey = key, amount = amount }
            );
            return $"{told.grantedAmount} {told.idempotent}";
        }

        async Task<string> Report(string run, int number, int shells)
        {
            RunSubmitSessionReportResponse told = await account.Ask<RunSubmitSessionReportResponse>(
                "gameRunSubmitClientSessionReport",
                new RunSubmitSessionReportRequest
                {
                    runId = run,
                    reportSeq = number,
                    eventShellDropTotal = shells,
                }
            );
            return $"{told.shellAppliedAmount} {told.shellClampedAmount}";
        }
    }
}
