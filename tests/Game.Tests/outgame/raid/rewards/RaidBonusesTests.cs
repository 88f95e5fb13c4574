using Engine;
using OutGame.Backend;
using Xunit;

/// <summary>The bonuses of the border, on the real server.</summary>
public sealed class RaidBonusesTests : IDisposable
{
    readonly RaidGame _raid = new();

    public void Dispose() => _raid.Dispose();

    /// <summary>Both ask by the same key, so the server repeats its first answer.</summary>
    [Fact]
    public void A_bonus_that_another_device_has_taken_is_not_shown_as_received()
    {
        BorderBlockadeRewardPopupUI rewards = Open();
        string season = RaidGame.Season.eventId,
            day = DailyResetPolicy.DayKey().Replace("-", "", StringComparison.Ordinal);
        _raid.Driver.Ask(ct =>
            BackendClients.BorderBlockade.ClaimDailyBonusAsync(
                new() { eventId = season, idempotencyKey = $"bb:daily:{season}:{day}" },
                ct
            )
        );
        _raid.Driver.Click(rewards.dailyBonus.claim);
        _raid.Driver.StepUntil(() => rewards.dailyBonus.taken.Object.IsOn, maxSeconds: 5);
        _raid.Driver.Run(1);
        Assert.False(Popups.Get<RewardPopup>().IsOpen);
        Assert.Equal(Game.Of<Texts>().Get("event.taken_elsewhere"), _raid.Driver.Message);
    }

    /// <summary>Nobody gets it by another try, as the usual words would say.</summary>
    [Fact]
    public void Whoever_claims_a_bonus_of_a_season_that_is_over_reads_that()
    {
        BorderBlockadeRewardPopupUI rewards = Open();
        _raid.Driver.Server.Instead = new Dictionary<string, string>
        {
            ["gameBorderBlockadeClaimDailyBonus"] =
                $$$"""{"ok":true,"data":{"ok":false,"error":"{{{RaidRefusals.NoSeason}}}"}}""",
        };
        _raid.Driver.Click(rewards.dailyBonus.claim);
        _raid.Driver.Run(0.5f);
        Assert.Equal(Game.Of<Texts>().Get($"refused.{RaidRefusals.NoSeason}"), _raid.Driver.Message);
    }

    /// <summary>
    /// The claim is repeated once by itself. When that answer is lost too, and the season can't be read either, the
    /// player tries again.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(3)]
    public void A_bonus_whose_first_answers_are_lost_is_shown_all_the_same(int lost)
    {
        BorderBlockadeRewardPopupUI rewards = Open();
        _raid.Driver.Server.Troubled = ["gameBorderBlockadeClaimDailyBonus", "gameBorderBlockadeGetActiveEvents"];
        _raid.Driver.Server.LostAnswers = lost;
        _raid.Driver.StepUntil(
            () =>
            {
                if (rewards.dailyBonus.claim.Object.IsOn)
                    _raid.Driver.Click(rewards.dailyBonus.claim);
                return Popups.Get<RewardPopup>().IsOpen;
            },
            maxSeconds: 60
        );
        Assert.True(rewards.dailyBonus.taken.Object.IsOn);
    }

    BorderBlockadeRewardPopupUI Open()
    {
        PopupCanvasManager.Instance.OpenBorderBlockadeRewardPopup();
        _raid.Driver.Run(0.5f);
        return Popups.Get<BorderBlockadeRewardPopupUI>();
    }
}
