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
    }

    [Fact]
    public void A_bonus_whose_first_answer_is_lost_is_shown_all_the_same()
    {
        BorderBlockadeRewardPopupUI rewards = Open();
        _raid.Driver.Server.Troubled = ["gameBorderBlockadeClaimDailyBonus"];
        _raid.Driver.Server.LostAnswers = 1;
        _raid.Driver.Click(rewards.dailyBonus.claim);
        _raid.Driver.StepUntil(static () => Popups.Get<RewardPopup>().IsOpen, maxSeconds: 30);
        Assert.True(rewards.dailyBonus.taken.Object.IsOn);
    }

    BorderBlockadeRewardPopupUI Open()
    {
        PopupCanvasManager.Instance.OpenBorderBlockadeRewardPopup();
        _raid.Driver.Run(0.5f);
        return Popups.Get<BorderBlockadeRewardPopupUI>();
    }
}
