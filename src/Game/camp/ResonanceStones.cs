using System.Collections;
using Engine;

/// <summary>
/// Turns the stones of resonance that were bought in the karma shop into blessings, which the player lays on his board
/// when he arrives in the camp.
/// </summary>
public static class ResonanceStones
{
    /// <summary>
    /// The rest of the arrival waits while the player lays a blessing, but not for a player who has walked away. The
    /// board then stays open, and shows the blessing of the next stone after this one.
    /// </summary>
    const float LongestSeconds = 300;

    static bool AreWaiting =>
        SaveLoadDataManager.Instance.CurrentGameMode == GameModeType.Normal
        && SaveLoadDataManager.Instance.CurrentStage == StageType.Camp
        && SaveLoadDataManager.Instance.ActiveRun.inventory.karmaShopPendingResonanceStones >= 1;

    /// <summary>Queues the stones together with everything else that an arrival in the camp brings.</summary>
    public static void LayAfterArrival()
    {
        if (AreWaiting)
            CampArrivalFlowManager.Instance.Enqueue(CampArrivalFlowManager.Step.ResonanceStonePlacement, Co_Lay);
    }

    /// <summary>
    /// A stone is used up when the board of its blessing closes, even if the player hasn't laid that. If he closes the
    /// game before, the stone still waits.
    /// </summary>
    static IEnumerator Co_Lay()
    {
        yield return Lull.Co_Await();
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        // Another save may take the place of this one while the board is open. There the stone still waits.
        RunInventory bought = save.ActiveRun.inventory;
        int left = bought.karmaShopPendingResonanceStones;
        for (; left > 0 && AreWaiting && GameManager.Instance.ActivePlayer is { } hero; left--)
        {
            bool hasEnded = false;
            PopupCanvasManager.Instance.blessBingoPopupController.Give(
                hero,
                new BlessInstance(Draw(), tagsToActivate: 1) { FromKarmaShopResonanceGrant = true },
                laid: static () => { },
                ended: _ =>
                {
                    hasEnded = true;
                    bought.karmaShopPendingResonanceStones--;
                }
            );
            yield return Wait.While(() => !hasEnded, LongestSeconds);
            save.SaveRuntimeCheckpointAtGateway(immediate: true);
        }
    }

    static Bless Draw()
    {
        int id = Game.Of<IChance>().Pick(KarmaManager.ResonanceStoneBlessIds);
        return (Bless)DataManager.Instance.ItemDB.GetItemByID(id)!; // Every id has an item.
    }
}
