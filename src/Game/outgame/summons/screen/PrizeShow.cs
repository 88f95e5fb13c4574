using System.Collections;
using Engine;
using OutGame.Analytics;
using OutGame.Backend;

/// <summary>
/// Shows a draw from a board of prizes, from the press to the reward. The light runs over the board until the server
/// has answered, and then stops on the prize. Meanwhile nothing else on the screen can be pressed.
/// </summary>
sealed class PrizeShow(DimensionSummonPopupUI screen)
{
    const float LongestRewardSeconds = 5;

    /// <summary>Its answer may still come after the screen has closed and the show was stopped.</summary>
    PrizeDraw? _draw;
    Routine? _running;

    /// <summary>Whether the server still has to answer the last draw.</summary>
    public bool IsUnanswered => _draw is { IsAnswered: false };

    /// <summary>
    /// Keeps the number of star gems above the board as it was, or it would tell the prize before the light stops on
    /// it.
    /// </summary>
    public bool HidesGems { get; private set; }

    static PopupCanvasManager Hub => PopupCanvasManager.Instance;

    DimensionSummonSlotUI[] Slots => screen.light.slots;

    /// <summary>Asks the server for a prize, and shows the rest by itself.</summary>
    public void Begin(DimensionBannerData banner, RtOp? op)
    {
        // The light moves from the press on, so that even a quick answer is exciting.
        screen.light.Begin(ShopManager.Instance.Boards.DrawnFrom(banner.Id).Contains);
        HidesGems = true;
        _draw = new(
            banner.Id,
            GachaManager.Instance.DrawDimensionSummonAsync(
                banner.Id,
                skipProgressUpdate: true,
                suppressLoadingSpinner: true
            )
        );
        _running = screen.Run(Co_Draw(_draw, banner, op));
    }

    /// <summary>Ends the show at once. The prize still leaves the board when the answer comes.</summary>
    public void Stop() => _running?.Stop();

    IEnumerator Co_Draw(PrizeDraw draw, DimensionBannerData banner, RtOp? op)
    {
        RtWait? wait = RetentionTelemetry.BeginWait(RtAction.SummonPickup, RtSurface.Summon, op?.OpId, 0);
        Lock(true);
        try
        {
            yield return screen.light.Co_Run(() => draw.IsAnswered);
            DimensionSummonDrawResultDto? result = draw.Result;
            PrizeDrawReports.TellAnswer(wait, result);
            if (PrizeDraw.HasWon(result))
            {
                PrizeDrawReports.TellWon(op);
                yield return Co_Reveal(result, draw, banner);
            }
            else
                screen.Refuse(result, op);
        }
        finally
        {
            screen.light.GoOut();
            HidesGems = false;
            Lock(false);
            draw.Settle().Watch("drawing a prize");
            screen.ShowPurse();
        }
    }

    IEnumerator Co_Reveal(DimensionSummonDrawResultDto result, PrizeDraw draw, DimensionBannerData banner)
    {
        // A repeated answer may name no prize.
        if (result.Items is not [var prize, ..])
            yield break;
        int place = Math.Clamp(prize.PoolIndex, 0, Slots.Length - 1);
        bool isWhole = prize.PoolIndex == banner.SpecialPoolIndex;
        yield return screen.light.Co_StopAt(place, isWhole);
        HidesGems = false;
        screen.ShowPurse();
        if (!isWhole)
            draw.MoveBoardOnce();
        List<RewardPopup.RewardItemData> rewards = [];
        foreach (DimensionDrawItemDto item in result.Items)
            if (AccountItems.ItemOf(item.ItemId) is { } known)
                rewards.Add(new(known, item.Amount));
        Hub.OpenRewardPopup(rewards);
        if (!isWhole)
            yield break;
        // The board is over: once the player has closed his reward, a flash hides how the next one takes its place.
        // Nothing is shown for an item that this release doesn't know.
        if (Hub.FindPopup<RewardPopup>() is { } shown)
        {
            yield return Wait.While(() => !shown.IsOpen, LongestRewardSeconds);
            while (shown.IsOpen)
                yield return null;
        }
        IReadOnlyList<int> drawn = ShopManager.Instance.Boards.DrawnFrom(banner.Id);
        for (int i = 0; i < Slots.Length; i++)
            Slots[i].ClearAway(isDrawn: drawn.Contains(i));
        Hub.ShowSystemMessage("prize.anew", SystemMessages.UsualSeconds);
        yield return Wait.RealSeconds(screen.boardCompleteHoldSeconds);
        yield return screen.flash.Co_Flash(() =>
        {
            draw.MoveBoardOnce();
            Slots[place].Rest();
        });
    }

    void Lock(bool isLocked)
    {
        screen.board.isLocked = isLocked;
        screen.buttons.Object.IsOn = !isLocked;
        screen.closeButton!.isPressable = !isLocked; // Its file names one.
    }
}
