using System.Collections;
using Engine;
using OutGame.IAP;

/// <summary>
/// Shows a banner for each blessing that was won from a boss. It lies in front of everything, and the player can go on
/// meanwhile.
/// </summary>
public sealed class BossBlessingNews(GameManager game)
{
    const float ShownSeconds = 3;

    Routine? _telling;

    static CampPriorities? PrioritiesInCamp =>
        SaveLoadDataManager.Instance.CurrentStage == StageType.Camp
            ? SaveLoadDataManager.Instance.CampPriorities
            : null;

    public IEnumerator Co_ReconcileBossBlessingsAtCamp()
    {
        Tell();
        CampPriorities priorities = SaveLoadDataManager.Instance.CampPriorities;
        // The server may confirm a victory after the hero has come back. Each arrival subscribes, but only once.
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
        if (PrioritiesInCamp is not { Untold.Count: > 0 } || game.onTransition || _telling is { HasEnded: false })
            return;
        var altars = new List<BlessingAltarController>();
        game.Game.Tree.Root.GetAllInChildren(altars);
        altars.ForEach(altar => altar.RefreshCampBossBlessingOffer());
        LimitedPackageCampService.Offers.DeferAutoPopupForCurrentArrival("boss_blessing_unlock");
        _telling = game.Run(Co_Tell());
    }

    static IEnumerator Co_Tell()
    {
        while (PrioritiesInCamp is { Untold: [var itemId, ..] } priorities)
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
