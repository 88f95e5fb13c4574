/*
 * Opens the rankings and notices, and submits made-up scores so that the player's place changes.
 * Co_Prepare logs in and loads the currencies before it warms up the overview. A climbing button
 * passes its fixed power to Climb, which derives a second score from it and then opens the
 * rankings.
 */
using System.Collections;
using Engine;

/// <summary>The rankings, with a player who climbs at the press of a button, and the news.</summary>
public sealed class PlaygroundRankings : Component
{
    /// <summary>Combat powers that each fall into another part of the ranking.</summary>
    const int LowPower = 262,
        MiddlePower = 2550,
        HighPower = 19500;

    public required Button none,
        low,
        middle,
        high,
        board,
        notices;

    protected override void Created()
    {
        none.Clicked += static () => PopupCanvasManager.Instance.OpenRankingPopup();
        low.Clicked += static () => Climb(LowPower).Watch("climbing");
        middle.Clicked += static () => Climb(MiddlePower).Watch("climbing");
        high.Clicked += static () => Climb(HighPower).Watch("climbing");
        board.Clicked += static () => PopupCanvasManager.Instance.OpenNoticePopup();
        notices.Clicked += static () => NoticeSystemManager.Instance.ForceCheckAndShowNotices();
    }

    protected override void Started() => Run(Co_Prepare());

    /// <summary>
    /// The warm-up is started last and not waited for, as it needs the account but nothing here
    /// needs its result.
    /// </summary>
    static IEnumerator Co_Prepare()
    {
        yield return TryoutAccount.Co_Prepare();
        yield return UserCurrencyManager.Instance.InitializeCurrency();
        BorderBlockadeService.Instance.WarmupOverview();
    }

    /// <summary>Only a server for developers accepts such scores.</summary>
    static async Task Climb(int power)
    {
        // The submissions are awaited in turn, so the rankings open only after both calls have
        // ended. Both are forced, so that a lower power can follow a higher one.
        await LeaderboardService.Instance.SubmitScoreAsync(
            LeaderboardService.CategoryCombatPower,
            power,
            0,
            null,
            forceSubmit: true,
            CancellationToken.None
        );
        // Whole division turns the power into a small score: 262 gives 1 and 2, 2550 gives 2 and
        // 0, 19500 gives 10 and 0.
        await LeaderboardService.Instance.SubmitScoreAsync(
            LeaderboardService.CategoryChallengeMode,
            1 + power / 2000,
            power % 10,
            null,
            forceSubmit: true,
            CancellationToken.None
        );
        PopupCanvasManager.Instance.OpenRankingPopup();
    }
}
