using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;
using OutGame.Analytics;

/// <summary>Gives heroes their blessings: those that they lay on the board, and those of a loaded run.</summary>
public sealed class BlessManager : Singleton<BlessManager>
{
    const float SecondsToSound = 0.3f;

    public BlessingOffers Offers { get; } = new();

    /// <summary>The list that the run holds, in place of what the hero has. The board is loaded next.</summary>
    public void LoadFromRuntime(Player player)
    {
        Offers.Clear();
        List<BlessInstance> blessings =
        [
            .. SaveLoadDataManager
                .Instance.Runtime.blessings.Select(BlessSaveDataUtility.ToInstance)
                .OfType<BlessInstance>(),
        ];
        blessings.ForEach(Offers.MarkAcquired);
        player.currentPlayerBlesses.Load(blessings);
    }

    /// <summary>Makes true what the player has decided on the board.</summary>
    /// <param name="newBless">
    /// Not on the board if a curse has taken it, or it was used up. None if it was refused.
    /// </param>
    /// <param name="removedBless">What was given up for it, or the new one itself.</param>
    public void ConfirmBlessingPlacement(
        Player player,
        BlessInstance? newBless,
        BlessInstance? removedBless,
        BlessInstance?[,] finalBoardState
    )
    {
        PlayerBlesses hero = player.currentPlayerBlesses;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.Blessings.ChangeAsOne(() =>
        {
            if (removedBless is not null && hero.MyArtifacts.ContainsKey(removedBless.InstanceID))
                hero.RemoveBlessing(removedBless.InstanceID);
            else
                KarmaRuntimeModifiers.NotifyBlessingRemoved(removedBless);
            if (newBless is not null)
            {
                bool isKept = finalBoardState.Cast<BlessInstance?>().Contains(newBless);
                Obtain(hero, save, newBless, isKept);
                save.CampPriorities.ConsumePaid(newBless.BaseData.itemID);
                // A blessing that only moves from the camp's board to a larger one is no news.
                if (!newBless.FromCampBoardSizeTransfer)
                    AnalyticsEventManager.Instance.LogShrineBlessingObtained(
                        isKept,
                        newBless.BaseData.Name,
                        newBless.BaseData.itemID,
                        newBless.FromBlessingAltarGrant && !save.Progress.campTempleBlessingConsumedThisCycle
                    );
                CloseTempleOfCamp(save, newBless);
            }
            BingoManager.Instance.UpdateBoardState(finalBoardState);
        });
        ObjectPoolManager.Instance.Get<Effect>(
            (int)PlayerEffectType.GetBlessing,
            player.Object.Position,
            category: EffectCategory.Player
        );
        Run(Co_Sound(player.Object.Position));
        save.PersistHubPreparationNow();
    }

    void Obtain(PlayerBlesses hero, SaveLoadDataManager save, BlessInstance blessing, bool isKept)
    {
        if (!isKept)
        {
            Offers.MarkBlessingAsRunExcludedIfApplicable(blessing);
            return;
        }
        if (hero.MyArtifacts.ContainsKey(blessing.InstanceID))
            return;
        hero.AddBlessing(blessing);
        save.Runtime.blessings.Add(BlessSaveDataUtility.FromInstance(blessing));
        Offers.MarkAcquired(blessing);
        if (blessing.BaseData.IsBossBlessing)
            save.MarkBlessingDiscovered(blessing.BaseData.itemID);
        if (
            blessing.FromBlessingAltarGrant
            && save.CurrentStage is not (StageType.Camp or StageType.Tutorial)
            && !TutorialManager.Instance.IsTutorialActive
        )
            KarmaManager.Instance.TryUnlockNextLowestTierBlessFromShrine(out _, blessing.BaseData.itemID);
    }

    /// <summary>
    /// The temple gives one for each run, also if a curse takes it: or it would lift one curse after the other.
    /// </summary>
    static void CloseTempleOfCamp(SaveLoadDataManager save, BlessInstance blessing)
    {
        if (
            blessing is { FromBlessingAltarGrant: true, BaseData.IsBossBlessing: true }
            && save.CurrentStage == StageType.Camp
            && !TutorialManager.Instance.IsTutorialActive
        )
            save.Progress.campTempleBlessingConsumedThisCycle = true;
    }

    static IEnumerator Co_Sound(Vector2 place)
    {
        yield return Wait.Seconds(SecondsToSound);
        Sfx.PlayAt(SfxId.Blessing_Acquire, place);
    }
}
