using System.Collections;
using Engine;
using OutGame.IAP;

/// <summary>
/// Tells which blessings were won from bosses. The player doesn't wait for the banner, which lies in front of
/// everything.
/// </summary>
public sealed class BossBlessingNews(GameManager game)
{
    const float ShownSeconds = 3;

    Routine? _telling;

    static CampPriorities? AtCamp =>
        SaveLoadDataManager.Instance.CurrentStage == StageType.Camp
            ? SaveLoadDataManager.Instance.CampPriorities
            : null;

    public IEnumerator Co_ReconcileBossBlessingsAtCamp()
    {
        Tell();
        CampPriorities priorities = SaveLoadDataManager.Instance.CampPriorities;
        // The server may confirm a victory only when the hero is back already.
        priorities.Won -= Tell;
        priorities.Won += Tell;
        AskWhichFell().Watch("asking which bosses fell");
        yield break;
    }

    static async Task AskWhichFell()
    {
        try
        {
            await StageBossKillService.RefreshAsync();
        }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            Log.Warning($"[BossBlessing] Camp reconciliation deferred: {problem.GetBaseException().Message}");
        }
    }

    void Tell()
    {
        if (AtCamp is not { Untold.Count: > 0 } || game.onTransition || _telling is { HasEnded: false })
            return;
        var altars = new List<BlessingAltarController>();
        game.Game.Tree.Root.GetAllInChildren(altars);
        altars.ForEach(altar => altar.RefreshCampBossBlessingOffer());
        LimitedPackageCampService.Offers.DeferAutoPopupForCurrentArrival("boss_blessing_unlock");
        _telling = game.Run(Co_Tell());
    }

    static IEnumerator Co_Tell()
    {
        while (AtCamp is { Untold: [var itemId, ..] } priorities)
        {
            if (DataManager.Instance.ItemDB.GetItemByID(itemId) is Bless blessing)
            {
                PopupCanvasManager.Instance.ShowBlessingUnlockedBanner(
                    blessing.itemIcon,
                    "UI_Blessing_Unlock_Message",
                    ShownSeconds
                );
                yield return Wait.RealSeconds(ShownSeconds);
            }
            priorities.MarkTold(itemId);
        }
    }
}
