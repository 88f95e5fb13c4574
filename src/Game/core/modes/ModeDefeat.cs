using System.Collections;
using Audio.BGM;
using Engine;
using static EventAttemptPendingStore;

/// <summary>
/// Ends a special mode without a victory: the hero has fallen, his time is over, or the player has given up. If he has
/// paid for the entry, he reads that he gets it back. Then the hero goes home.
/// </summary>
public sealed class ModeDefeat(GameManager game)
{
    public const string Fallen = "EventModeCombatDefeatRefund",
        GivenUp = "EventModeSettingsForfeitRefund",
        TimeOver = "GoldenGhoulTimeoutRefund";

    const float LongestRefundSeconds = 8;

    /// <summary>The hero falls because his time is over, and not because he was beaten.</summary>
    bool _isTimeOver;

    public void Forget() => _isTimeOver = false;

    /// <summary>Called when the time is over. A victory that the player hasn't confirmed yet is lost, too.</summary>
    public void RunOutOfTime()
    {
        if (
            SaveLoadDataManager.Instance.CurrentGameMode
            is not (GameModeType.GoldenGhoul or GameModeType.BorderBlockade)
        )
            return;
        if (game.Victory.TryCancel())
        {
            GiveUp();
            return;
        }
        if (game.onTransition)
            return;
        Game.Find<BorderBlockadeService>()?.MarkPendingRunTimedOut();
        BorderBlockadePartyRuntime.End();
        _isTimeOver = true;
        if (game.ActivePlayer is { IsDie: false } hero)
            hero.ForceKill();
        else
            game.RunEnd.Lose();
    }

    /// <summary>
    /// Called by the settings, and when a victory came too late. False when the run already ends in another way.
    /// </summary>
    public bool GiveUp()
    {
        if (
            SaveLoadDataManager.Instance.CurrentGameMode == GameModeType.BorderBlockade
            && game.Victory.IsAwaitingConfirm
        )
        {
            Log.Info("[BorderBlockade] Settings return ignored while victory result is pending.");
            return false;
        }
        if (!game.Victory.TryCancel())
            game.AbortBossCinematicsForForfeit();
        return game.RunEnd.TryEnd(GivenUp, Co_GiveUp());
    }

    /// <summary>
    /// Called when the hero has been seen to fall. By then <see cref="RunEnd"/> has decided that the run is lost.
    /// </summary>
    public IEnumerator Co_Fall()
    {
        string reason = _isTimeOver ? TimeOver : Fallen;
        _isTimeOver = false;
        return Co_End(reason);
    }

    /// <summary>Goes home without a result, as the hero does from the mine.</summary>
    public void Leave()
    {
        if (game.onTransition)
            return;
        if (game.IsCharacterPracticeActive)
            game.RequestExitCharacterPractice();
        else if (ModeRun.IsSpecial(SaveLoadDataManager.Instance.CurrentGameMode))
            ModeRun.GoHome(game);
    }

    IEnumerator Co_GiveUp()
    {
        BorderBlockadePartyRuntime.End();
        yield return Co_End(GivenUp);
    }

    IEnumerator Co_End(string reason)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        GameModeType mode = save.CurrentGameMode;
        RunSettlement.Begin(reason == GivenUp ? "give_up" : "death");
        List<RewardPopup.RewardItemData> shown = [];
        Task<int>? given = null;
        RaidResult.Shown? score = null;
        if (mode == GameModeType.Classic)
            yield return game.Classic.Co_SettleDefeat(shown);
        else if (mode == GameModeType.BorderBlockade)
            yield return RaidResult.Co_Settle(cleared: false, settled => score = settled);
        else if (CurrentV2RunAttempt() is { attemptId.Length: > 0 } paid && game.Counts)
            yield return Co_Refund(paid, reason, shown);
        else
            given = GiveBack(reason, shown);
        Bgm.Raise(BgmEvent.HpRecovered);
        Bgm.Raise(BgmEvent.PlayerDefeated);
        TransitionCanvasManager covers = TransitionCanvasManager.Instance;
        if (score is not null)
            score.ShowUnder(covers, GoHome);
        else
            covers.ShowResultWithTransition(
                isVictory: false,
                null,
                shown,
                postAction: () => RunEnd.TellRefused(game, given),
                onConfirm: GoHome,
                givesBack: mode != GameModeType.Classic
            );
        ModeRun.Forget(game, save);

        void GoHome() => covers.HideResultUnderCircle(() => ModeRun.GoHome(game), returnToCamp: true);
    }

    /// <summary>
    /// If the server doesn't answer in time, it gives back the entry later, and the result promises nothing.
    /// </summary>
    static IEnumerator Co_Refund(PendingEventAttempt paid, string reason, List<RewardPopup.RewardItemData> shown)
    {
        using var wait = new SlowWait(SlowWait.UsualSeconds);
        Task<V2RefundAttemptResult> refund = TryRefundV2Async(paid.attemptId, ReasonFor(reason));
        yield return Wait.Ended(refund, LongestRefundSeconds);
        if (refund is { IsCompletedSuccessfully: true, Result: { terminal: true } settled })
        {
            if (
                settled.response is { ok: true, refundedToWallet: true, rewardAmount: > 0 } back
                && AccountItems.ItemOf(back.rewardKeyType) is { } key
            )
                shown.Add(new(key, back.rewardAmount));
        }
        else
            Log.Warning("[EventAttempt] direct refund deferred; pending retained attempt=" + paid.attemptId);
    }

    /// <summary>The reason by its name in the server's books.</summary>
    static string ReasonFor(string reason) =>
        reason switch
        {
            TimeOver => "timeout",
            GivenUp => "give_up",
            _ => "failure",
        };

    /// <summary>Gives back keys that the game has spent without the server. Null when there are none.</summary>
    /// <returns>How many lines were refused, as <see cref="RunRewards.Grant"/> tells it.</returns>
    internal static Task<int>? GiveBack(string reason, List<RewardPopup.RewardItemData> shown)
    {
        ProgressSave progress = SaveLoadDataManager.Instance.Progress;
        if (
            progress.pendingEventRefundMode is GameModeType.Classic or GameModeType.BorderBlockade
            || progress.pendingEventRefundKeyAmount < 1
            || AccountItems.ItemOf(progress.pendingEventRefundKeyType) is not { } key
        )
            return null;
        var keys = new RewardPopup.RewardItemData(key, progress.pendingEventRefundKeyAmount);
        shown.Add(keys);
        return Give();

        async Task<int> Give()
        {
            bool isGiven = await ItemManager.GrantRewardAsync(keys, reason, progress.pendingEventRefundAttemptId);
            return isGiven ? 0 : 1;
        }
    }
}
