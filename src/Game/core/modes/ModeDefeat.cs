using System.Collections;
using Audio.BGM;
using Engine;

/// <summary>
/// Ends a special mode without a victory: the hero has fallen, his time is over, or the player has given up. He reads
/// what he gets back or has won on the way. Then the hero goes home.
/// </summary>
public sealed class ModeDefeat(GameManager game)
{
    /// <summary>
    /// The hero falls because his time is over, and not because he was beaten. So nobody takes his place, and he reads
    /// what it was.
    /// </summary>
    public bool IsTimeOver { get; private set; }

    public void Forget() => IsTimeOver = false;

    /// <summary>
    /// Called when the time of a boss is over. Does nothing in modes that aren't lost by that.
    /// </summary>
    public void RunOutOfTime()
    {
        if (game.Mode is not { BossLimit: BossLimit.Loses } mode)
            return;
        if (game.Victory.IsAwaitingConfirm)
        {
            GiveUp(mode, isWanted: false);
            return;
        }
        if (game.onTransition)
            return;
        IsTimeOver = true;
        if (game.ActivePlayer is { IsDie: false } hero)
            hero.ForceKill();
        else
            game.RunEnd.Lose();
    }

    public void GiveUp()
    {
        if (game.Mode is { } mode)
            GiveUp(mode, isWanted: true);
    }

    /// <summary>
    /// Called when the hero has been seen to fall. By then <see cref="RunEnd"/> has decided that the run is lost.
    /// </summary>
    public IEnumerator Co_Fall(SpecialMode mode) => Co_End(mode, IsTimeOver ? ModeLoss.TimeOver : ModeLoss.Fallen);

    /// <summary>
    /// Ends the mode although the hero stands, and takes away a victory that isn't confirmed yet. The account's books
    /// call both given up.
    /// </summary>
    /// <param name="isWanted">False when his time is over.</param>
    void GiveUp(SpecialMode mode, bool isWanted)
    {
        if (mode.ClaimsByItself && game.Victory.IsAwaitingConfirm)
        {
            Log.Info("[run] the mode can't be lost any more, since its victory has been claimed");
            return;
        }
        if (!game.Victory.TryCancel())
            game.AbortBossCinematicsForForfeit();
        IsTimeOver = !isWanted;
        game.RunEnd.TryEnd("forfeit", Co_End(mode, ModeLoss.GivenUp), isGivenUp: isWanted);
    }

    IEnumerator Co_End(SpecialMode mode, ModeLoss loss)
    {
        // He may have given up after the last boss has fallen.
        EventAttemptPendingStore.MarkLost(SaveLoadDataManager.Instance.Progress.currentEventAttemptId);
        RunSettlement.Begin(loss == ModeLoss.GivenUp ? "give_up" : "death");
        var result = new ModeResult();
        using (new SlowWait(SlowWait.UsualSeconds))
            yield return mode.Co_GiveBack(loss, result);
        Bgm.Raise(BgmEvent.HpRecovered);
        Bgm.Raise(BgmEvent.PlayerDefeated);
        result.Show(game, isVictory: false, () =>
            TransitionCanvasManager.Instance.Results.HideUnderCover(mode.GoHome, returnToCamp: true)
        );
        game.RunEnd.Close(isVictory: false);
    }
}
